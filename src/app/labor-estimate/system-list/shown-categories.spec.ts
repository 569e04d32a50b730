import { type EstimateCategory, shownCategories } from './shown-categories';

const category = (id: number | string, parentId: number | string = 'ROOT', entries = 1): EstimateCategory => ({
  id,
  parentId,
  type: parentId === 'ROOT' ? null : 'SUBCATY',
  name: String(id),
  children: Array(entries).fill({}),
});

it.each([
  ['nothing', {}, ['maintenance', 1, 2]],
  ['all maintenance', { id: 'maintenance', parentId: 'ROOT' }, ['maintenance', 1, 2]],
  ['a top category, by its id as text', { id: '1', parentId: 'ROOT' }, ['maintenance', 1, 11, 12, 2]],
  ['a subcategory', { id: 12, parentId: 1 }, ['maintenance', 1, 11, 12, 2]],
  ['an empty category', { id: 3, parentId: 'ROOT' }, ['maintenance', 1, 2]],
])('shows the open branch when %s is chosen', (_, chosen, expected) => {
  const categories = [
    category('maintenance'),
    category(1),
    category(11, 1),
    category(12, 1),
    category(13, 1, 0),
    category(2),
    category(21, 2),
    category(3, 'ROOT', 0),
  ];
  expect(shownCategories(categories, chosen).map(({ id }) => id)).toEqual(expected);
});
