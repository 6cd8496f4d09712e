import type { ReactNode } from 'react';
import styles from './title_logo.module.css';
import { useNetworkImage } from './use_network_image.ts';

/**
 * A title's logo, with the text shown while it loads or if there is none. Both share a baseline, so the
 * content below does not move.
 */
export function TitleLogo({
  logoAddress,
  fallback,
  maxHeight,
  maxWidth,
}: {
  logoAddress?: string | null | undefined;
  /** The text title. */
  fallback: ReactNode;
  maxHeight: number;
  maxWidth: number;
}) {
  const { place, fadesIn } = useNetworkImage(logoAddress, {
    width: maxWidth,
    height: maxHeight,
    fit: 'contain',
  });
  return (
    <div
      className={`${styles.title} ${fadesIn ? '' : styles.still}`}
      style={{ maxWidth, minHeight: logoAddress ? maxHeight : undefined }}
    >
      <div className={`${styles.text} ${place ? styles.gone : ''}`}>{fallback}</div>
      {place && (
        <img
          className={styles.logo}
          style={{ maxHeight, maxWidth: `min(100%, ${maxWidth}px)` }}
          src={place}
          alt=""
          draggable={false}
        />
      )}
    </div>
  );
}
