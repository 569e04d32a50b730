/** As people write what the data call GA or QT. */
export const plainUnit = (unit: string): string => (unit === 'GA' ? 'gal' : unit.toLowerCase());

/** A title says "7.5 (QT)", people read "7.5 qt". */
export const withPlainUnits = (title: string): string =>
  title.replace(/ \(([A-Z]+)\)/g, (_, unit: string) => ` ${plainUnit(unit)}`).trim();
