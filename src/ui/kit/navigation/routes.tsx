import { motion } from 'motion/react';
import type { RouteFrameProps, RouteStyle } from './navigator.ts';
import styles from './routes.module.css';

function FadingPage({ style, onEntered, children }: RouteFrameProps) {
  const { enterMs, exitMs } = style;
  return (
    <motion.div
      className={styles.page}
      initial={{ opacity: 0 }}
      animate={{ opacity: 1, transition: { duration: enterMs / 1000, ease: 'linear' } }}
      exit={{ opacity: 0, transition: { duration: exitMs / 1000, ease: 'linear' } }}
      onAnimationComplete={onEntered}
    >
      {children}
    </motion.div>
  );
}
const fading = { isOpaque: true, Frame: FadingPage };

/** Most pages: `navigator.push(<FilmScreen film={film} />, fadeInRoute)`. */
export const fadeInRoute: RouteStyle = { ...fading, enterMs: 250, exitMs: 200 };
export const fadeRoute: RouteStyle = { ...fading, enterMs: 150, exitMs: 150 };
/** From one title or person of the television to the next. */
export const tvFadeRoute: RouteStyle = { ...fading, enterMs: 120, exitMs: 120 };
