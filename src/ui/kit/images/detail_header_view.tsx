import { type ReactNode, useState } from 'react';
import styles from './detail_header_view.module.css';

export type HeroPart = 'backdrop' | 'poster' | 'title' | 'meta' | 'body';

interface DetailHeaderViewProps {
  part: HeroPart;
  /** True once the details have loaded. */
  ready: boolean;
  /** The backdrop also waits for this. */
  imagesSettled?: boolean;
  revealInstantly?: boolean;
  /** The part's position in the staggered entrance. */
  staggerIndex?: number;
  children: ReactNode;
}

/** One part of a detail header. It appears once it has fully loaded. */
export function DetailHeaderView({
  part,
  ready,
  imagesSettled = true,
  revealInstantly = false,
  staggerIndex = 0,
  children,
}: DetailHeaderViewProps) {
  const isBackdrop = part === 'backdrop';
  const isVisible = ready && (!isBackdrop || imagesSettled);
  const [isThereFromStart, setThereFromStart] = useState(isVisible);
  if (!isVisible && isThereFromStart) setThereFromStart(false);

  const entrance = revealInstantly || isThereFromStart ? '' : isBackdrop ? styles.zoomed : styles.sharpened;
  return (
    <div className={`${styles.part} ${isBackdrop ? styles.backdrop : ''}`}>
      {!isBackdrop && !isVisible && <i className={`${styles.placeholder} ${styles[part]}`} />}
      <div
        className={isVisible ? entrance : styles.hidden}
        style={{ animationDelay: isBackdrop ? undefined : `${120 + 60 * staggerIndex}ms` }}
      >
        {children}
      </div>
    </div>
  );
}
