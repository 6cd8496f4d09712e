import { AnimatePresence, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { EASE_OUT_CUBIC } from '../motion/curves.ts';
import styles from './toast_host.module.css';

const change = { duration: 0.55, ease: EASE_OUT_CUBIC } as const;

/** An occasional prompt shown above any page. Render it inside `ToastHost`. */
export const EngagementPromptOverlay = ({
  prompt,
}: {
  /** A new id replaces the card. */
  prompt: { id: string; card: ReactNode } | null;
}) => (
  <AnimatePresence>
    {prompt && (
      <motion.div
        key={prompt.id}
        className={styles.prompt}
        initial={{ opacity: 0, x: '40%', scale: 0.85 }}
        animate={{ opacity: 1, x: 0, scale: 1, transition: change }}
        exit={{ opacity: 0, transition: change }}
      >
        {prompt.card}
      </motion.div>
    )}
  </AnimatePresence>
);
