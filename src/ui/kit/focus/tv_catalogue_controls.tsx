/*
 * Provides two focusable controls for catalogue screens and a coloured label. The controls wrap a
 * `TvFocusCard`, which handles keys and scrolling and passes the focus state to a draw function,
 * so that the face inside can show it. On other devices the card calls that function with false
 * and renders just the face.
 */
import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { FocusStateSurface } from './faces.tsx';
import styles from './tv_catalogue_controls.module.css';
import { TvFocusCard } from './tv_focus_card.tsx';

interface ControlProps {
  label: string;
  onTap: () => void;
}

export const TvCatalogueButton = ({
  icon,
  label,
  onTap,
  autofocus,
}: ControlProps & { icon: Glyph; autofocus?: boolean | undefined }) => (
  <div className={styles.control}>
    <TvFocusCard
      shape="button"
      cornerRadius={8}
      scrollAlignment={0.95}
      onSelect={onTap}
      autofocus={autofocus}
    >
      {(focused) => (
        <FocusStateSurface focused={focused} cornerRadius={8} className={styles.button!}>
          <AppIcon glyph={icon} size={tvScaled(20)} />
          {label}
        </FocusStateSurface>
      )}
    </TvFocusCard>
  </div>
);

/**
 * The selection goes to the card as `pressed`, to the surface and to the wrapper. `|| undefined`
 * leaves the attribute out for an unselected chip; React would write false as
 * `data-selected="false"`, which a selector for the bare attribute also matches.
 */
export const TvCatalogueChip = ({ label, selected, onTap }: ControlProps & { selected: boolean }) => (
  <div className={styles.control} data-selected={selected || undefined}>
    <TvFocusCard shape="button" cornerRadius={15} scrollAlignment={0.5} pressed={selected} onSelect={onTap}>
      {(focused) => (
        <FocusStateSurface focused={focused} selected={selected} cornerRadius={15} className={styles.chip!}>
          {label}
        </FocusStateSurface>
      )}
    </TvFocusCard>
  </div>
);

/** A short bold label on a coloured box. */
export const ColorPill = ({
  colour,
  fontSize = 11,
  className = '',
  children,
}: {
  colour: string;
  fontSize?: number;
  className?: string | undefined;
  children: ReactNode;
}) => (
  <span
    className={`${styles.pill} ${className}`}
    style={{ background: colour, fontSize: tvScaled(fontSize) }}
  >
    {children}
  </span>
);
