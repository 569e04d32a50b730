/** A title says "7.5 (QT)", people read "7.5 qt". */
export const withPlainUnits = (title: string): string =>
  title.replace(/ \(([A-Z]+)\)/g, (_, unit: string) => ` ${unit.toLowerCase()}`).trim();
