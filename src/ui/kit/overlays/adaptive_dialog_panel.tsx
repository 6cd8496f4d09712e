import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './adaptive_dialog_panel.module.css';

/** The frosted panel of a dialog in wider windows. */
export function AdaptiveDialogPanel({
  maxWidth,
  heightFactor,
  children,
}: {
  maxWidth: number;
  /** A fraction of the window's height. */
  heightFactor: number;
  children: ReactNode;
}) {
  return (
    <div
      className={styles.panel}
      style={{ maxWidth: tvScaled(maxWidth), maxHeight: `${heightFactor * 100}dvh` }}
    >
      <i className={styles.highlight} />
      {children}
    </div>
  );
}
