/** Finer than the screen, so that it can be printed. */
const SCALE = 2;
const MARGIN = 10;
const TITLE = 32;

/** A page as large as the chart, with its name above it: in the picture, so that it is readable in every script. */
export async function saveChart(chart: HTMLImageElement, title: string, name: string): Promise<void> {
  const { width, height } = chart;
  const size = { width: width + 2 * MARGIN, height: height + 2 * MARGIN + TITLE };
  const canvas = Object.assign(document.createElement('canvas'), {
    width: Math.ceil(size.width * SCALE),
    height: Math.ceil(size.height * SCALE),
  });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(SCALE, SCALE);
  context.fillStyle = '#000';
  context.font = '21px sans-serif';
  context.fillText(title, MARGIN, MARGIN + 21, width);
  context.drawImage(chart, MARGIN, MARGIN + TITLE, width, height);
  const photo = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.95));
  const link = document.createElement('a');
  link.href = URL.createObjectURL(pdfOf(photo!, canvas, size));
  link.download = `reporttype_${name.replace(/\s/g, '_').toLocaleLowerCase()}.pdf`;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

interface Size {
  width: number;
  height: number;
}

/** One page that holds one JPEG picture. `page` is in pixels of the screen. */
function pdfOf(photo: Blob, pixels: Size, page: Size): Blob {
  const [width, height] = [page.width, page.height].map((length) => length * 0.75);
  const content = `q ${width} 0 0 ${height} 0 0 cm /Chart Do Q`;
  const image = `/Subtype /Image /Width ${pixels.width} /Height ${pixels.height} /ColorSpace /DeviceRGB`;
  const objects: BlobPart[][] = [
    ['<< /Type /Catalog /Pages 2 0 R >>'],
    ['<< /Type /Pages /Kids [3 0 R] /Count 1 >>'],
    [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Contents 4 0 R`,
      ' /Resources << /XObject << /Chart 5 0 R >> >> >>',
    ],
    [`<< /Length ${content.length} >>\nstream\n${content}\nendstream`],
    [
      `<< /Type /XObject ${image} /BitsPerComponent 8 /Filter /DCTDecode /Length ${photo.size} >>\nstream\n`,
      photo,
      '\nendstream',
    ],
  ];
  const parts: BlobPart[] = ['%PDF-1.4\n'];
  const places = objects.map((object, index) => {
    const place = new Blob(parts).size;
    parts.push(`${index + 1} 0 obj\n`, ...object, '\nendobj\n');
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const count = objects.length + 1;
  const end = `trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${new Blob(parts).size}\n%%EOF\n`;
  parts.push(`xref\n0 ${count}\n0000000000 65535 f \n`, ...places, end);
  return new Blob(parts, { type: 'application/pdf' });
}

/** In a window of its own, which goes when the paper is printed. A browser that opens none prints nothing. */
export function printChart(chart: SVGElement, title: string): void {
  const page = window.open('', '_blank', 'top=0,left=0,height=800px,width=800px');
  if (!page) return;
  const heading = page.document.createElement('h1');
  heading.textContent = title;
  const drawing = page.document.importNode(chart, true);
  drawing.setAttribute('viewBox', `0 0 ${chart.clientWidth} ${chart.clientHeight}`);
  drawing.setAttribute('style', 'width: 100%; height: auto');
  page.document.title = 'Print tab';
  page.document.body.style.font = '14px sans-serif';
  page.document.body.append(heading, drawing);
  page.addEventListener('afterprint', () => page.close());
  page.print();
}
