import { motion, useIsPresent } from 'motion/react';
import { use, useEffect } from 'react';
import { useKit } from '../kit_services.ts';
import { useNotifier } from '../use_notifier.ts';
import type { RouteFrameProps, RouteStyle } from './navigator.ts';
import { RouteContext } from './route_context.ts';
import styles from './routes.module.css';
import { allowAllOrientations, enableEdgeToEdge } from './system_ui.ts';

function FadingPage({ style, onEntered, children }: RouteFrameProps) {
  const { enterMs, exitMs } = style;
  const { id } = use(RouteContext)!;
  const isPresent = useIsPresent();
  // If this page faded at the same time as the next one, the page below both would show through.
  const isFollowed = useNotifier(
    useKit().navigator,
    ({ current }) => !isPresent && current.id > id && current.style?.isOpaque === true,
  );
  return (
    <motion.div
      className={styles.page}
      data-followed={isFollowed || undefined}
      role="region"
      tabIndex={-1}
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
/** For moving between title and person pages on a television. */
export const tvFadeRoute: RouteStyle = { ...fading, enterMs: 120, exitMs: 120 };

/**
 * The player rotates the screen and hides the system bars, and black covers that change. The page fades in
 * from black. When leaving, it is black after 60 % of the time and the bars return unseen.
 */
export const playerRoute: RouteStyle = {
  isOpaque: true,
  Frame: PlayerRouteTransition,
  enterMs: 300,
  exitMs: 300,
};

function PlayerRouteTransition({ style, onEntered, children }: RouteFrameProps) {
  const { device, navigator } = useKit();
  const { isTvDevice } = device;
  const isPresent = useIsPresent();
  const blackAfterMs = style.exitMs * 0.6;
  useEffect(() => {
    if (isPresent) return;
    const restore = () => {
      // The screen belongs to the player that has taken this one's place.
      if (navigator.currentPage.style === playerRoute) return;
      if (!isTvDevice) allowAllOrientations();
      enableEdgeToEdge();
    };
    let timer: ReturnType<typeof setTimeout> | undefined = setTimeout(() => {
      timer = undefined;
      restore();
    }, blackAfterMs);
    return () => {
      if (timer === undefined) return;
      // The exit animation was skipped.
      clearTimeout(timer);
      restore();
    };
  }, [isPresent, isTvDevice, navigator, blackAfterMs]);
  return (
    <motion.div
      className={styles.black}
      role="region"
      tabIndex={-1}
      // Keeps the black layer mounted until the exit has finished.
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
