import type { ReactElement, ReactNode } from 'react';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './tiles.module.css';

/** A settings row: an icon, a title, and either the current value or a control. */
export function MeActionTile({
  icon,
  label,
  onTap,
  accent,
  value,
  trailing,
  chevron = false,
}: {
  /** A glyph, or a picture to show in its place. */
  icon: Glyph | ReactElement;
  label: string;
  onTap?: (() => void) | undefined;
  accent: string;
  value?: string | undefined;
  /** Shown instead of the value. */
  trailing?: ReactNode;
  chevron?: boolean;
}) {
  const content = (
    <>
      {typeof icon === 'string' ? <AppIcon glyph={icon} size={22} colour={accent} /> : icon}
      <span className={styles.label}>{label}</span>
      {trailing ?? (value && <span className={styles.value}>{value}</span>)}
      {chevron && <AppIcon glyph="chevronRight" size={22} colour="#ffffff4d" />}
    </>
  );
  // A row that contains a control must not be a button itself.
  if (!onTap) return <div className={styles.tile}>{content}</div>;
  return (
    <button type="button" className={styles.tile} onClick={onTap}>
      {content}
    </button>
  );
}

export const TileDivider = () => <hr className={styles.divider} />;

export const SettingsSectionHeader = ({ label }: { label: string }) => (
  <h3 className={styles.sectionHeader}>{label.toUpperCase()}</h3>
);
