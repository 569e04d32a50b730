import { sizeToSave } from './drawing';
import { formatOf, isOversize, typeOf } from './media-format';

/** In the best quality that isn't larger than a file may be. */
export async function toJpeg(canvas: HTMLCanvasElement): Promise<Blob> {
  for (const quality of [1, 0.9, 0.7]) {
    const file = await encode(canvas, quality);
    if (!isOversize(file.size)) return file;
  }
  return encode(canvas, 0.5);
}

function encode(canvas: HTMLCanvasElement, quality: number): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob((file) => (file ? resolve(file) : reject(new Error('No picture'))), 'image/jpeg', quality);
  });
}

/** Cameras of newer phones take pictures larger than a file may be. What can't be made smaller stays as it is. */
export async function smallEnough(file: Blob): Promise<Blob> {
  const isPicture = !!formatOf(file.type) && typeOf(file.type) === 'image';
  const image = isPicture && isOversize(file.size) && (await createImageBitmap(file).catch(() => undefined));
  if (!image) return file;
  const canvas = document.createElement('canvas');
  const { width, height } = Object.assign(canvas, sizeToSave(image));
  const context = canvas.getContext('2d');
  // The phone's memory is full: the others that were chosen along with it still go.
  if (!context) return file;
  // What is transparent would turn black in a photo.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, width, height);
  context.drawImage(image, 0, 0, width, height);
  image.close();
  return toJpeg(canvas).catch(() => file);
}
