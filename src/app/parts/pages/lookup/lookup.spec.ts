import { filterVehicles, readCompatibility } from '../spec/compatible-vehicles';
import { manufacturerName } from './manufacturer-name';

it.each([
  ['abc', 'ABC'],
  ['abcd', 'Abcd'],
  ['abc_def', 'ABC Def'],
  ['ab_cde_fgh', 'Ab Cde Fgh'],
  ['x-am-y', 'X&Y'],
  ['ab-am-cd_ef', 'Ab-am-cd Ef'],
  ['beck_arnley', 'Beck/Arnley'],
  ['mOTOR', 'MOTOR'],
])('calls the maker %s %s', (key, name) => {
  expect(manufacturerName(key)).toBe(name);
});

it('reads the vehicles that a part fits, and finds them by pieces of their fields', () => {
  const vehicles = [
    'year:2012;make:Ford,Lincoln;{Fits AWD only}',
    'make:PORSCHE;year:2013-2016;trim:All',
    '{Any car}',
  ].map(readCompatibility);
  expect(vehicles[0]).toEqual({
    ...{ make: 'Ford, Lincoln', model: null, year: '2012', trim: null },
    ...{ engine_size: null, engine_type: null, optional: 'Fits AWD only' },
  });
  const none = { make: '', model: '', year: '', trim: '', engine_size: '', engine_type: '', optional: '' };
  const find = (search: object) => filterVehicles(vehicles, { ...none, ...search }).map((one) => vehicles.indexOf(one));
  expect(find({})).toEqual([0, 1, 2]);
  expect(find({ make: 'OR' })).toEqual([0, 1]);
  expect(find({ make: 'or', year: '2013' })).toEqual([1]);
  expect(find({ year: '2015' })).toEqual([]);
});
