import { useDrag } from '@use-gesture/react';
import { animate, motion, useMotionValue, useTransform } from 'motion/react';
import { type ReactNode, useRef, useState } from 'react';
import { lightHaptic } from '../motion/haptics.ts';
import { isScrolledInside } from '../motion/scrolled_inside.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon } from '../theme/app_icon.tsx';
import styles from './pull_to_refresh.module.css';

/** Releasing beyond this distance refreshes. The spinner also rests there. */
const FAR_ENOUGH = 64;
const FARTHEST = 96;
/** The spinner moves more slowly than the finger. */
const RESISTANCE = 0.5;

/** Pulling down at the top of the list refreshes it, with a spinner until that finishes. */
export function PullToRefresh({
  onRefresh,
  children,
}: {
  onRefresh: () => Promise<unknown>;
  children: ReactNode;
}) {
  const root = useRef<HTMLDivElement>(null);
  const pulled = useMotionValue(0);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    lightHaptic();
    setIsRefreshing(true);
    void animate(pulled, FAR_ENOUGH, { duration: 0.15 });
    try {
      await onRefresh();
    } finally {
      setIsRefreshing(false);
      void animate(pulled, 0, { duration: 0.2 });
    }
  };
  // Uses touch events, because the browser cancels pointer events once it starts scrolling.
  const bindDrag = useDrag(
    ({ first, last, canceled, movement: [, down], event, cancel }) => {
      if (first && (isRefreshing || down < 0 || isScrolledInside(event.target as Element, root.current!)))
        return cancel();
      const way = Math.min(FARTHEST, Math.max(0, down * RESISTANCE));
      if (!last) pulled.set(way);
      else if (way >= FAR_ENOUGH && !canceled) void refresh();
      else void animate(pulled, 0, { duration: 0.2 });
    },
    { axis: 'y', pointer: { touch: true } },
  );
  const opacity = useTransform(pulled, [0, FAR_ENOUGH], [0, 1]);
  const rotate = useTransform(pulled, [0, FAR_ENOUGH], [-180, 0]);
  return (
    <div ref={root} className={styles.root} aria-busy={isRefreshing || undefined} {...(bindDrag() as object)}>
      {children}
      <motion.div className={styles.ring} style={{ y: pulled, opacity }} aria-hidden>
        {isRefreshing ? (
          <Spinner size={22} stroke={2.5} />
        ) : (
          <motion.span style={{ rotate }}>
            <AppIcon glyph="retry" size={22} />
          </motion.span>
        )}
      </motion.div>
    </div>
  );
}
