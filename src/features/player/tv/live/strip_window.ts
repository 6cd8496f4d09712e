import type { PerformanceTier } from '#core/device_facts.ts';

const REACH: Record<PerformanceTier, number> = { high: 15, mid: 12, low: 8 };

/** Returns the range of channels to show around the playing one. `end` is exclusive. */
export function stripWindow(count: number, position: number, tier: PerformanceTier) {
  const reach = REACH[tier];
  return { start: Math.max(0, position - reach), end: Math.min(count, position + reach + 1) };
}
