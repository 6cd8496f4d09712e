/*
 * Keeps the header in place while the pages below it change. A new `step` gives the page a new
 * key, so the old page slides out while the new one slides in.
 */
import { AnimatePresence, motion, useIsPresent } from 'motion/react';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { PAGE_TURN_MS } from '../../stores/setup_flow.ts';
import styles from './wizard_frame.module.css';

/** A header above pages that slide in as `step` rises. The viewer cannot swipe them. */
export function WizardFrame({
  step,
  header,
  children,
}: {
  step: number;
  header: ReactNode;
  children: ReactNode;
}) {
  // `initial={false}` shows the first page in place. Only later pages slide in.
  return (
    <div className={styles.frame}>
      <div className={styles.header} data-yields-to-keyboard>
        {header}
      </div>
      <div className={styles.pages}>
        <AnimatePresence initial={false}>
          <SlidingPage key={step}>{children}</SlidingPage>
        </AnimatePresence>
      </div>
    </div>
  );
}

/**
 * In a right-to-left language both directions are mirrored: the new page enters from -100% and the
 * old one leaves to 100%. The old page stays mounted until its exit ends, so it is made inert to
 * keep it from taking presses or focus meanwhile. The duration is divided by 1000 because motion
 * counts in seconds.
 */
function SlidingPage({ children }: { children: ReactNode }) {
  const isRtl = useTranslation().i18n.dir() === 'rtl';
  const isPresent = useIsPresent();
  return (
    <motion.div
      inert={!isPresent}
      aria-hidden={!isPresent}
      initial={{ x: isRtl ? '-100%' : '100%' }}
      animate={{ x: 0 }}
      exit={{ x: isRtl ? '100%' : '-100%' }}
      transition={{ duration: PAGE_TURN_MS.mobile / 1000, ease: EASE_OUT_CUBIC }}
    >
      {children}
    </motion.div>
  );
}
