/*
 * Route styles for content that floats in the middle of a dimmed page. Each style names a frame
 * component and its timings, and the frame receives the style back in its props, so the animation
 * reads the durations from there. Both frames hand over to one shared dialog and differ only in
 * the scale it grows from. The barrier is a sibling under the dialog and fades with the same
 * timings; the bottom sheet uses it too.
 */
import { motion } from 'motion/react';
import { useKit } from '../kit_services.ts';
import { EASE_OUT_CUBIC } from '../motion/curves.ts';
import type { RouteFrameProps, RouteStyle } from '../navigation/navigator.ts';
import styles from './dialog_frame.module.css';

/** Black at 54 % over the page. */
const BARRIER_OPACITY = 138 / 255;

/**
 * The styles below spread this shallowly, so a style that changes one barrier field must spread
 * the barrier as well, or it loses the opacity.
 */
const dialog = { isOpaque: false, exitMs: 150, barrier: { opacity: BARRIER_OPACITY, isDismissible: true } };

/** A panel in the middle of the window. */
export const dialogRoute: RouteStyle = { ...dialog, Frame: PanelFrame, enterMs: 250 };
/** A small card for a question or notice. */
export const cardRoute: RouteStyle = { ...dialog, Frame: CardFrame, enterMs: 200 };
/** Only its owner can close it. The content must also block Back: `useBackInterceptor(() => true)`. */
export const blockingCardRoute: RouteStyle = {
  ...cardRoute,
  barrier: { ...dialog.barrier, isDismissible: false },
};

function PanelFrame(props: RouteFrameProps) {
  return <DialogFrame {...props} startScale={0.92} />;
}

function CardFrame(props: RouteFrameProps) {
  return <DialogFrame {...props} startScale={0.8} />;
}

function DialogFrame({ style, startScale, children }: RouteFrameProps & { startScale: number }) {
  // Styles count in milliseconds but motion in seconds, so 250 becomes 0.25.
  const duration = style.enterMs / 1000;
  return (
    <>
      <Barrier style={style} />
      <motion.div
        className={styles.dialog}
        role="dialog"
        aria-modal
        tabIndex={-1}
        initial={{ opacity: 0, scale: startScale }}
        animate={{
          opacity: 1,
          scale: 1,
          transition: { duration, ease: EASE_OUT_CUBIC, opacity: { duration, ease: 'easeOut' } },
        }}
        exit={{ opacity: 0, scale: 0.96, transition: { duration: style.exitMs / 1000 } }}
      >
        {children}
      </motion.div>
    </>
  );
}

/**
 * A click goes through the navigator's Back, so content that intercepts Back can still stay open.
 */
export function Barrier({ style }: { style: RouteStyle }) {
  const { navigator } = useKit();
  // A style without a barrier must not reach this point, since destructuring undefined throws.
  const { opacity, isDismissible } = style.barrier!;
  return (
    <motion.div
      className={styles.barrier}
      data-testid="barrier"
      initial={{ opacity: 0 }}
      animate={{ opacity, transition: { duration: style.enterMs / 1000 } }}
      exit={{ opacity: 0, transition: { duration: style.exitMs / 1000 } }}
      onClick={() => isDismissible && navigator.back()}
    />
  );
}
