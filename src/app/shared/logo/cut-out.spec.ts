import { cropArea, settle } from './cut-out';

const wide = { w: 400, h: 200 };
const cutOut = { w: 100, h: 50 };

it.each([
  ['stays where it covers the cut-out', { turns: 0, zoom: 2, x: 50, y: -25 }, { zoom: 2, x: 50, y: -25 }],
  ['is pulled back to the edges', { turns: 0, zoom: 2, x: 80, y: -70 }, { zoom: 2, x: 50, y: -25 }],
  ['never gets too small', { turns: 0, zoom: 0.3, x: 9, y: 9 }, { zoom: 1, x: 0, y: 0 }],
  // Lying on its side it is 100 wide and 200 high.
  ['has other edges when turned', { turns: 1, zoom: 1, x: 30, y: 90 }, { zoom: 1, x: 0, y: 75 }],
])('a picture %s', (_, wish, expected) => {
  expect(settle(wish, wide, cutOut)).toEqual({ turns: wish.turns, ...expected });
});

it('the cut-out fits into the area even where it is higher than the boundary', () => {
  const area = cropArea({ boundary: { w: 120, h: 80 }, viewport: { w: 58, h: 100 } });
  expect(area.w).toBe(120);
  expect(area.h).toBeGreaterThan(100);
});
