import { easeInOut, type MotionValue, motion, useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { NetworkImage } from '../images/network_image.tsx';
import styles from './drifting_backdrop.module.css';

/** A backdrop that zooms and drifts a little while its slide is shown. */
export function DriftingBackdrop({
  address,
  animation,
  direction,
  fallback,
}: {
  address: string;
  /** The carousel's progress, from 0 to 1. */
  animation: MotionValue<number>;
  /** Alternates per slide, so that neighbours drift in opposite directions. */
  direction: 1 | -1;
  fallback?: ReactNode;
}) {
  const scale = useTransform(animation, (value) => 1 + 0.03 * easeInOut(value));
  const x = useTransform(animation, (value) => (-4 + 8 * easeInOut(value)) * direction);
  return (
    <div className={styles.backdrop}>
      <motion.div className={styles.whole} style={{ scale, x }}>
        <NetworkImage address={address} alignment="50% 40%" fallback={fallback} />
      </motion.div>
    </div>
  );
}
