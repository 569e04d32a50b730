export interface Picture {
  /** A PNG file as address. */
  address: string;
  width: number;
  height: number;
}

/** Twice as fine as the screen, so that it can be printed. */
const SCALE = 2;

export async function pictureOf(drawing: SVGSVGElement): Promise<Picture> {
  const { width, height } = drawing.getBoundingClientRect();
  const image = new Image(width, height);
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`;
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: width * SCALE, height: height * SCALE });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { address: canvas.toDataURL('image/png'), width, height };
}
