/*
 * Renders one set-up step at a time from the step number that useWizard reads off the flow. Each
 * step component reports back through a callback, the flow moves on, and the changed number
 * renders the next one. Until a step is known only the restoring screen shows, and the loader step
 * takes the place of both header and body.
 */
import { useTranslation } from 'react-i18next';
import { TvAddPlaylistStep } from '#features/playlists';
import { StepDotsIndicator } from '#kit/controls/small_controls.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { DecorativeBackdrop } from '#kit/painters/painters.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useSetUp } from '../../onboarding_services.ts';
import { LOADER_STEP } from '../../services/wizard_steps.ts';
import { PICKED_KINDS } from '../../stores/taste_picks.ts';
import { Restoring } from '../restoring.tsx';
import { useWizard } from '../use_wizard.ts';
import { TvCinematicLoader } from './tv_cinematic_loader.tsx';
import { TvFavouritesGridStep } from './tv_favourites_grid_step.tsx';
import { TvFollowStep } from './tv_follow_step.tsx';
import { TvInputScreen } from './tv_input_screen.tsx';
import styles from './tv_wizard.module.css';

/**
 * The set-up of a new account on a television. Back returns to the previous step and never leaves the wizard.
 */
export function TvPostRegFlow({ onComplete }: { onComplete: () => void }) {
  const { t } = useTranslation();
  const { onboardingTracker } = useSetUp();
  const hasPairing = useOffer('pairing');
  const { flow, picks, position, step } = useWizard('tv', onComplete);
  // Registered above the early return because hooks must run in every render. Back is therefore
  // intercepted while the step is still null, too.
  useBackInterceptor(() => {
    flow.stepBack();
    return true;
  });
  if (step === null) return <Restoring />;

  const skip = () => flow.advanceStep('skip');
  // Step 0 is the playlist, so step 1 reads PICKED_KINDS[0]. A step past the last kind reads
  // undefined, and that is what selects the follow step below.
  const kind = PICKED_KINDS[step - 1];
  // The index is a place among the counted steps, so it need not equal step. It starts at 0: index
  // 2 of 5 labels is shown as 3 of 5.
  const { index, labels } = position;
  return (
    <div className={styles.frame}>
      <DecorativeBackdrop />
      {step === LOADER_STEP ? (
        <TvCinematicLoader picks={picks} onFinished={() => flow.complete()} />
      ) : (
        <>
          <header className={styles.position}>
            <b>
              {t('postRegistration.stepOf', {
                current: index + 1,
                total: labels.length,
                label: labels[index]!,
              })}
            </b>
            <StepDotsIndicator current={index} total={labels.length} />
            <small>{hasPairing && t('postRegistration.continueOnPhoneHint')}</small>
          </header>
          <div key={step} className={styles.body}>
            {step === 0 ? (
              <TvAddPlaylistStep
                onDone={(added) => flow.continueWith(added)}
                setUp={{
                  onSkip: skip,
                  report: (action, detail) => onboardingTracker.recordOnboardingAction(action, detail),
                  phoneInput: (onReceived) => <TvInputScreen onReceived={onReceived} />,
                }}
              />
            ) : kind ? (
              <TvFavouritesGridStep
                kind={kind}
                picks={picks}
                onLeave={(action) => flow.advanceStep(action)}
              />
            ) : (
              <TvFollowStep picks={picks} onLeave={(action) => flow.advanceStep(action)} />
            )}
          </div>
        </>
      )}
    </div>
  );
}
