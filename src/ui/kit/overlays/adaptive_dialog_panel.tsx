import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './adaptive_dialog_panel.module.css';

/** The frosted panel of a dialog in wider windows, in the middle or somewhat above it. */
export function AdaptiveDialogPanel({
  maxWidth,
  heightFactor,
  alignHigh,
  children,
}: {
  maxWidth: number;
  /** A fraction of the window's height. */
  heightFactor: number;
  alignHigh: boolean;
  children: ReactNode;
}) {
  return (
    <div
      className={`${styles.panel} ${alignHigh ? styles.high : ''}`}
      style={{ maxWidth: tvScaled(maxWidth), maxHeight: `${heightFactor * 100}dvh` }}
    >
      <i className={styles.highlight} />
      {children}
    </div>
  );
}
