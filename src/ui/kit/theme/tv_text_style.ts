/*
 * Builds inline styles for television text; the size is a CSS `calc` on `--tv-scale`, so a change
 * of that variable resizes the text without a new render.
 */
import type { CSSProperties } from 'react';

interface TextOptions {
  size: number;
  weight?: number;
  colour?: string | undefined;
  tabularFigures?: boolean;
}

/** Sizes follow the television's scale factor. */
export const tvTextStyle = ({ size, weight, colour, tabularFigures }: TextOptions): CSSProperties => ({
  color: colour ?? 'var(--text-colour)',
  fontSize: `calc(${size}px * var(--tv-scale))`,
  fontWeight: weight ?? 400,
  fontVariantNumeric: tabularFigures ? 'tabular-nums' : undefined,
});
