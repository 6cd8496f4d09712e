import type { CSSProperties, ReactNode } from 'react';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './sections.module.css';

/** Pages set `--section-size`, `--title-accent` and `--page-margin` for everything in this file. */
export const DetailSectionHeader = ({
  title,
  glyph,
  count,
}: {
  title: string;
  glyph?: Glyph | undefined;
  count?: number | undefined;
}) => (
  <div className={styles.header}>
    {glyph && <AppIcon glyph={glyph} size="1.05em" colour="var(--title-accent, var(--accent-colour))" />}
    <h2>{title}</h2>
    {count !== undefined && <small>{count}</small>}
  </div>
);

/** A section below the header. Its heading keeps to the page's margins; its content may reach the edges. */
export const TitleSection = ({
  children,
  ...header
}: Parameters<typeof DetailSectionHeader>[0] & { children: ReactNode }) => (
  <section className={styles.section} aria-label={header.title}>
    <Inset>
      <DetailSectionHeader {...header} />
    </Inset>
    {children}
  </section>
);

/** Keeps its content within the page's margins. */
export const Inset = ({ children }: { children: ReactNode }) => (
  <div className={styles.inset}>{children}</div>
);

/** A row that scrolls sideways from edge to edge. */
export const Strip = ({ gap, children }: { gap: CSSProperties['gap']; children: ReactNode }) => (
  <div className={styles.strip} style={{ gap }}>
    {children}
  </div>
);

export const ProgressBar = ({
  fraction,
  className = '',
}: {
  fraction: number;
  className?: string | undefined;
}) => (
  <span className={`${styles.progress} ${className}`}>
    <i style={{ width: `${Math.min(1, Math.max(0, fraction)) * 100}%` }} />
  </span>
);
