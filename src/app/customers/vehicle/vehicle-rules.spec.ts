import { emptyVehicle, halfName, isNamed, newVehicle, vehicleChanges, withFound } from './vehicle-rules';

const civic = { ...emptyVehicle, modelYear: '2015', modelMake: 'Honda', modelName: 'Civic', modelTrim: 'EX' };

it.each([
  [{ vin: '1HG' }, { vin: '1HG' }],
  [{ modelYear: '2015' }, { modelYear: 2015 }],
  [{ odometer: '0' }, { odometer: 10 }],
  [
    { odometer: '', averageMileage: '' },
    { odometer: 10, averageMileage: 10_000 },
  ],
  [
    { odometer: '45210', engineSize: '' },
    { odometer: 45_210, engineSize: null },
  ],
])('sends the typed %o as %o and nothing else', (typed, sent) => {
  expect(vehicleChanges(typed)).toEqual(sent);
});

it('adds a vehicle with the usual mileage where none was typed; a new car may stand at 0', () => {
  expect(newVehicle(civic, 7)).toMatchObject({ ownerId: 7, modelYear: 2015, odometer: 10, averageMileage: 10_000 });
  expect(newVehicle({ ...civic, odometer: '0' }, 7).odometer).toBe(0);
});

it.each([
  [civic, true],
  [{ ...civic, modelTrim: ' ' }, false],
  [{ ...civic, modelYear: '20x3' }, false],
])('knows whether a vehicle has its name', (form, isComplete) => {
  expect(isNamed(form)).toBe(isComplete);
});

it('lets a vehicle lack a part of its name, but not lose it', () => {
  expect(halfName({ odometer: '45210', modelTrim: 'EX' })).toBeUndefined();
  const ford = { vin: '1FA', modelMake: 'Ford', modelTrim: '', engineCode: '' };
  expect(halfName({ odometer: '1', licensePlate: '7KXT214', ...ford })).toEqual(ford);
  expect(halfName({ modelYear: '20' })).toEqual({ modelYear: '20' });
});

it('never leaves the trim of one car on another', () => {
  const typed = { ...civic, licensePlate: '7KXT214', odometer: '45210' };
  const found = withFound(typed, { vin: '4T1', modelYear: 2018, modelMake: 'Toyota', modelName: 'Camry' });
  expect(found).toMatchObject({ modelName: 'Camry', modelTrim: '', licensePlate: '7KXT214', odometer: '45210' });
});
