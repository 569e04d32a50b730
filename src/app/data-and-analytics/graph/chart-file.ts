import type { Picture } from '#shared/chart/picture';

const MARGIN = 10;
const TITLE = 32;

/** A page as large as the chart, with its name above it. */
export async function saveChart({ address, width, height }: Picture, title: string, name: string): Promise<void> {
  const { jsPDF } = await import('jspdf');
  const size = [width + 2 * MARGIN, height + 2 * MARGIN + TITLE];
  const pdf = new jsPDF({ orientation: size[0] > size[1] ? 'l' : 'p', unit: 'px', format: size });
  pdf.setFontSize(16);
  pdf.text(title, MARGIN, MARGIN + 16);
  pdf.addImage(address, 'PNG', MARGIN, MARGIN + TITLE, width, height);
  pdf.save(`reporttype_${name.replace(/\s/g, '_').toLocaleLowerCase()}.pdf`);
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
