import type { PerformanceTier } from '#core/device_facts.ts';

/** A card's shape decides how it looks and moves while focused. */
export type ShapeVariant = 'bare' | 'button' | 'circular' | 'landscape' | 'list' | 'poster';

export interface TvFocusShadow {
  /** Defaults to the accent colour. */
  colour?: string;
  opacity: number;
  blur: number;
  offsetY: number;
}

export interface TvFocusPreset {
  scale: number;
  /** A fraction of the card's height. Negative values move it up. */
  lift: number;
  durationMs: number;
  curve: string;
  shadows: readonly TvFocusShadow[];
}

const OVERSHOOT = 'cubic-bezier(0.34, 1.42, 0.64, 1)';
const MOVES = {
  poster: { scale: 1.1, lift: -0.025, curve: OVERSHOOT },
  landscape: { scale: 1.1, lift: -0.045, curve: OVERSHOOT },
  list: { scale: 1, lift: -0.012, curve: 'var(--ease-out-cubic)' },
  circular: { scale: 1.08, lift: 0, curve: OVERSHOOT },
} as const;

export function focusPresetFor(shape: ShapeVariant, tier: PerformanceTier): TvFocusPreset {
  if (shape === 'bare') return { scale: 1, lift: 0, durationMs: 120, curve: 'var(--ease-out)', shadows: [] };
  if (shape === 'button')
    return { scale: 1.06, lift: 0, durationMs: 160, curve: 'var(--ease-out-cubic)', shadows: [] };
  if (tier === 'low')
    return {
      scale: shape === 'list' ? 1 : 1.06,
      lift: 0,
      durationMs: 150,
      curve: 'var(--ease-out)',
      shadows: [{ colour: '#000', opacity: 0.5, blur: 16, offsetY: 8 }],
    };
  const shadow = { colour: '#000', opacity: 0.45, blur: 32, offsetY: 16 };
  const glow = { opacity: 0.5, blur: 36, offsetY: 0 };
  return {
    ...MOVES[shape],
    durationMs: tier === 'mid' ? 180 : 220,
    shadows: tier === 'mid' ? [shadow] : [shadow, glow],
  };
}

export const focusShadowToBoxShadow = ({
  colour = 'var(--accent-colour)',
  opacity,
  blur,
  offsetY,
}: TvFocusShadow) => `0 ${offsetY}px ${blur}px color-mix(in srgb, ${colour} ${opacity * 100}%, transparent)`;

/** `requested` is the card's explicit setting. By default, content that draws its own focus state gets no ring. */
export function showsFocusRing(
  shape: ShapeVariant,
  { requested, isDrawnForFocus }: { requested?: boolean | undefined; isDrawnForFocus: boolean },
) {
  if (requested !== undefined) return requested;
  if (shape === 'poster' || shape === 'landscape') return true;
  return (shape === 'list' || shape === 'circular') && !isDrawnForFocus;
}
