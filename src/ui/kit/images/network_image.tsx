import { type CSSProperties, type ReactNode, useState } from 'react';
import styles from './network_image.module.css';
import { useMeasuredSize } from './use_measured_size.ts';
import { useNetworkImage } from './use_network_image.ts';

export interface NetworkImageProps {
  address: string | null | undefined;
  /** In logical pixels, scaled on a television. Without a size the image fills its parent. */
  width?: number | undefined;
  height?: number | undefined;
  fit?: 'cover' | 'contain';
  /** As `object-position`. */
  alignment?: string | undefined;
  /** Shown when there is no picture, and while it loads unless `loading` is set. */
  fallback?: ReactNode;
  loading?: ReactNode;
  /** Keeps the old picture until the new address has loaded. */
  gapless?: boolean;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A remote picture. It reserves its space while loading, so the layout does not jump. */
export function NetworkImage({
  address,
  width,
  height,
  fit = 'cover',
  alignment,
  fallback = null,
  loading = fallback,
  gapless = false,
  className = '',
  style,
}: NetworkImageProps) {
  const { box, isMeasured, size } = useMeasuredSize({ width, height });
  const { place, fadesIn } = useNetworkImage(address, { ...size, fit });
  const [previous, setPrevious] = useState(place);
  if (place !== undefined && place !== previous) setPrevious(place);
  const shown = place === undefined && gapless ? previous : place;
  return (
    <span
      ref={box}
      className={`${styles.box} ${isMeasured ? styles.whole : ''} ${className}`}
      style={{ width, height, ...style }}
    >
      {shown ? (
        <img
          key={shown}
          className={`${styles.picture} ${fadesIn ? styles.new : ''}`}
          style={{ objectFit: fit, objectPosition: alignment }}
          src={shown}
          alt=""
          draggable={false}
        />
      ) : shown === null ? (
        fallback
      ) : (
        loading
      )}
    </span>
  );
}
