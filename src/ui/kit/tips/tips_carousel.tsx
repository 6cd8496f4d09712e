import { AnimatePresence, motion } from 'motion/react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '../kit_services.ts';
import { AppIcon } from '../theme/app_icon.tsx';
import { type LoaderTip, shuffledTips } from './tips.ts';
import styles from './tips_carousel.module.css';

interface TipsCarouselProps {
  look: 'card' | 'line';
  intervalMs: number;
  /** Nothing is seen before; somebody who is through by then needs no tip. */
  delayMs?: number;
  /** In the text size of the surroundings, or any other length. */
  maxWidth: string;
}

const CHANGE_SECONDS = { card: 0.45, line: 0.35 };

/** Short tips, one at a time, for those who wait. */
export function TipsCarousel({ look, intervalMs, delayMs = 0, maxWidth }: TipsCarouselProps) {
  const { device } = useKit();
  const [tips] = useState(() => shuffledTips(device));
  const [index, setIndex] = useState(0);
  const [isVisible, setIsVisible] = useState(delayMs === 0);
  useEffect(() => {
    if (isVisible) return;
    const timer = setTimeout(() => setIsVisible(true), delayMs);
    return () => clearTimeout(timer);
  }, [isVisible, delayMs]);
  useEffect(() => {
    if (!isVisible || tips.length < 2) return;
    const timer = setInterval(() => setIndex((before) => (before + 1) % tips.length), intervalMs);
    return () => clearInterval(timer);
  }, [isVisible, tips, intervalMs]);
  const tip = tips[index];
  return (
    <div className={`${styles.carousel} ${isVisible ? styles.visible : ''}`} style={{ maxWidth }}>
      <AnimatePresence mode="popLayout">
        {tip && isVisible && (
          <motion.div
            key={tip.textKey}
            className={styles[look]}
            initial={{ opacity: 0, y: '12%' }}
            animate={{ opacity: 1, y: 0 }}
            exit={{ opacity: 0 }}
            transition={{ duration: CHANGE_SECONDS[look], ease: [0.645, 0.045, 0.355, 1] }}
          >
            <Tip tip={tip} look={look} />
          </motion.div>
        )}
      </AnimatePresence>
    </div>
  );
}

function Tip({ tip, look }: { tip: LoaderTip; look: TipsCarouselProps['look'] }) {
  const { t } = useTranslation();
  return (
    <>
      <span className={styles.icon}>
        <AppIcon glyph={tip.glyph} size="1em" />
      </span>
      <span className={styles.words}>
        {look === 'card' && <b>{t('tips.didYouKnow')}</b>}
        <span>{t(tip.textKey)}</span>
      </span>
    </>
  );
}
