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
export function catalogTextStyle(
  options: TextOptions & { letterSpacing?: number | undefined },
): CSSProperties {
  return {
    fontFamily: 'var(--catalog-font)',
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
    ...catalogTextStyle(options),
    fontSize: `calc(${options.size}px * var(--tv-scale))`,
    letterSpacing: options.letterSpacingFactor && `${options.letterSpacingFactor}em`,
    fontVariantNumeric: options.tabularFigures ? 'tabular-nums' : undefined,
    textShadow: options.shadows,
  };
}

export const sectionTitleStyle = ({
  isTvDevice,
  large = false,
}: {
  isTvDevice: boolean;
  large?: boolean;
}): CSSProperties => ({
  color: 'var(--text-colour)',
  fontSize: isTvDevice ? 24 : large ? 26 : 22,
  fontWeight: 700,
  letterSpacing: -0.4,
});

export const responsiveTitleStyle: CSSProperties = {
  fontSize: 'clamp(18px, 1.04vw, 22px)',
  fontWeight: 500,
  lineHeight: 1.35,
};

export const responsiveBodyStyle: CSSProperties = {
  fontSize: 'clamp(16px, 0.94vw, 20px)',
  fontWeight: 500,
  letterSpacing: 0.1,
  lineHeight: 1.3,
};

/** Ranks in numbers as tall as their card. */
export const rankStyle: CSSProperties = {
  color: 'var(--text-colour)',
  fontFamily: 'var(--rank-font)',
  // Anton has one weight and must not be thickened. This makes only the fallback font bold.
  fontWeight: 800,
  fontSynthesis: 'none',
  lineHeight: 1,
};
