import sharp, { type Sharp } from 'sharp';
import { Failure } from './failure.ts';
import { Lanes, Turns } from './turns.ts';

// It would keep the memory of each picture that it has opened, and none comes twice.
sharp.cache(false);

/** As many as cameras take. Some files need six bytes of memory for each. */
const MOST_PIXELS = 110_000_000;

const tooManyPixels = () =>
  new Failure(400, 'MEDIA.ERROR', 'TOO_MANY_PIXELS', 'This picture is too large. Save it with fewer pixels.');

const shops = new Turns();
const lanes = new Lanes();

/** What `work` makes of a picture that somebody has sent. It is upright, also when the camera was held another way. */
export async function fromPicture(
  { shopId, data, damaged }: { shopId: number; data: Buffer; damaged: () => Failure },
  work: (picture: Sharp) => Promise<Buffer>,
): Promise<Buffer> {
  try {
    const { width, height } = await sharp(data, { limitInputPixels: false }).metadata();
    if (width * height > MOST_PIXELS) throw tooManyPixels();
    // Many phones write files that are worth a warning.
    const make = () => work(sharp(data, { failOn: 'error' }).autoOrient());
    return await shops.take(String(shopId), () => lanes.take(make));
  } catch (error) {
    throw error instanceof Failure ? error : damaged();
  }
}
