import { useDrag } from '@use-gesture/react';
import { animate, motion, useMotionValue } from 'motion/react';
import { use, useRef } from 'react';
import { useKit } from '../kit_services.ts';
import { useKeyboardInset } from '../layout/keyboard_inset.ts';
import { isScrolledInside } from '../motion/scrolled_inside.ts';
import type { RouteFrameProps, RouteStyle } from '../navigation/navigator.ts';
import { RouteContext } from '../navigation/route_context.ts';
import { Barrier } from './dialog_frame.tsx';
import styles from './sheet_frame.module.css';

export const sheetRoute: RouteStyle = {
  isOpaque: false,
  Frame: SheetFrame,
  enterMs: 320,
  exitMs: 220,
  barrier: { opacity: 0.7, isDismissible: true },
};

/** Share of the sheet's height, or pixels per millisecond, from which a drag closes it. */
const FAR_ENOUGH = 0.3;
const FAST_ENOUGH = 0.6;
const EASE_OUT = [0.2, 0.9, 0.25, 1] as const;

function SheetFrame({ style, children }: RouteFrameProps) {
  const keyboard = useKeyboardInset();
  const { navigator } = useKit();
  const route = use(RouteContext)!;
  const sheet = useRef<HTMLDivElement>(null);
  const y = useMotionValue(0);
  // Uses touch events, because the browser cancels pointer events once it starts scrolling.
  const bindDrag = useDrag(
    ({ first, last, movement: [, down], velocity: [, speed], direction: [, way], event, cancel }) => {
      const height = sheet.current!.offsetHeight;
      if (first && (down < 0 || isScrolledInside(event.target as Element, sheet.current!))) return cancel();
      if (!last) return y.set(Math.max(0, down));
      const isClosing = down > height * FAR_ENOUGH || (speed > FAST_ENOUGH && way > 0);
      if (isClosing) navigator.back();
      // The content may have intercepted Back and stayed open.
      if (navigator.routes.includes(route)) void animate(y, 0, { duration: 0.2 });
    },
    // `filterTaps` is off because it swallows clicks without a preceding touch, which would break the mouse.
    { axis: 'y', pointer: { touch: true } },
  );
  return (
    <>
      <Barrier style={style} />
      <motion.div
        className={styles.entrance}
        initial={{ y: '100%' }}
        animate={{ y: 0, transition: { duration: style.enterMs / 1000, ease: EASE_OUT } }}
        exit={{ y: '100%', transition: { duration: style.exitMs / 1000, ease: 'easeIn' } }}
      >
        <motion.div
          ref={sheet}
          className={styles.sheet}
          role="dialog"
          aria-modal
          tabIndex={-1}
          style={{ y, paddingBottom: `max(var(--bottom-inset), ${keyboard}px)` }}
          {...(bindDrag() as object)}
        >
          {children}
        </motion.div>
      </motion.div>
    </>
  );
}
