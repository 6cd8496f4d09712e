import type { ReactNode } from 'react';
import styles from './sheet_panel.module.css';
import { useIsInsideAppSheet } from './show_adaptive_sheet.tsx';

/** A few choices below a title, for `showAdaptiveSheet`. */
export function SheetPanel({ title, children }: { title: string; children: ReactNode }) {
  const isInDialog = useIsInsideAppSheet();
  return (
    <section className={isInDialog ? styles.dialog : styles.sheet} aria-label={title}>
      {!isInDialog && <i />}
      <h2 dir="auto">{title}</h2>
      <div className={styles.content}>{children}</div>
    </section>
  );
}
