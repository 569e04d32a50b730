import type { TourPlacement } from '#core/tour/tours';

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}
type Size = Pick<Box, 'width' | 'height'>;
type Side = 'top' | 'right' | 'bottom' | 'left';

export interface BesidePlace {
  left: number;
  top: number;
  side: Side;
  /** Where on the bubble's own edge the element's middle is. */
  arrow: number;
}

/** Room for the arrow, and what the bubble keeps from the window's edges. */
const GAP = 12;
const MARGIN = 10;
/** The arrow stays clear of the round corners. */
const CORNER = 20;

const opposite: Record<Side, Side> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' };

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most));

/** Beside the element, on the wished side if there is room, and never over it as long as any side has. */
export function beside(target: Box, bubble: Size, page: Size, placement: TourPlacement): BesidePlace {
  const room: Record<Side, number> = {
    top: target.top - bubble.height,
    bottom: page.height - target.top - target.height - bubble.height,
    left: target.left - bubble.width,
    right: page.width - target.left - target.width - bubble.width,
  };
  const wished = placement.split('-')[0] as Side;
  const sides: Side[] = [wished, opposite[wished], 'bottom', 'top', 'right', 'left'];
  const widest = [...sides].sort((one, other) => room[other] - room[one])[0];
  const side = sides.find((candidate) => room[candidate] >= GAP + MARGIN) ?? widest;

  const middle = { x: target.left + target.width / 2, y: target.top + target.height / 2 };
  const isUpright = side === 'top' || side === 'bottom';
  const wishedPlace = {
    left: isUpright
      ? middle.x - bubble.width / 2
      : side === 'left'
        ? target.left - bubble.width - GAP
        : target.left + target.width + GAP,
    top: isUpright
      ? side === 'top'
        ? target.top - bubble.height - GAP
        : target.top + target.height + GAP
      : middle.y - bubble.height / 2,
  };
  const left = clamp(wishedPlace.left, MARGIN, page.width - bubble.width - MARGIN);
  const top = clamp(wishedPlace.top, MARGIN, page.height - bubble.height - MARGIN);
  const [at, length] = isUpright ? [middle.x - left, bubble.width] : [middle.y - top, bubble.height];
  return { left, top, side, arrow: clamp(at, CORNER, length - CORNER) };
}
