import type { ReactNode } from 'react';
import { NetworkImage } from './network_image.tsx';
import styles from './title_picture.module.css';

/** So small a copy is soft when it is enlarged, which costs less than a blur. */
export const POSTER_COLOURS_BOX = { width: 16, height: 9, fit: 'cover' } as const;

/** Fills a wide place with the colours of a poster, which would be cut through its title there. */
export const PosterColours = ({
  address,
  className,
  fallback,
}: {
  address: string | null;
  className?: string | undefined;
  fallback?: ReactNode;
}) => (
  <NetworkImage
    address={address}
    {...POSTER_COLOURS_BOX}
    className={`${styles.colours} ${className ?? ''}`}
    style={{ width: '100%', height: '100%' }}
    fallback={fallback}
    loading={null}
    gapless
  />
);
