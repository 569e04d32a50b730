import type { FluidGroup, SpecificationGroup, VehicleSpecification } from '#model/vehicle-specification';

type Translate = (key: string) => string;

/** A configuration of a long group is told from these first ones only. */
const COMPARED = 5;

const AUTOMATIC = ['auto', 'contin', 'cvt', 'elec', 'dsg', 'direct'];

function unitOf(field: VehicleSpecification): string {
  return field.fieldUom ? ` (${field.fieldUom}) ` : ' ';
}

function labelled(field: VehicleSpecification, value: string, unit: string, translate: Translate): string {
  return `${translate(`LBL.SPEC_MAIN_PAGE.${field.fieldName}`)} - ${value}${unit}`;
}

/** Such as 'Automatic 6 4WD'. */
function transmissionText(configuration: VehicleSpecification): string {
  const children = configuration.children ?? [];
  const valueOf = (name: string) => children.find((field) => field.fieldName === name)?.fieldValue;
  const holds = (words: string[]) =>
    [configuration, ...children].some((field) => {
      const value = (field.fieldValue ?? '').toLowerCase();
      return words.some((word) => value.includes(word));
    });
  const kind = holds(AUTOMATIC) ? 'Automatic' : holds(['manual']) ? 'Manual' : '';
  const speeds = valueOf('SPEEDS');
  const drive = (valueOf('DRVTRN') ?? '').toUpperCase().replace('FOUR', '4').split(' ');
  return `${kind}${speeds === undefined ? '' : ` ${speeds}`} ${drive.map((word) => word.charAt(0)).join('')}`;
}

/** The short text by which a user knows a configuration, given by its head field. */
export function describeConfiguration(
  configuration: VehicleSpecification | null | undefined,
  translate: Translate,
): string {
  if (!configuration) return '';
  const { system, fieldValue } = configuration;
  const children = configuration.children ?? [];
  switch (system) {
    case 'EG':
      return fieldValue;
    case 'TN':
      return transmissionText(configuration);
    case 'BR': {
      const abs = children.findLast((field) => field.fieldName === 'BRK_ABS_SYS');
      return abs ? labelled(abs, abs.fieldValue, unitOf(configuration), translate) : '';
    }
    case 'WH':
      return labelled(configuration, fieldValue, unitOf(configuration), translate);
    case 'TR':
    case 'WR':
    case 'TL':
    case 'CL':
    case 'WI':
      return fieldValue + unitOf(configuration);
    case 'FT':
      return children.find((field) => field.fieldName === 'FT_CPY')?.fieldValue ?? fieldValue;
    default:
      return '';
  }
}

/** The description, and the first field in which the configuration differs from its sisters. */
export function describeDifference(
  configuration: VehicleSpecification,
  group: SpecificationGroup,
  translate: Translate,
): string {
  const description = describeConfiguration(configuration, translate);
  for (const sister of group.slice(0, COMPARED)) {
    const fields = [sister, ...(sister.children ?? [])];
    const different = configuration.children?.find((own) =>
      fields.some((field) => field.fieldName === own.fieldName && field.fieldValue !== own.fieldValue),
    );
    if (different) {
      return `${description} ${labelled(different, different.fieldValue, unitOf(different), translate)}`;
    }
  }
  return description;
}

/** Puts each head field before its children, so that it counts as one of the configuration's fields. */
export function toFluidGroups(groups: SpecificationGroup[], translate: Translate): FluidGroup[] {
  return groups
    .filter((group) => group.length > 0)
    .map((group) => ({
      system: group[0].system,
      confs: group.map((configuration) => {
        configuration.children = [{ ...configuration, children: null }, ...(configuration.children ?? [])];
        return {
          title: describeConfiguration(configuration, translate),
          conditions: configuration.children.filter((field) => field.crossGroup === 'F'),
        };
      }),
    }));
}
