import type { CSSProperties } from 'react';
import styles from './shimmer.module.css';

/** A loading placeholder with a sweeping highlight. Without a size it fills its parent. */
export const ShimmerBox = ({
  width = '100%',
  height = '100%',
  radius = 8,
  style,
}: {
  width?: number | string;
  height?: number | string;
  radius?: number | string;
  style?: CSSProperties;
}) => (
  <div className={styles.shimmer} style={{ width, height, borderRadius: radius, ...style }} aria-hidden />
);

export const ShimmerCircle = ({ diameter }: { diameter: number | string }) => (
  <ShimmerBox width={diameter} height={diameter} radius="50%" />
);
