import { motion, useIsPresent } from 'motion/react';
import { useEffect } from 'react';
import { useKit } from '../kit_services.ts';
import type { RouteFrameProps, RouteStyle } from './navigator.ts';
import styles from './routes.module.css';
import { allowAllOrientations, enableEdgeToEdge } from './system_ui.ts';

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

/**
 * The player turns the screen and hides the system bars. Black lies over the change: the page fades in from it, on
 * the way out it is black after 60 % and the bars come back under it.
 */
export const playerRoute: RouteStyle = {
  isOpaque: true,
  Frame: PlayerRouteTransition,
  enterMs: 300,
  exitMs: 300,
};

function PlayerRouteTransition({ style, onEntered, children }: RouteFrameProps) {
  const { isTvDevice } = useKit().device;
  const isPresent = useIsPresent();
  const blackAfterMs = style.exitMs * 0.6;
  useEffect(() => {
    if (isPresent) return;
    const restore = () => {
      if (!isTvDevice) allowAllOrientations();
      enableEdgeToEdge();
    };
    let timer: ReturnType<typeof setTimeout> | undefined = setTimeout(() => {
      timer = undefined;
      restore();
    }, blackAfterMs);
    return () => {
      if (timer === undefined) return;
      // The way out was skipped.
      clearTimeout(timer);
      restore();
    };
  }, [isPresent, isTvDevice, blackAfterMs]);
  return (
    <motion.div
      className={styles.black}
      // Stays, black, until the whole way out is over.
      exit={{ '--left': 0, transition: { duration: style.exitMs / 1000 } }}
    >
      <motion.div
        className={styles.playerPage}
        initial={{ opacity: 0 }}
        animate={{ opacity: 1, transition: { duration: style.enterMs / 1000, ease: 'linear' } }}
        exit={{ opacity: 0, transition: { duration: blackAfterMs / 1000, ease: 'linear' } }}
        onAnimationComplete={onEntered}
      >
        {children}
      </motion.div>
    </motion.div>
  );
}
