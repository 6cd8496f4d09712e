import type { ReactElement, ReactNode } from 'react';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './rows.module.css';

/** What a settings row shows, in both layouts. */
export interface RowContent {
  label: ReactNode;
  /** Explains the label, below it. */
  detail?: ReactNode;
  /** A glyph, or a picture of the same size. */
  icon?: Glyph | ReactElement | null | undefined;
  iconColour?: string | undefined;
  /** The current setting, at the end. */
  value?: ReactNode;
  /** A control or a mark, after the value. */
  trailing?: ReactNode;
  /** Draws an arrow at the end, for a row that opens a page. */
  chevron?: boolean | undefined;
  destructive?: boolean | undefined;
}

/** Draws a row. Colours of the theme that are used inside adapt to the white of a focused row. */
export const RowFace = ({
  label,
  detail,
  icon,
  iconColour,
  value,
  trailing,
  chevron = false,
  destructive = false,
  focused = false,
  disabled = false,
  readOnly = false,
}: RowContent & { focused?: boolean; disabled?: boolean; readOnly?: boolean }) => (
  <div
    className={styles.row}
    data-focused={focused || undefined}
    data-disabled={disabled || undefined}
    data-destructive={destructive || undefined}
    data-read-only={readOnly || undefined}
  >
    {icon && (
      <span className={styles.icon} style={{ color: focused || destructive ? undefined : iconColour }}>
        {typeof icon === 'string' ? <AppIcon glyph={icon} size="1em" /> : icon}
      </span>
    )}
    <span className={styles.text}>
      {label}
      {detail && <small>{detail}</small>}
    </span>
    {value && <span className={styles.value}>{value}</span>}
    {trailing}
    {chevron && (
      <span className={styles.chevron}>
        <AppIcon glyph="chevronRight" size="1em" />
      </span>
    )}
  </div>
);

/** The rows of a settings page that belong together, on one surface. */
export const RowGroup = ({
  title,
  note,
  isChoice = false,
  children,
}: {
  title?: string | undefined;
  /** Explains the whole group, below it. */
  note?: ReactNode;
  /** The group consists of `ChoiceRow`s. */
  isChoice?: boolean;
  children: ReactNode;
}) => (
  <section className={styles.section} aria-label={title}>
    {title && <h3>{title}</h3>}
    <div className={styles.group} role={isChoice ? 'radiogroup' : undefined}>
      {children}
    </div>
    {note && <div className={styles.note}>{note}</div>}
  </section>
);

/**
 * The content of a settings page: groups of rows, texts and buttons, with the same
 * space between them everywhere.
 */
export const RowPage = ({ children }: { children: ReactNode }) => (
  <div className={styles.page}>{children}</div>
);
