import type { ReactNode } from 'react';
import styles from './frames.module.css';

/** A picture grows a little while it has the focus. A row of a list or a text field does not. */
export const focusFrameClass = ({ isRound = false, isPicture = false }) =>
  `${styles.frame} ${isRound ? styles.round : ''} ${isPicture ? styles.picture : ''}`;

/**
 * Clips a picture or panel to the corners of all cards, and shows the ring while the
 * tile around it has the focus.
 */
export const TvFocusFrame = ({
  children,
  ...form
}: {
  isRound?: boolean;
  isPicture?: boolean;
  children: ReactNode;
}) => <div className={focusFrameClass(form)}>{children}</div>;
