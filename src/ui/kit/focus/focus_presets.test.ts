import { expect, it } from 'vitest';
import type { PerformanceTier } from '#core/device_facts.ts';
import {
  focusPresetFor,
  focusShadowToBoxShadow,
  type ShapeVariant,
  showsFocusRing,
} from './focus_presets.ts';

it.each<[ShapeVariant, PerformanceTier, number, number, number, number]>([
  ['bare', 'high', 1, 0, 120, 0],
  ['button', 'low', 1.06, 0, 160, 0],
  ['list', 'low', 1, 0, 150, 1],
  ['poster', 'low', 1.06, 0, 150, 1],
  ['poster', 'mid', 1.1, -0.025, 180, 1],
  ['landscape', 'high', 1.1, -0.045, 220, 2],
  ['list', 'high', 1, -0.012, 220, 2],
  ['circular', 'high', 1.08, 0, 220, 2],
])('a focused %s card on the %s tier', (shape, tier, scale, lift, durationMs, shadows) => {
  const preset = focusPresetFor(shape, tier);
  expect(preset).toMatchObject({ scale, lift, durationMs });
  expect(preset.shadows).toHaveLength(shadows);
});

it('glows in the accent unless a shadow has a colour of its own', () => {
  expect(focusPresetFor('poster', 'high').shadows.map(focusShadowToBoxShadow)).toEqual([
    '0 16px 32px color-mix(in srgb, #000 45%, transparent)',
    '0 0px 36px color-mix(in srgb, var(--accent-colour) 50%, transparent)',
  ]);
});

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
