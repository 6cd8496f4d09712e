/*
 * Turns focus and selection flags into the look of a tile, without tracking the focus itself.
 * `tileDecoration` computes the inline styles, and `FocusStateSurface` puts them on a box and
 * chooses a content colour to match. `TvFocusButton` shows the whole path: `TvFocusCard` passes
 * its focus flag to the child function, which hands it to the surface.
 */
import type { CSSProperties, ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { AppTheme } from '../theme/app_theme.ts';
import styles from './faces.module.css';
import { TvFocusCard } from './tv_focus_card.tsx';

interface Decoration {
  focused: boolean;
  selected?: boolean;
  /**
   * In unscaled units, because `tileDecoration` applies `tvScaled` itself. A value scaled
   * beforehand would be scaled twice.
   */
  cornerRadius: number;
}

/** Focused things are white, selected ones violet. */
export function tileDecoration({
  focused,
  selected = false,
  cornerRadius,
  fill = 'var(--veil-12)',
  border = 'var(--veil-30)',
}: Decoration & { fill?: string | undefined; border?: string | undefined }): CSSProperties {
  // Focus wins over selection, so a tile that is both is white. Null stands for neither and lets
  // `fill` and `border` through, which therefore show only at rest.
  const colour = focused ? '#fff' : selected ? AppTheme.selectionColour : null;
  return {
    background: colour ?? fill,
    border: `1.5px solid ${colour ?? border}`,
    borderRadius: tvScaled(cornerRadius),
  };
}

/** A box with the focus decoration, and a text and icon colour that is readable on it. */
export function FocusStateSurface({
  focused,
  selected = false,
  cornerRadius,
  fill,
  padding,
  width,
  height,
  alignment,
  className = '',
  children,
}: Decoration & {
  /**
   * Leaving this undefined is passed on as such, and `tileDecoration` then applies its own
   * default.
   */
  fill?: string | undefined;
  padding?: CSSProperties['padding'];
  width?: CSSProperties['width'];
  height?: CSSProperties['height'];
  /** Horizontal alignment of the content. */
  alignment?: 'start' | 'center' | 'end' | undefined;
  className?: string;
  /**
   * A function receives the ink colour on the white focused face and white otherwise, also when
   * selected. Plain children do not get the colour as an argument.
   */
  children: ReactNode | ((contentColour: string) => ReactNode);
}) {
  return (
    <div
      className={`${styles.face} ${focused ? styles.focused : ''} ${className}`}
      style={{
        ...tileDecoration({ focused, selected, cornerRadius, fill }),
        padding,
        width,
        height,
        justifyContent: alignment,
      }}
    >
      {typeof children === 'function' ? children(focused ? AppTheme.inkColour : '#fff') : children}
    </div>
  );
}

/** A small button with an icon. */
export const TvFocusButton = ({
  glyph,
  label,
  onSelect,
  autofocus,
}: {
  glyph: Glyph;
  label: string;
  onSelect?: (() => void) | undefined;
  autofocus?: boolean | undefined;
}) => (
  <TvFocusCard shape="button" cornerRadius={12} onSelect={onSelect} autofocus={autofocus} label={label}>
    {(focused) => (
      <FocusStateSurface
        focused={focused}
        cornerRadius={12}
        width={tvScaled(40)}
        height={tvScaled(40)}
        alignment="center"
      >
        <AppIcon glyph={glyph} size={tvScaled(18)} />
      </FocusStateSurface>
    )}
  </TvFocusCard>
);
