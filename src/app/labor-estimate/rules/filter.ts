import type { VehicleAttributeFilter } from '#model/maintenance';

/** The ticked values by attribute. */
export type FilterForm = Record<string, string[]>;

export const filterLabels: Record<string, string> = {
  numberDoors: 'LBL.ESTIMATE.DOORS',
  driveType: 'LBL.ESTIMATE.DRIVE_TYPE',
  engineCode: 'LBL.ESTIMATE.ENGINE',
  engineCylinders: 'LBL.ESTIMATE.ENGINE_CYLINDER',
  engineSize: 'LBL.ESTIMATE.ENGINE_SIZE',
  engineType: 'LBL.ESTIMATE.ENGINE_TYPE',
  transmissionSpeeds: 'LBL.ESTIMATE.SPEEDS',
  transmissionType: 'LBL.ESTIMATE.TRANSMISSION',
};

/** A folded list shows so many values, and always the ticked ones. */
const FOLDED = 5;

export const allTicked = (values: VehicleAttributeFilter): FilterForm =>
  Object.fromEntries(Object.entries(values).map(([attribute, list]) => [attribute, list.map(String)]));

export function toggled(form: FilterForm, attribute: string, value: string): FilterForm {
  const ticked = form[attribute] ?? [];
  const isTicked = ticked.includes(value);
  return { ...form, [attribute]: isTicked ? ticked.filter((other) => other !== value) : [...ticked, value] };
}

export const cleared = (form: FilterForm): FilterForm =>
  Object.fromEntries(Object.keys(form).map((attribute) => [attribute, []]));

/** As the server is asked; null without any condition to choose from. */
export function toRequest(form: FilterForm): VehicleAttributeFilter | null {
  const attributes = Object.entries(form);
  return attributes.length ? Object.fromEntries(attributes.filter(([, ticked]) => ticked.length)) : null;
}

/** How many of the values stand there while the list is folded. */
export const foldedLength = (values: string[], ticked: string[]): number =>
  Math.min(values.length, Math.max(FOLDED, values.findLastIndex((value) => ticked.includes(value)) + 1));
