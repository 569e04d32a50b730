import { expect, it } from 'vitest';
import type { VehicleInspection } from '#model/inspection';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { translator } from '../frame/labels.ts';
import { inspectionLetter } from './letters.ts';

const car = { modelMake: 'Honda', modelName: 'Accord' } as Vehicle;
const writer = (language: string, thanks = '') => ({
  shop: { companyName: 'Northside' } as Shop,
  text: translator(language),
  thanks,
});
const link = 'See and print it here:\nhttps://x';

it.each<[found: Partial<VehicleInspection>, told: string[]]>([
  [{ inLights: 'G', inAc: 'N', uhOther: 'G-' }, ['Everything we checked is in good order.']],
  [{ inLights: null, inOther: '-', comments: '' }, ['No results have been recorded yet.']],
  [
    { inLights: 'G', lfBreaksPads: 'R', inOther: 'R-Seat belt - torn', uvOther: 'Y-' },
    [
      'Needs repair now:\n- Seat belt - torn\n- Brake pads, left front',
      'Needs attention soon:\n- Other, under vehicle',
    ],
  ],
  [
    { inLights: 'G', uhOther: '-Smells of fuel', comments: 'Do not drive' },
    ['Also noted:\n- Smells of fuel\nDo not drive'],
  ],
])('tells the customer everything that was found: %j', (found, told) => {
  const { text } = inspectionLetter(found as VehicleInspection, car, 'Ida', 'https://x', writer('EN'));
  expect(text.split('\n\n')).toEqual([
    'Hello Ida,',
    'We have inspected your Honda Accord.',
    ...told,
    link,
    'Northside',
  ]);
});

it('writes in the language that was asked for', () => {
  const found = { uhHoses: 'R' } as VehicleInspection;
  const thanks = '¡Gracias por confiar en nosotros!';
  const letter = inspectionLetter(found, car, undefined, 'https://x', writer('ES', thanks));
  expect(letter.subject).toBe('Inspección de su Honda Accord');
  expect(letter.text).toContain('Requiere reparación inmediata:\n- Mangueras');
  expect(letter.text).toMatch(new RegExp(`${thanks}\nNorthside$`));
});

it('calls a car by its plate when nothing else is known of it', () => {
  const plain = { licensePlate: '7ABC123' } as Vehicle;
  const letter = inspectionLetter({} as VehicleInspection, plain, undefined, 'https://x', writer('EN'));
  expect(letter.subject).toBe('Inspection of your vehicle 7ABC123');
});

it('goes on without a text that was forgotten', () => {
  expect(translator('ES')('LBL.LETTER.FORGOTTEN', { name: 'Ida' })).toBe('LBL.LETTER.FORGOTTEN');
});
