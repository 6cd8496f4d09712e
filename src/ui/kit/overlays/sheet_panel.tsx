import type { ReactNode } from 'react';
import styles from './sheet_panel.module.css';
import { useIsInsideAppSheet } from './show_adaptive_sheet.tsx';

/** The ground of what `showAdaptiveSheet` shows, and the handle to drag it by. A dialog brings its own ground. */
export function SheetSurface({
  label,
  className = '',
  children,
}: {
  /** Read out for the whole. */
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
