import type { BodyDamage, InspectionSide } from '#model/inspection';

/** Whole percent of a picture, from its left and top edges. */
export interface Point {
  x: number;
  y: number;
}

/** Two decimals first: 12.4951 is 12.5, and so 13. */
const toPercent = (part: number, whole: number) => Math.round(Math.round((part / (whole || 1)) * 10_000) / 100);

export function pointIn({ left, top, width, height }: DOMRect, { clientX, clientY }: MouseEvent): Point {
  return { x: toPercent(clientX - left, width), y: toPercent(clientY - top, height) };
}

export function bySide(markers: readonly BodyDamage[]): Record<InspectionSide, BodyDamage[]> {
  const inOrder = markers.toSorted((one, other) => one.timeCreated - other.timeCreated);
  const of = (side: InspectionSide) => inOrder.filter((marker) => marker.side === side);
  return { RIGHT: of('RIGHT'), TOP: of('TOP'), LEFT: of('LEFT') };
}
