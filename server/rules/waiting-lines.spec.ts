import { expect, it } from 'vitest';
import type { RepairItem } from '#model/repair';
import { linesFor } from './waiting-lines.ts';

const end = 'End of Group';
const lineOf = (text: string, id: number) => {
  const type = text.startsWith('Group') ? 'GH_START' : text === end ? 'GH_END' : 'P';
  // The customer has turned it down, or it has its part.
  const [workDescription, state] = text.split(' / ');
  const status = state === 'refused' ? 'RJ' : 'AP';
  return {
    id,
    type,
    status,
    workDescription,
    orderId: state === 'ordered' ? 7 : null,
  } as const satisfies Partial<RepairItem>;
};

it.each<[lines: string[], asking: string | number, names: string[], expected: (number | undefined)[]]>([
  [['Oil filter housing gasket', 'Oil filter'], 'oil filter', ['Oil filter'], [1]],
  [['Oil filter housing gasket', 'Oil filter'], 0, ['Oil filter'], [0]],
  [['Front brakes', 'Oil filter'], 0, ['Oil filter', 'Brake pads, front'], [1, 0]],
  [['Air filter', 'Brake pads', 'Oil filter'], 2, ['Brake pads, front', 'Oil filter', 'Spark plug'], [1, 2, undefined]],
  [['Oil filter', 'Group: 60,000', 'Oil filter', 'Air filter', end], 3, ['Air filter', 'Oil filter'], [3, 2]],
  [['Oil filter / refused', 'Oil filter / ordered'], 'oil filter', ['Oil filter'], [undefined]],
  [['Oil filter', ''], '', ['Spark plug'], [undefined]],
  [['- Air filter', '- Cabin air filter (EA)'], 1, ['Air filter', 'Cabin air filter'], [0, 1]],
])('serves of %j, asked for by %j, with %j the lines %j', (texts, asking, names, expected) => {
  const asked =
    typeof asking === 'number' ? { wanted: '', repairItemId: asking } : { wanted: asking, repairItemId: null };
  expect(linesFor(texts.map(lineOf), names, asked).map((line) => line?.id)).toEqual(expected);
});
