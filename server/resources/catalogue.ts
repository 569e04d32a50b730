import { DRAWINGS, readDrawing } from '../catalogue/drawings.ts';
import { notFound } from '../frame/failure.ts';
import { sendFile } from '../frame/files.ts';
import type { Resource } from '../frame/resource.ts';

/** Pictures of parts, places and steps. */
const resource: Resource = ({ page }) => {
  page(`${DRAWINGS}:name`, (request, reply) => {
    const { name } = request.params as { name: string };
    const drawing = name.endsWith('.svg') ? readDrawing(name.slice(0, -4)) : undefined;
    if (!drawing) throw notFound();
    return sendFile(reply, { type: 'image/svg+xml', data: Buffer.from(drawing) }, 'public, max-age=86400');
  });
};
export default resource;
