/*
 * Table test of when showsFocusRing gives a card a ring.
 */
import { expect, it } from 'vitest';
import { type ShapeVariant, showsFocusRing } from './focus_presets.ts';

// An explicit request wins either way: false takes the ring from a landscape card, true gives one
// to a bare card.
it.each<[ShapeVariant, boolean | undefined, boolean, boolean]>([
  ['poster', undefined, true, true],
  ['landscape', false, true, false],
  ['list', undefined, false, true],
  ['circular', undefined, true, false],
  ['button', undefined, false, false],
  ['bare', true, false, true],
])(
  'ring of a %s card (requested: %s, drawn for the focus: %s): %s',
  (shape, requested, isDrawnForFocus, shown) => {
    expect(showsFocusRing(shape, { requested, isDrawnForFocus })).toBe(shown);
  },
);
