import { AnimatePresence, motion } from 'motion/react';
import { useTranslation } from 'react-i18next';
import logo from '#kit/theme/logo.svg';
import { TipsCarousel } from '#kit/tips/tips_carousel.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ColdStartProgress } from './cold_start_progress.ts';
import styles from './splash.module.css';

/**
 * Shown until the first screen is ready. The logo stays where `index.html` has already drawn it, and the rest
 * appears around it. With `progress` it also shows what is loading.
 */
export function Splash({
  isBare = false,
  progress,
}: {
  isBare?: boolean;
  progress?: ColdStartProgress | undefined;
}) {
  return (
    <main className={styles.splash}>
      <div className={styles.mark}>
        <span className={styles.glow} />
        <img src={logo} alt="" />
      </div>
      {!isBare && (
        <>
          <div className={styles.below}>
            <h1>Korvello</h1>
            {progress && <ColdStartProgressBar progress={progress} />}
          </div>
          <div className={styles.tips}>
            <TipsCarousel variant="card" intervalMs={6000} delayMs={2500} maxWidth="34em" />
          </div>
        </>
      )}
    </main>
  );
}

function ColdStartProgressBar({ progress }: { progress: ColdStartProgress }) {
  const { t } = useTranslation();
  const step = useNotifier(progress, (p) => p.step);
  const reached = useNotifier(progress, (p) => p.reached);
  const isDone = useNotifier(progress, (p) => p.isDone);
  return (
    <div className={styles.progress} role="status">
      <div className={styles.track}>
        <span className={styles.fill} style={{ transform: `scaleX(${reached})` }} />
        {!isDone && <span className={styles.shimmer} />}
      </div>
      <AnimatePresence mode="popLayout" initial={false}>
        <motion.span
          key={step ?? '-'}
          // The texts do not cross-fade, because two overlapping texts are unreadable.
          initial={{ opacity: 0 }}
          animate={{ opacity: 1, transition: { duration: 0.2, delay: 0.1 } }}
          exit={{ opacity: 0, transition: { duration: 0.1 } }}
        >
          {step && t(`coldStart.${step}`)}
        </motion.span>
      </AnimatePresence>
    </div>
  );
}
