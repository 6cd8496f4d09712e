import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react';
import styles from './network_image.module.css';
import { useNetworkImage } from './use_network_image.ts';

export interface NetworkImageProps {
  address: string | null | undefined;
  /** In logical pixels, on the television times the scale factor. Without them it fills its parent. */
  width?: number | undefined;
  height?: number | undefined;
  fit?: 'cover' | 'contain';
  /** As `object-position`. */
  alignment?: string | undefined;
  /** Stands there while it loads, and when there is no picture. */
  fallback?: ReactNode;
  /** A new address keeps the old picture until its own has come. */
  gapless?: boolean;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A picture of the network. It takes its place before it comes, so nothing jumps. */
export function NetworkImage({
  address,
  width,
  height,
  fit = 'cover',
  alignment,
  fallback = null,
  gapless = false,
  className = '',
  style,
}: NetworkImageProps) {
  const box = useRef<HTMLSpanElement>(null);
  const [measured, setMeasured] = useState({ width: 0, height: 0 });
  const isMeasured = width === undefined || height === undefined;
  useEffect(() => {
    if (!isMeasured) return;
    // Reading the size at once would make the browser lay the page out for each picture.
    const observer = new ResizeObserver(([entry]) => entry && setMeasured(entry.contentRect));
    observer.observe(box.current!);
    return () => observer.disconnect();
  }, [isMeasured]);

  const { place, fadesIn } = useNetworkImage(address, {
    width: width ?? measured.width,
    height: height ?? measured.height,
    fit,
  });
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
      ) : (
        fallback
      )}
    </span>
  );
}
