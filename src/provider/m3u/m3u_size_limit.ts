import type { PerformanceTier } from '#core/device_facts.ts';

const MIB = 2 ** 20;

/** The longest playlist that a device reads by itself, in bytes. */
export const m3uSizeLimit = (tier: PerformanceTier) => ({ low: 20, mid: 40, high: 90 })[tier] * MIB;

/** The same for one list of an Xtream server, whose rows are about three times as long. */
export const xtreamSizeLimit = (tier: PerformanceTier) => 3 * m3uSizeLimit(tier);
