import { type ReactNode, useState } from 'react';
import styles from './detail_header_view.module.css';
import { NetworkImage } from './network_image.tsx';

export type HeroPart = 'backdrop' | 'poster' | 'title' | 'meta' | 'body';

interface DetailHeaderViewProps {
  part: HeroPart;
  /** The details have come. */
  ready: boolean;
  /** The backdrop also waits for this. */
  imagesSettled?: boolean;
  revealInstantly?: boolean;
  /** Parts come in one after the other. */
  staggerIndex?: number;
  /** Stands in for the backdrop. */
  placeholderPosterUrl?: string | null | undefined;
  /** Shows that something is to come. */
  pulse?: boolean;
  children: ReactNode;
}

/** One part of a detail header, which appears when all of it is there. */
export function DetailHeaderView({
  part,
  ready,
  imagesSettled = true,
  revealInstantly = false,
  staggerIndex = 0,
  placeholderPosterUrl,
  pulse = false,
  children,
}: DetailHeaderViewProps) {
  const isBackdrop = part === 'backdrop';
  const isVisible = ready && (!isBackdrop || imagesSettled);
  const [isThereFromStart, setThereFromStart] = useState(isVisible);
  if (!isVisible && isThereFromStart) setThereFromStart(false);

  const entrance = revealInstantly || isThereFromStart ? '' : isBackdrop ? styles.zoomed : styles.sharpened;
  return (
    <div className={`${styles.part} ${isBackdrop ? styles.backdrop : ''}`}>
      {isBackdrop && placeholderPosterUrl && (
        <NetworkImage address={placeholderPosterUrl} className={styles.standIn} />
      )}
      {!isBackdrop && !isVisible && pulse && <i className={`${styles.placeholder} ${styles[part]}`} />}
      <div
        className={isVisible ? entrance : styles.hidden}
        style={{ animationDelay: isBackdrop ? undefined : `${120 + 60 * staggerIndex}ms` }}
      >
        {children}
      </div>
    </div>
  );
}
