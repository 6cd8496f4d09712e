/*
 * Pins the layout metrics at the widths where they change, and the space kept free above the
 * bottom bar.
 */
import { expect, it } from 'vitest';
import { layoutMetrics } from './layout_metrics.ts';

// The pairs 599/600 and 1199/1200 sit on either side of a change of size class. A television has
// the wide layout even at 599, and gains its fourth poster column at 1565.
it.each([
  [599, false, 'compact', false, 2, 2],
  [600, false, 'medium', false, 3, 2],
  [1199, false, 'medium', false, 3, 3],
  [1200, false, 'wide', true, 4, 3],
  [1920, false, 'wide', true, 4, 5],
  [2560, false, 'wide', true, 5, 6],
  [599, true, 'compact', true, 3, 3],
  [1564, true, 'wide', true, 3, 4],
  [1565, true, 'wide', true, 4, 4],
])('%i pixels (television: %s) are %s', (width, isTvDevice, name, isWideLayout, posters, cards) => {
  const metrics = layoutMetrics({ width, isTvDevice });
  expect(metrics.responsiveValue('compact', 'medium', 'wide')).toBe(name);
  expect(metrics.isWideLayout).toBe(isWideLayout);
  expect(metrics.posterGrid.columnCount).toBe(posters);
  expect(metrics.cardGridColumns(width)).toBe(cards);
});

// The inset is not simply added outside television: 34 raises the clearance by only 14, from 105
// to 119. On television 10 adds the full 10.
it.each([
  [0, false, 105],
  [34, false, 119],
  [0, true, 48],
  [10, true, 58],
])(
  'keeps free of the bar below, with an inset of %i (television: %s)',
  (bottomInset, isTvDevice, clearance) => {
    expect(layoutMetrics({ width: 400, isTvDevice, bottomInset: () => bottomInset }).bottomBarClearance).toBe(
      clearance,
    );
  },
);
