/** What a focused card looks like. Those without a ring draw their own focus state, if any. */
export type ShapeVariant = 'bare' | 'button' | 'circular' | 'landscape' | 'list' | 'poster';

/**
 * `requested` is the card's explicit setting. By default, content that draws its
 * own focus state gets no ring.
 */
export function showsFocusRing(
  shape: ShapeVariant,
  { requested, isDrawnForFocus }: { requested?: boolean | undefined; isDrawnForFocus: boolean },
) {
  if (requested !== undefined) return requested;
  if (shape === 'poster' || shape === 'landscape') return true;
  return (shape === 'list' || shape === 'circular') && !isDrawnForFocus;
}
