/*
 * Defines an opaque route whose page slides in from the right edge and leaves the same way, a
 * little faster than it came.
 */
import { motion } from 'motion/react';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import type { RouteFrameProps, RouteStyle } from '#kit/navigation/navigator.ts';
import styles from './slide_in_route.module.css';

/** Comes in from the right. */
export const slideInRoute: RouteStyle = { isOpaque: true, Frame: SlidingPage, enterMs: 400, exitMs: 300 };

/**
 * The route style counts in milliseconds and Motion in seconds, hence the divisions: 400 becomes
 * 0.4.
 */
function SlidingPage({ style, onEntered, children }: RouteFrameProps) {
  return (
    <motion.div
      className={styles.page}
      initial={{ x: '100%' }}
      animate={{ x: 0, transition: { duration: style.enterMs / 1000, ease: EASE_OUT_CUBIC } }}
      exit={{ x: '100%', transition: { duration: style.exitMs / 1000, ease: EASE_OUT_CUBIC } }}
      onAnimationComplete={onEntered}
    >
      {children}
    </motion.div>
  );
}
