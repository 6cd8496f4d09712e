import type { PerformanceTier } from '#core/device_facts.ts';

/** Shortens or removes an animation on slower devices. */
export function tierScaledDuration(tier: PerformanceTier, milliseconds: number) {
  return { high: milliseconds, mid: Math.trunc(milliseconds / 2), low: 0 }[tier];
}

export interface Shadow {
  colour: string;
  blur: number;
  x?: number;
  y?: number;
  spread?: number;
}

/** Returns a `box-shadow` value, reduced on slower devices because large blurs are expensive. */
export function tierScaledShadows(tier: PerformanceTier, shadows: readonly Shadow[]) {
  if (tier === 'low') return 'none';
  return shadows
    .map(({ colour, blur, x = 0, y = 0, spread = 0 }) =>
      tier === 'high' ? `${x}px ${y}px ${blur}px ${spread}px ${colour}` : `0 0 ${blur / 2}px ${colour}`,
    )
    .join(', ');
}
