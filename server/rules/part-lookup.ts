import { carsFitting } from '../cars/cars.ts';
import { type CataloguePart, partByBarcode, partsByBeginning, searchParts } from '../catalogue/parts.ts';
import { makers } from '../catalogue/records.ts';
import { plateKey } from '../frame/texts.ts';

export type PartQuery = Partial<
  Record<'partNumber' | 'manufacturer' | 'description' | 'model' | 'make' | 'year' | 'trim', string>
>;

const MOST = 200;

/** What was typed of a part, by its own number: a scanner types the code on the box. */
export function unscanned<T extends { partNumber?: string | null; manufacturer?: string | null }>(typed: T): T {
  const part = typed.partNumber ? partByBarcode(typed.partNumber.trim()) : undefined;
  return part ? { ...typed, partNumber: part.number, manufacturer: part.manufacturer } : typed;
}

/** The parts of the catalogue that a person looks for by what they know: some of the number, a maker, words, a car. */
export function lookUpParts(query: PartQuery): CataloguePart[] {
  const { partNumber = '', manufacturer = '', description = '', model, make, year, trim } = query;
  const named = makers.filter(({ id, name, fullName }) =>
    [id, name, fullName].some((text) => plateKey(text).startsWith(plateKey(manufacturer))),
  );
  const isWanted = ({ number, manufacturerId }: CataloguePart) =>
    plateKey(number).startsWith(plateKey(partNumber)) && named.some(({ id }) => id === manufacturerId);
  const isForCar = !!(year && make && model);
  const modelTrim = trim === 'All' ? '' : (trim ?? '');
  if (isForCar) {
    // Nobody has told which of the engines it has.
    const cars = carsFitting({ modelYear: Number(year), modelMake: make, modelName: model, modelTrim });
    const engines = new Map(cars.map((car) => [car.engineCode, car]));
    const parts = [...engines.values()].flatMap((car) => searchParts(description, car)).filter(isWanted);
    return [...new Map(parts.map((part) => [part.barcode, part])).values()];
  }
  if (!partNumber || description) return searchParts(description).filter(isWanted);
  // A scanner types the code on the box.
  const scanned = partByBarcode(partNumber);
  return scanned ? [scanned] : named.flatMap(({ id }) => partsByBeginning(partNumber, MOST, id)).slice(0, MOST);
}
