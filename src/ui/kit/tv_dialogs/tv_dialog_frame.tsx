/*
 * Shows a television dialog as a see-through route above the current page and hands its answer
 * back as a promise. The content is wrapped in a section of scaled width and pushed on the
 * screen's navigator. The route's own frame lays the barrier around it and animates the way in and
 * out.
 */
import { motion } from 'motion/react';
import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import type { RouteFrameProps, RouteStyle } from '../navigation/navigator.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import styles from './tv_dialogs.module.css';

const tvDialogRoute: RouteStyle = { isOpaque: false, Frame: DialogOverPage, enterMs: 180, exitMs: 120 };

function DialogOverPage({ style, children }: RouteFrameProps) {
  // The route counts in milliseconds and Motion in seconds, so 180 becomes 0.18 and 120 becomes
  // 0.12.
  const [enter, exit] = [{ duration: style.enterMs / 1000 }, { duration: style.exitMs / 1000 }];
  return (
    <motion.div
      className={styles.barrier}
      role="dialog"
      aria-modal
      initial={{ opacity: 0 }}
      animate={{ opacity: 1, transition: enter }}
      exit={{ opacity: 0, transition: exit }}
    >
      <motion.div initial={{ scale: 0.95 }} animate={{ scale: 1, transition: enter }}>
        {children}
      </motion.div>
    </motion.div>
  );
}

/** Resolves with the value passed to `useRoute().close`, or with undefined after Back. */
export async function presentTvDialog<Result>(
  screen: ScreenContext,
  { width, content }: { width: number; content: ReactNode },
): Promise<Result | undefined> {
  // A screen that is gone gives the same result as a dismissed dialog, so callers need no extra
  // case.
  if (isGone(screen)) return undefined;
  return screen.navigator.push<Result>(<TvDialogFrame width={width}>{content}</TvDialogFrame>, tvDialogRoute);
}

export const TvDialogFrame = ({ width, children }: { width: number; children: ReactNode }) => (
  <section className={styles.frame} style={{ width: tvScaled(width) }}>
    {children}
  </section>
);
