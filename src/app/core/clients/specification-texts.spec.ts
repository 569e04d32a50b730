import type { VehicleSpecification } from '#model/vehicle-specification';
import { describeConfiguration, describeDifference, toFluidGroups } from './specification-texts';

const translate = (key: string) => key.replace('LBL.SPEC_MAIN_PAGE.', '');

/** A field by name and value, such as 'SPEEDS=6'; a unit follows a second '='. */
function field(system: string, text: string, children: string[] = []): VehicleSpecification {
  const [fieldName, fieldValue, fieldUom = ''] = text.split('=');
  return {
    system,
    configuration: text,
    fieldName,
    fieldValue,
    fieldUom,
    crossGroup: fieldName.startsWith('FLUID') ? 'F' : '',
    children: children.map((child) => field(system, child)),
  } as VehicleSpecification;
}

describe('specification texts', () => {
  it.each([
    ['EG', 'ENGINE=V6 3.5L', [], 'V6 3.5L'],
    ['TN', 'TYPE=AUTOMATIC', ['SPEEDS=6', 'DRVTRN=Four Wheel Drive'], 'Automatic 6 4WD'],
    ['TN', 'TYPE=Manual', ['CLUTCH=auto adjusting'], 'Automatic '],
    ['TN', 'TYPE=Manual', ['SPEEDS=5'], 'Manual 5 '],
    ['TN', 'TYPE=Other', [], ' '],
    ['BR', 'DISC=Vented=mm', ['BRK_ABS_SYS=2 wheel=kg', 'BRK_ABS_SYS=4 wheel'], 'BRK_ABS_SYS - 4 wheel (mm) '],
    ['BR', 'DISC=Vented', [], ''],
    ['WH', 'RIM=17=in', [], 'RIM - 17 (in) '],
    ['TR', 'TIRE=205/55 R16', [], '205/55 R16 '],
    ['FT', 'TANK=Main', ['FT_CPY=50'], '50'],
    ['ST', 'RACK=Power', [], ''],
  ])('describes %s %s with %o as "%s"', (system, head, children, text) => {
    expect(describeConfiguration(field(system, head, children), translate)).toBe(text);
  });

  it('adds the first difference from the first five of the group', () => {
    const same = () => field('EG', 'ENGINE=V6', ['BORE=89=mm', 'OIL=5']);
    const other = field('EG', 'ENGINE=V6', ['BORE=91=mm', 'OIL=6']);
    expect(describeDifference(same(), [same(), other], translate)).toBe('V6 BORE - 89 (mm) ');
    expect(describeDifference(same(), [same(), same(), same(), same(), same(), other], translate)).toBe('V6');
  });

  it('lists the fluids of each configuration, its head field among them', () => {
    const groups = [[field('EG', 'FLUID_OIL=5W-30', ['BORE=89', 'FLUID_COOLANT=G12'])]];
    const [{ system, confs }] = toFluidGroups(groups, translate);
    expect([system, confs[0].title]).toEqual(['EG', '5W-30']);
    expect(confs[0].conditions.map(({ fieldValue }) => fieldValue)).toEqual(['5W-30', 'G12']);
  });
});
