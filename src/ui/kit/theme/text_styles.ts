import type { CSSProperties } from 'react';

interface TextLook {
  size: number;
  weight?: number | undefined;
  colour?: string | undefined;
  /** As a factor of the size. */
  lineHeight?: number | undefined;
  fontFeatures?: string | undefined;
}

/** Every text of the catalogue's components and of the sports cards on the phone. */
export function catalogTextStyle(look: TextLook & { letterSpacing?: number | undefined }): CSSProperties {
  return {
    fontFamily: 'var(--catalog-font)',
    color: look.colour ?? 'var(--text-colour)',
    fontSize: look.size,
    fontWeight: look.weight ?? 400,
    lineHeight: look.lineHeight,
    letterSpacing: look.letterSpacing,
    fontFeatureSettings: look.fontFeatures,
  };
}

export const catalogSansStyle = (look: Parameters<typeof catalogTextStyle>[0]): CSSProperties =>
  catalogTextStyle({ lineHeight: 1.22, letterSpacing: 0, ...look });

/** Sizes follow the television's scale factor. */
export function tvTextStyle(
  look: TextLook & { letterSpacingFactor?: number; tabularFigures?: boolean; shadows?: string },
): CSSProperties {
  return {
    ...catalogTextStyle(look),
    fontSize: `calc(${look.size}px * var(--tv-scale))`,
    letterSpacing: look.letterSpacingFactor && `${look.letterSpacingFactor}em`,
    fontVariantNumeric: look.tabularFigures ? 'tabular-nums' : undefined,
    textShadow: look.shadows,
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
  // Anton has one weight and must not be thickened; what stands in for it is bold by this.
  fontWeight: 800,
  fontSynthesis: 'none',
  lineHeight: 1,
};

/** The size in the units of the reader's own text size, as set in the browser. */
export const textScale = (size: number) => `${size / 16}rem`;
