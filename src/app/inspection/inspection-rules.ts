import type { InspectionOtherField, VehicleInspection } from '#model/inspection';
import {
  fieldOf,
  type Finding,
  findingOf,
  INSPECTION_GROUPS,
  type InspectionCheckItem,
  type InspectionField,
  type InspectionGroup,
  isOther,
  isUsed,
  storedFinding,
} from '#model/inspection-list';

/** What a technician changes. Marks and words have fields of their own: two people may write them. */
export type InspectionForm = Record<InspectionField, Finding['mark']> &
  Record<`${InspectionOtherField}Text`, string> & { comments: string };

const fields = INSPECTION_GROUPS.flatMap(({ types }) => types.flatMap((item) => fieldOf(item) ?? []));

export function formOf(record: VehicleInspection): InspectionForm {
  const found = fields.map((field) => [field, findingOf(field, record)] as const);
  return {
    ...Object.fromEntries(found.map(([field, { mark }]) => [field, mark])),
    ...Object.fromEntries(found.filter(([field]) => isOther(field)).map(([field, { text }]) => [`${field}Text`, text])),
    comments: record.comments ?? '',
  } as InspectionForm;
}

export const shownFinding = (field: InspectionField, form: InspectionForm): Finding => ({
  mark: form[field],
  text: isOther(field) ? form[`${field}Text`] : '',
});

/** Without what is written in words. */
export const findingsIn = (form: Partial<InspectionForm>) =>
  Object.fromEntries(Object.entries(form).filter(([name]) => fields.includes(name as InspectionField)));

/** Those fields of the form as the record keeps them: a mark together with its words. */
export function storedOf(form: InspectionForm, changes: Partial<InspectionForm>): Partial<VehicleInspection> {
  const isChanged = (field: InspectionField) => field in changes || `${field}Text` in changes;
  const changed = fields
    .filter(isChanged)
    .map((field) => [field, storedFinding(field, shownFinding(field, { ...form, ...changes }))]);
  return { ...Object.fromEntries(changed), ...('comments' in changes && { comments: changes.comments }) };
}

/** What somebody else has found, each with the name of its item. */
export function wordsOf(theirs: Partial<InspectionForm>, translate: (key: string) => string): Record<string, string> {
  const told: Record<string, string> = {};
  for (const { types } of INSPECTION_GROUPS) {
    let heading = '';
    for (const item of types) {
      const field = fieldOf(item);
      if (!field) heading = `${translate(item.caption)}, `;
      const found = field && [
        theirs[field] && translate(`LBL.INSPECTION_TEMPLATE.MARKS.${theirs[field]}`),
        isOther(field) && theirs[`${field}Text`],
      ];
      const words = found?.filter(Boolean).join(', ');
      if (words) told[field!] = `${heading}${translate(item.caption)}: ${words}`;
    }
  }
  return { ...told, ...(theirs.comments && { comments: theirs.comments }) };
}

/** The items that the template has are still to be looked at, all others are left out. */
export function copyOfTemplate(template: VehicleInspection): VehicleInspection {
  const blank = (field: InspectionField) => (isOther(field) ? '-' : null);
  const checks = fields.map((field) => [field, isUsed(field, template) ? blank(field) : 'N']);
  return { ...template, ...Object.fromEntries(checks) };
}

/** Nobody has noted anything. */
export function isBlank(inspection: VehicleInspection): boolean {
  const hasFinding = fields.some((field) => {
    const { mark, text } = findingOf(field, inspection);
    return !!text || (!!mark && mark !== 'N');
  });
  return !hasFinding && !inspection.comments?.trim();
}

/** The first inspection of a line counts. */
export function shownOf(inspections: readonly VehicleInspection[] | null): VehicleInspection | undefined {
  const time = ({ dateCheck }: VehicleInspection) => dateCheck ?? 0;
  return inspections?.reduce<VehicleInspection | undefined>(
    (first, other) => (first && time(first) < time(other) ? first : other),
    undefined,
  );
}

export interface ShownGroup extends Pick<InspectionGroup, 'value' | 'name'> {
  /** Captions have no field. */
  items: (InspectionCheckItem & { of?: InspectionField })[];
}

/** What the template has left in. */
export function shownGroups(form: InspectionForm): ShownGroup[] {
  return INSPECTION_GROUPS.map(({ value, name, types }) => {
    const items = types.map((item) => ({ ...item, of: fieldOf(item) }));
    return { value, name, items: items.filter(({ of }) => !of || isUsed(of, form)) };
  }).filter(({ items }) => items.some(({ of }) => of));
}
