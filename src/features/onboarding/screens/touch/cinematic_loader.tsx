import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SetupReadyPanel } from '#features/engagement';
import { SetupBadge, SetupStepList } from '#kit/controls/setup_steps.tsx';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { TipsCarousel } from '#kit/tips/tips_carousel.tsx';
import type { TastePicks } from '../../stores/taste_picks.ts';
import { useSetupLoader } from '../use_wizard.ts';
import styles from './cinematic_loader.module.css';

/**
 * The wizard's last page: prepares the account, then offers the way in. Wide windows keep the steps beside it,
 * unless there was nothing to watch yet: they would say that all is well.
 */
export function CinematicLoader({ picks, onFinish }: { picks: TastePicks; onFinish: () => void }) {
  const { t } = useTranslation();
  const { steps, currentStep, shownStep, isDone, ready, openFeature } = useSetupLoader(picks, onFinish);
  const [hasWaited, setHasWaited] = useState(false);
  if (isDone && ready.glyph !== 'check' && !hasWaited) setHasWaited(true);
  useEffect(() => void SetupReadyPanel.preload(), []);
  useEffect(() => {
    if (isDone) mediumHaptic();
    else if (currentStep > 0) selectionHaptic();
  }, [currentStep, isDone]);
  return (
    <div className={styles.page} style={{ '--step': shownStep.colour }} data-done={isDone || undefined}>
      <main>
        {!hasWaited && (
          <section className={styles.progress}>
            <SetupBadge glyph={isDone ? 'check' : shownStep.glyph} colour={shownStep.colour} />
            <header>
              <h1>{t(isDone ? 'postRegistration.setupComplete' : 'postRegistration.preparingExperience')}</h1>
              <p>{t(isDone ? 'postRegistration.welcomeToApp' : 'postRegistration.fewMoments')}</p>
            </header>
            <div className={styles.track} aria-hidden>
              <i style={{ width: `${(100 * currentStep) / steps.length}%` }} />
            </div>
            <SetupStepList steps={steps} currentStep={currentStep} />
            {!isDone && <TipsCarousel variant="line" intervalMs={8000} maxWidth="min(100%, 480px)" />}
          </section>
        )}
        {/* Screen readers announce only what appears in an element that was there before. */}
        <p className={styles.announced} role="status">
          {isDone && ready.title}
        </p>
        {isDone && (
          <section className={styles.ready}>
            <SetupReadyPanel ready={ready} onFeature={openFeature} onEnter={onFinish} />
          </section>
        )}
      </main>
    </div>
  );
}
