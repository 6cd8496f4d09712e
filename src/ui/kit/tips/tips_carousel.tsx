/*
 * Cycles through the shuffled tips during a wait. The list is rebuilt when the services or the
 * offers change, a turn counter picks the current entry, and a visibility flag holds everything
 * back until the delay is over. Each tip is keyed by its text, so a change of tip mounts a new
 * element while the old one fades out.
 */
import { AnimatePresence, motion } from 'motion/react';
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '../kit_services.ts';
import { AppIcon } from '../theme/app_icon.tsx';
import { useNotifier } from '../use_notifier.ts';
import { useTurns } from '../use_now.ts';
import { type LoaderTip, shuffledTips } from './tips.ts';
import styles from './tips_carousel.module.css';

interface TipsCarouselProps {
  variant: 'card' | 'line';
  intervalMs: number;
  /** Nothing is shown before this delay, so short waits get no tip. */
  delayMs?: number;
  /** A CSS length. */
  maxWidth: string;
}

const CHANGE_SECONDS = { card: 0.45, line: 0.35 };

/** Shows short tips, one at a time, during a wait. */
export function TipsCarousel({ variant, intervalMs, delayMs = 0, maxWidth }: TipsCarouselProps) {
  const kit = useKit();
  // Serves only as a dependency of the memo below; the filter itself asks `kit.offers`.
  const offered = useNotifier(kit.offers, (offers) => offers.offered);
  // A playlist that becomes active during the wait may allow other things.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `shuffledTips` reads what is offered
  const tips = useMemo(() => shuffledTips(kit), [kit, offered]);
  // The remainder starts the list over: with 15 tips, turn 17 shows index 2. Without tips the
  // index is `NaN`, so `tip` is undefined and nothing is drawn.
  const tip = tips[useTurns(intervalMs) % tips.length];
  const [isVisible, setIsVisible] = useState(delayMs === 0);
  // The flag is never set back, so a later change of `delayMs` cannot hide a tip that already
  // shows. A change during the wait clears the timer and starts the wait again.
  useEffect(() => {
    if (isVisible) return;
    const timer = setTimeout(() => setIsVisible(true), delayMs);
    return () => clearTimeout(timer);
  }, [isVisible, delayMs]);
  return (
    <div className={`${styles.carousel} ${isVisible ? styles.visible : ''}`} style={{ maxWidth }}>
      <AnimatePresence mode="popLayout">
        {tip && isVisible && (
          <motion.div
            key={tip.textKey}
            className={styles[variant]}
            initial={{ opacity: 0, y: '12%' }}
            animate={{ opacity: 1, y: 0 }}
            exit={{ opacity: 0 }}
            transition={{ duration: CHANGE_SECONDS[variant], ease: [0.645, 0.045, 0.355, 1] }}
          >
            <Tip tip={tip} variant={variant} />
          </motion.div>
        )}
      </AnimatePresence>
    </div>
  );
}

function Tip({ tip, variant }: { tip: LoaderTip; variant: TipsCarouselProps['variant'] }) {
  const { t } = useTranslation();
  return (
    <>
      <span className={styles.icon}>
        <AppIcon glyph={tip.glyph} size="1em" />
      </span>
      <span className={styles.copy}>
        {variant === 'card' && <b>{t('tips.didYouKnow')}</b>}
        <span>{t(tip.textKey)}</span>
      </span>
    </>
  );
}
