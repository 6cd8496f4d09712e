import type { CSSProperties } from 'react';

interface TextOptions {
  size: number;
  weight?: number | undefined;
  colour?: string | undefined;
  /** As a factor of the size. */
  lineHeight?: number | undefined;
  fontFeatures?: string | undefined;
}

/** Every text of the catalogue's components and of the sports cards on the phone. */
export function catalogueTextStyle(
  options: TextOptions & { letterSpacing?: number | undefined },
): CSSProperties {
  return {
    fontFamily: 'var(--catalogue-font)',
    color: options.colour ?? 'var(--text-colour)',
    fontSize: options.size,
    fontWeight: options.weight ?? 400,
    lineHeight: options.lineHeight,
    letterSpacing: options.letterSpacing,
    fontFeatureSettings: options.fontFeatures,
  };
}

/** Sizes follow the television's scale factor. */
export function tvTextStyle(
  options: TextOptions & { letterSpacingFactor?: number; tabularFigures?: boolean; shadows?: string },
): CSSProperties {
  return {
    ...catalogueTextStyle(options),
    fontSize: `calc(${options.size}px * var(--tv-scale))`,
    letterSpacing: options.letterSpacingFactor && `${options.letterSpacingFactor}em`,
    fontVariantNumeric: options.tabularFigures ? 'tabular-nums' : undefined,
    textShadow: options.shadows,
  };
}
