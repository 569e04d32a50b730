import type { VehicleInspection } from '#model/inspection';
import {
  fieldOf,
  type Finding,
  findingOf,
  INSPECTION_GROUPS,
  type InspectionField,
  type InspectionGroupCode,
  isOther,
} from '#model/inspection-list';
import type { Translate } from '../frame/labels.ts';

interface Check {
  group: InspectionGroupCode;
  field: InspectionField;
  caption: string;
  /** The wheel, or where another thing was looked at. */
  place?: string;
  wheel?: string;
}

const checks: Check[] = INSPECTION_GROUPS.flatMap(({ value: group, name, types }) => {
  let wheel: string | undefined;
  return types.flatMap((item) => {
    const field = fieldOf(item);
    if (!field) wheel = item.caption;
    return field ? { group, field, caption: item.caption, place: isOther(field) ? name : wheel, wheel } : [];
  });
});

export interface CheckFound extends Check, Finding {
  /** As a customer reads it. */
  name: string;
}

/** What the template asked for, in the order of the check list. */
export function findingsOf(inspection: VehicleInspection, text: Translate): CheckFound[] {
  return checks
    .map((check) => {
      const finding = findingOf(check.field, inspection);
      const words = finding.text.trim();
      const name = [text(check.caption), check.place && text(check.place).toLowerCase()].filter(Boolean).join(', ');
      return { ...check, ...finding, text: words, name: words || name };
    })
    .filter(({ mark, field, text }) => mark !== 'N' && (mark || text || !isOther(field)));
}
