/*
 * Runs the taste steps alone, for a profile that need not be the active one. The profile handle,
 * its picks and the list of offered steps are created once when the wizard opens, so they stay the
 * same while the viewer moves through it. Each page stores its own picks and then calls
 * `nextTasteStep`, which turns the page or finishes; skipping all goes straight to the finish.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { StepDotsIndicator } from '#kit/controls/small_controls.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { ServicesProvider } from '#kit/services_context.ts';
import { useSetUp } from '../../onboarding_services.ts';
import { offeredTasteSteps, STEP_LABELS, WIZARD_STEPS } from '../../services/wizard_steps.ts';
import { PAGE_TURN_MS } from '../../stores/setup_flow.ts';
import { PICKED_KINDS, TastePicks } from '../../stores/taste_picks.ts';
import { FavouritePickerStep } from './favourite_picker_step.tsx';
import { TeamPickerStep } from './team_picker_step.tsx';
import { WizardFrame } from './wizard_frame.tsx';
import styles from './wizard_headers.module.css';

export const openProfileTasteWizard = ({ navigator }: ScreenContext, profileId: string) =>
  navigator.push(<ProfileTasteWizard profileId={profileId} />, fadeInRoute);

/** Gives a new profile its first favourites and follows, while another profile stays the active one. */
function ProfileTasteWizard({ profileId }: { profileId: string }) {
  const { t } = useTranslation();
  const { actAsProfile, offers } = useSetUp();
  const { close } = useRoute();
  const [profile] = useState(() => actAsProfile(profileId));
  const [picks] = useState(() => new TastePicks(profile.taste));
  const [steps] = useState(() => offeredTasteSteps(offers.offered));
  const [step, setStep] = useState(0);
  // Minus infinity lets the first turn through: the time elapsed since then is infinite, never
  // shorter than a page turn.
  const turnedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => picks.prefetchCuratedLists(), [picks]);

  function finishTasteWizard() {
    // The last page calls `save` or `follow` before it leaves, so `saved` is read after that call.
    // The calendar sync waits for it, but closing the wizard does not.
    void picks.saved.then(profile.syncCalendar);
    close();
  }

  function nextTasteStep() {
    // A second press while the page is still sliding is dropped, so a double tap cannot jump over
    // a step.
    if (performance.now() - turnedAt.current < PAGE_TURN_MS.mobile) return;
    turnedAt.current = performance.now();
    lightHaptic();
    // With 4 steps the last index is 3, and leaving that page finishes instead of setting step 4.
    if (step === steps.length - 1) finishTasteWizard();
    else setStep(step + 1);
  }

  // The assertion holds because `step` stops at the last index, provided at least one step is
  // offered.
  const name = steps[step]!;
  // The position is looked up in the full list, as the offered one can be shorter. A name at index
  // 2 of `WIZARD_STEPS` gives the second kind even when it is the first page shown here.
  const kind = PICKED_KINDS[WIZARD_STEPS.indexOf(name) - 1];
  const header = (
    <div className={styles.taste}>
      <StepDotsIndicator current={step} total={steps.length} />
      <ActionButton variant="text" label={t('profiles.skipAll')} onPress={finishTasteWizard} />
      <p>
        {t('postRegistration.stepOf', {
          current: step + 1,
          total: steps.length,
          label: t(STEP_LABELS[name]),
        })}
      </p>
    </div>
  );
  // The team picker gets its follow editor from a hook and not from `picks`, so it is wrapped in
  // the services of the new profile. The favourites pages work through `picks`, which already
  // belong to it.
  return (
    <WizardFrame step={step} header={header}>
      {kind ? (
        <FavouritePickerStep kind={kind} picks={picks} onLeave={nextTasteStep} />
      ) : (
        <ServicesProvider value={profile.services}>
          <TeamPickerStep picks={picks} onLeave={nextTasteStep} />
        </ServicesProvider>
      )}
    </WizardFrame>
  );
}
