import { motion } from 'motion/react';
import { useKit } from '../kit_services.ts';
import type { RouteFrameProps, RouteStyle } from '../navigation/navigator.ts';
import styles from './dialog_frame.module.css';

/** Black at 54 % over the page. */
const BARRIER_OPACITY = 138 / 255;

export const dialogRoute: RouteStyle = {
  isOpaque: false,
  Frame: DialogFrame,
  enterMs: 250,
  exitMs: 150,
  barrier: { opacity: BARRIER_OPACITY, isDismissible: true },
};
/** Closed by its owner alone. Its content also has to refuse Back: `useBackInterceptor(() => true)`. */
export const blockingDialogRoute: RouteStyle = {
  ...dialogRoute,
  barrier: { opacity: BARRIER_OPACITY, isDismissible: false },
};

/** Fades the barrier; what lies on it comes with `DialogEntrance` or moves by itself. */
function DialogFrame({ style, children }: RouteFrameProps) {
  return (
    <>
      <Barrier style={style} />
      <motion.div
        className={styles.dialog}
        role="dialog"
        aria-modal
        initial={{ opacity: 0, scale: 0.92 }}
        animate={{
          opacity: 1,
          scale: 1,
          transition: { duration: style.enterMs / 1000, ease: EASE_OUT_CUBIC },
        }}
        exit={{ opacity: 0, scale: 0.96, transition: { duration: style.exitMs / 1000 } }}
      >
        {children}
      </motion.div>
    </>
  );
}

export const EASE_OUT_CUBIC = [0.215, 0.61, 0.355, 1] as const;

export function Barrier({ style }: { style: RouteStyle }) {
  const { navigator } = useKit();
  const { opacity, isDismissible } = style.barrier!;
  return (
    <motion.div
      className={styles.barrier}
      data-testid="barrier"
      initial={{ opacity: 0 }}
      animate={{ opacity, transition: { duration: style.enterMs / 1000 } }}
      exit={{ opacity: 0, transition: { duration: style.exitMs / 1000 } }}
      onClick={isDismissible ? () => navigator.back() : undefined}
    />
  );
}
