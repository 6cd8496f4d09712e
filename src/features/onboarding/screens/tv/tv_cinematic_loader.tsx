/*
 * Shows the progress of the preparation on a TV and then swaps the slides for the ready panel. All
 * state comes from `useSetupLoader`; this component only chooses between the texts of the current
 * slide and those of `ready` by `isDone`.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { SetupReadyPanel } from '#features/engagement';
import { SetupBadge } from '#kit/controls/setup_steps.tsx';
import { StepDotsIndicator } from '#kit/controls/small_controls.tsx';
import { TvPrimaryButton } from '#kit/input/tv_form_buttons.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { TipsCarousel } from '#kit/tips/tips_carousel.tsx';
import type { TastePicks } from '../../stores/taste_picks.ts';
import { useSetupLoader } from '../use_wizard.ts';
import styles from './tv_wizard.module.css';

/** The wizard's last page: one slide for each step of the preparation, then the ready panel. */
export function TvCinematicLoader({ picks, onFinished }: { picks: TastePicks; onFinished: () => void }) {
  const { t } = useTranslation();
  // `onFinished` is given to the loader as well as to the ready panel, which calls it when the
  // viewer enters.
  const loader = useSetupLoader(picks, onFinished);
  const { steps, currentStep, shownStep, isDone, ready } = loader;
  // Fetches the panel during the slides, so it need not start loading when they end. `void` keeps
  // the result from being taken for the effect's cleanup.
  useEffect(() => void SetupReadyPanel.preload(), []);
  // When done, the badge takes the glyph of `ready` unless that is "check"; then the glyph of the
  // last slide stays. The colour is that of the slide in both cases. The start button is busy and
  // inert until then, so it cannot take the focus.
  return (
    <main className={styles.card} data-done={isDone || undefined}>
      <SetupBadge
        glyph={isDone && ready.glyph !== 'check' ? ready.glyph : shownStep.glyph}
        colour={shownStep.colour}
        size={isDone ? 64 : 120}
      />
      <header aria-live="polite">
        <h1>{isDone ? ready.title : shownStep.title}</h1>
        <p>{isDone ? ready.text : shownStep.subtitle}</p>
      </header>
      {isDone ? (
        <div className={styles.ready}>
          <SetupReadyPanel ready={ready} onFeature={loader.openFeature} onEnter={onFinished} />
        </div>
      ) : (
        <>
          <StepDotsIndicator current={currentStep} total={steps.length} activeColour={shownStep.colour} />
          <TipsCarousel variant="line" intervalMs={8000} maxWidth={tvScaled(560)} />
          <div className={styles.start} inert>
            <TvPrimaryButton label={t('postRegistration.startAdventure')} busy />
          </div>
        </>
      )}
    </main>
  );
}
