/*
 * Maps the wizard's current step number to a page. The number comes from the wizard hook and
 * changes through `flow`; the pages only report that they are done or skipped. Step 0 adds a
 * playlist, the following ones pick favourites by kind, then comes the team picker, and the loader
 * ends the flow.
 */
import { useTranslation } from 'react-i18next';
import { StepProgressHeader } from '#kit/controls/small_controls.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { LOADER_STEP } from '../../services/wizard_steps.ts';
import { PICKED_KINDS } from '../../stores/taste_picks.ts';
import { Restoring } from '../restoring.tsx';
import { useWizard } from '../use_wizard.ts';
import { AddPlaylistStep } from './add_playlist_step.tsx';
import { CinematicLoader } from './cinematic_loader.tsx';
import { FavouritePickerStep } from './favourite_picker_step.tsx';
import { TeamPickerStep } from './team_picker_step.tsx';
import { WizardFrame } from './wizard_frame.tsx';
import styles from './wizard_headers.module.css';

/** The set-up of a new account on phones, tablets and desktops. It only moves forward. */
export function PostRegistrationFlow({
  userName,
  onComplete,
}: {
  userName?: string | undefined;
  onComplete: () => void;
}) {
  const { t } = useTranslation();
  const { flow, picks, position, step } = useWizard('mobile', onComplete);
  // Compared with null and not tested for truth, because 0 is a valid step.
  if (step === null) return <Restoring />;
  // Must come before the lookup of the kind: the loader has no frame or header, and without this
  // return its step would go on to the paged layout.
  if (step === LOADER_STEP) return <CinematicLoader picks={picks} onFinish={() => flow.complete()} />;

  const goNext = (action: 'next' | 'skip') => {
    lightHaptic();
    flow.advanceStep(action);
  };
  // Step 1 takes the first kind, at index 0. Step 0 gives index -1 and thus undefined, but it is
  // handled before `kind` is read. A step past the last kind is undefined as well and falls to the
  // team picker.
  const kind = PICKED_KINDS[step - 1];
  const header = (
    <>
      {step === 0 && userName && (
        <p className={styles.welcome}>
          <b>{t('postRegistration.welcomeUser', { name: userName })}</b>
          {t('postRegistration.setupExperience')}
        </p>
      )}
      <StepProgressHeader {...position} />
    </>
  );
  return (
    <WizardFrame step={step} header={header}>
      {step === 0 ? (
        <AddPlaylistStep
          onContinue={(added) => {
            lightHaptic();
            flow.continueWith(added);
          }}
          onSkip={() => goNext('skip')}
        />
      ) : kind ? (
        <FavouritePickerStep kind={kind} picks={picks} onLeave={goNext} />
      ) : (
        <TeamPickerStep picks={picks} onLeave={goNext} />
      )}
    </WizardFrame>
  );
}
