import type { ReactNode } from 'react';
import styles from './sheet_panel.module.css';
import { useIsInsideAppSheet } from './show_adaptive_sheet.tsx';

/** The background and drag handle for `showAdaptiveSheet` content. A dialog has its own background. */
export function SheetSurface({
  label,
  className = '',
  children,
}: {
  /** The sheet's accessible name. */
  label?: string | undefined;
  className?: string | undefined;
  children: ReactNode;
}) {
  const isInDialog = useIsInsideAppSheet();
  return (
    <section
      className={`${styles.surface} ${isInDialog ? styles.dialog : styles.sheet} ${className}`}
      aria-label={label}
    >
      {!isInDialog && <i className={styles.handle} />}
      {children}
    </section>
  );
}

/** A few choices below a title, for `showAdaptiveSheet`. */
export const SheetPanel = ({ title, children }: { title: string; children: ReactNode }) => (
  <SheetSurface label={title}>
    <h2 className={styles.title} dir="auto">
      {title}
    </h2>
    <div className={styles.content}>{children}</div>
  </SheetSurface>
);
