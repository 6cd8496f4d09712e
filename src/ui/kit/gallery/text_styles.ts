import type { CSSProperties } from 'react';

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
