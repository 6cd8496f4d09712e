import { TvMiniLogo } from '../focus/tv_controls.tsx';
import styles from '../focus/tv_nav_rail.module.css';
import { RAIL_ITEMS } from '../focus/tv_nav_rail.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon } from '../theme/app_icon.tsx';

/** A static copy of the closed rail, for a page above the shell that should appear to be inside it. */
export const TvRailReplica = ({ selectedIndex }: { selectedIndex: number }) => (
  <div className={styles.rail} aria-hidden>
    <TvMiniLogo size={48} />
    {RAIL_ITEMS.map(({ index, glyph }) => (
      <span key={index} className={styles.item} aria-current={index === selectedIndex ? 'page' : undefined}>
        <AppIcon glyph={glyph} size={tvScaled(24)} />
      </span>
    ))}
  </div>
);
