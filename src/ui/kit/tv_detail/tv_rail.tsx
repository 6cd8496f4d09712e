import type { ReactNode } from 'react';
import styles from './tv_detail.module.css';

/** The space in and around the rails of every television screen, in design units. */
export const TV_RAIL = { margin: 44, gap: 20, top: 14, bottom: 8 };
/** The posters of rails. */
export const TV_POSTER = { width: 140, height: 210 };
/** The sizes of a rail, for a list that takes them in pixels. */
export const tvRailSpace = (scale: number) => ({
  gap: TV_RAIL.gap * scale,
  padding: {
    start: TV_RAIL.margin * scale,
    end: TV_RAIL.margin * scale,
    top: TV_RAIL.top * scale,
    bottom: TV_RAIL.bottom * scale,
  },
});

/** The height of a `TvTitledRail` whose tiles and captions are this high, with the space above it. */
export const titledRailHeight = (rowHeight: number) => 24 + 28 + TV_RAIL.top + rowHeight + TV_RAIL.bottom;

export const TvRailHeading = ({
  title,
  subtitle,
  leading,
  children,
}: {
  title: ReactNode;
  subtitle?: ReactNode;
  /** Stands before the title. */
  leading?: ReactNode;
  /** Stands at the other end. */
  children?: ReactNode;
}) => (
  <header className={styles.railHeading} data-focus-upwards>
    {leading}
    <h2>
      {/* Without a blank, Arabic would join the last letter to the subtitle. */}
      {title} {subtitle && <small>{subtitle}</small>}
    </h2>
    {children}
  </header>
);
