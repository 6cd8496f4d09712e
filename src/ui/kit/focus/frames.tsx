import type { ReactNode } from 'react';
import styles from './frames.module.css';

export const focusFrameClass = (isRound = false) => `${styles.frame} ${isRound ? styles.round : ''}`;

/**
 * Clips a picture or panel to the corners of all cards, and shows the ring while the
 * tile around it has the focus.
 */
export const TvFocusFrame = ({ isRound, children }: { isRound?: boolean; children: ReactNode }) => (
  <div className={focusFrameClass(isRound)}>{children}</div>
);
