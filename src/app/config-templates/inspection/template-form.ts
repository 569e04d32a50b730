import type { VehicleInspection } from '#model/inspection';
import { fieldOf, INSPECTION_GROUPS, type InspectionField, type InspectionGroupCode } from '#model/inspection-list';

/** Price and hours as they are typed. */
export type TemplateForm = Record<InspectionField, string> & Record<'title' | 'price' | 'hours', string>;

const fieldsIn = (code?: InspectionGroupCode) =>
  INSPECTION_GROUPS.filter(({ value }) => !code || value === code).flatMap(({ types }) =>
    types.flatMap((item) => fieldOf(item) ?? []),
  );

type Checks = Record<InspectionField, string>;

/** What was never set is off. */
export const checksOf = (template: Partial<VehicleInspection>) =>
  Object.fromEntries(fieldsIn().map((field) => [field, template[field] || 'N'])) as Checks;

/** What somebody else has set meanwhile stays. */
export const neverSet = (template: Partial<VehicleInspection>) =>
  Object.fromEntries(fieldsIn().flatMap((field) => (template[field] ? [] : [[field, 'N']])));

export const formOf = ({ title, price, hours, ...template }: Partial<VehicleInspection>): TemplateForm => ({
  ...checksOf(template),
  title: title ?? '',
  price: String(price ?? ''),
  hours: String(hours ?? ''),
});

/** The first group with anything to inspect. */
export function firstGroup(checks: Checks): InspectionGroupCode {
  const isUsed = (code: InspectionGroupCode) => fieldsIn(code).some((field) => checks[field] !== 'N');
  return (['IN', 'UH', 'UV'] as const).find(isUsed) ?? 'BT';
}
