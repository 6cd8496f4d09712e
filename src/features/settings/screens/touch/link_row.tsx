/*
 * Draws a tappable row with a tinted icon tile, a title, a detail line and a chevron; the accent
 * reaches the stylesheet as a custom property.
 */
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './link_row.module.css';

export const IconTile = ({ icon, accent }: { icon: Glyph; accent: string }) => (
  <span className={styles.tile} style={{ '--accent': accent }}>
    <AppIcon glyph={icon} size={22} />
  </span>
);

/** A row of the community and legal pages. Neighbouring rows are separated by a line. */
export const CommunityLinkRow = ({
  icon,
  accent,
  title,
  detail,
  badge,
  onTap,
}: {
  icon: Glyph;
  accent: string;
  title: string;
  detail: string;
  /**
   * Left out of the row when undefined or empty.
   */
  badge?: string;
  onTap: () => void;
}) => (
  <button type="button" className={styles.row} style={{ '--accent': accent }} onClick={onTap}>
    <IconTile icon={icon} accent={accent} />
    <span className={styles.text}>
      {title}
      {badge && <b>{badge}</b>}
      <small>{detail}</small>
    </span>
    <AppIcon glyph="chevronRight" size={22} colour="#ffffff4d" />
  </button>
);
