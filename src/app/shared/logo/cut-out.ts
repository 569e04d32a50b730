export interface Size {
  w: number;
  h: number;
}

/** In pixels: the area a picture is moved about in, and the part of it that is kept. */
export interface CropSizes {
  boundary: Size;
  viewport: Size;
}

/** How a picture lies under the cut-out. */
export interface Placing {
  /** Quarter turns, clockwise. */
  turns: number;
  /** At 1 the picture just covers the cut-out. */
  zoom: number;
  /** From the middle of the cut-out to that of the picture, in pixels of the cut-out. */
  x: number;
  y: number;
}

export const LARGEST_ZOOM = 8;
const ROOM_AROUND = 20;

/** The boundary, grown where the cut-out would not fit into it. */
export function cropArea({ boundary, viewport }: CropSizes): Size {
  return {
    w: Math.max(boundary.w, viewport.w + ROOM_AROUND),
    h: Math.max(boundary.h, viewport.h + ROOM_AROUND),
  };
}

/** The nearest placing at which the picture covers the whole cut-out. */
export function settle(placing: Placing, picture: Size, cutOut: Size): Placing {
  const zoom = within(1, placing.zoom, LARGEST_ZOOM);
  const { w, h } = shownSize({ ...placing, zoom }, picture, cutOut);
  const roomX = (w - cutOut.w) / 2;
  const roomY = (h - cutOut.h) / 2;
  return { ...placing, zoom, x: within(-roomX, placing.x, roomX), y: within(-roomY, placing.y, roomY) };
}

/** Draws the picture; the context's origin is the middle of the cut-out. */
export function draw(context: CanvasRenderingContext2D, picture: ImageBitmap, placing: Placing, cutOut: Size): void {
  const { turns, x, y } = placing;
  const { w, h } = shownSize(placing, { w: picture.width, h: picture.height }, cutOut);
  const [width, height] = turns % 2 ? [h, w] : [w, h];
  context.save();
  context.imageSmoothingQuality = 'high';
  context.translate(x, y);
  context.rotate((turns * Math.PI) / 2);
  context.drawImage(picture, -width / 2, -height / 2, width, height);
  context.restore();
}

/** The turned picture's size in pixels of the cut-out. */
function shownSize({ turns, zoom }: Placing, picture: Size, cutOut: Size): Size {
  const [w, h] = turns % 2 ? [picture.h, picture.w] : [picture.w, picture.h];
  const scale = zoom * Math.max(cutOut.w / w, cutOut.h / h);
  return { w: w * scale, h: h * scale };
}

function within(least: number, value: number, most: number): number {
  return Math.max(least, Math.min(value, most));
}
