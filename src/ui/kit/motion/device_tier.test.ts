import { expect, it } from 'vitest';
import { tierScaledDuration, tierScaledShadows } from './device_tier.ts';

it.each([
  ['high', 225, '0px 12px 40px 5px red'],
  ['mid', 112, '0 0 20px red'],
  ['low', 0, 'none'],
] as const)('spares a device of the %s tier', (tier, durationMs, shadow) => {
  expect(tierScaledDuration(tier, 225)).toBe(durationMs);
  expect(tierScaledShadows(tier, [{ colour: 'red', blur: 40, y: 12, spread: 5 }])).toBe(shadow);
});
