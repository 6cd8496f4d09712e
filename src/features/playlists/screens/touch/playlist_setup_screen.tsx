/*
 * Runs and displays the setup of a new playlist, from the first step to the ready message. The
 * outer screen starts a setup object, owns it and disposes of it; the inner component watches its
 * state and draws the badge, steps, tips and buttons. The buttons only tell the setup to finish.
 * The caller's onComplete is called from an effect once the state says it is finished, so a press
 * and an automatic end take the same path.
 */
import { motion } from 'motion/react';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SetupBadge, SetupStepList } from '#kit/controls/setup_steps.tsx';
import { EASE_OUT_CUBIC } from '#kit/motion/curves.ts';
import { lightHaptic, mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { TipsCarousel } from '#kit/tips/tips_carousel.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { type PlaylistSetup, SETUP_STEPS, SHOWN_READY_MS } from '../../stores/playlist_setup.ts';
import styles from './playlist_setup_screen.module.css';

/**
 * Texts, icon and colour for each setup step. The type check ties the keys to SETUP_STEPS, so a
 * step added there does not compile until it is styled here.
 */
const STEP_STYLES = {
  validation: {
    title: 'playlistSetup.stepValidation',
    subtitle: 'playlistSetup.stepValidationSub',
    glyph: 'facts',
    colour: '#7b73ff',
  },
  monitoring: {
    title: 'playlistSetup.stepMonitoring',
    subtitle: 'playlistSetup.stepMonitoringSub',
    glyph: 'monitoring',
    colour: '#ff6b9d',
  },
  finalize: {
    title: 'playlistSetup.stepFinalize',
    subtitle: 'playlistSetup.stepFinalizeSub',
    glyph: 'sparkle',
    colour: '#4ecdc4',
  },
} as const satisfies Record<
  (typeof SETUP_STEPS)[number],
  { title: string; subtitle: string; glyph: Glyph; colour: string }
>;

/** Shows the progress of a playlist that was just added, and closes when it is done. */
export function PlaylistSetupScreen({
  playlistId,
  onComplete,
}: {
  playlistId: string;
  onComplete: () => void;
}) {
  const { startPlaylistSetup } = usePlaylists();
  const [setup, setSetup] = useState<PlaylistSetup | null>(null);
  // The setup is started in an effect and not while rendering, so that each one started has a
  // matching dispose. Another playlist id disposes of the old setup before starting the next.
  // Until the first one is stored, the page stays empty.
  useEffect(() => {
    const started = startPlaylistSetup(playlistId);
    setSetup(started);
    return () => started.dispose();
  }, [startPlaylistSetup, playlistId]);
  return (
    <div className={styles.page}>{setup && <SetupProgress setup={setup} onComplete={onComplete} />}</div>
  );
}

function SetupProgress({ setup, onComplete }: { setup: PlaylistSetup; onComplete: () => void }) {
  const { t } = useTranslation();
  const { currentStep, isReady, offersSkip, isFinished } = useNotifier(setup, (s) => s.state);
  // Lets the effect below call the latest `onComplete` without depending on it. A parent that
  // passes a new function on each render then cannot make the effect run again and complete twice.
  const complete = useEffectEvent(onComplete);
  useEffect(() => {
    if (isFinished) complete();
  }, [isFinished]);
  // One haptic for each step that begins and a stronger one when the playlist is ready. Ready is
  // tested first, so the last change does not give both, and a negative step stays silent.
  useEffect(() => {
    if (isReady) mediumHaptic();
    else if (currentStep >= 0) selectionHaptic();
  }, [currentStep, isReady]);
  // The cap keeps the last step's style when the step number runs past the end: with three steps,
  // a `currentStep` of 3 uses index 2.
  const style = STEP_STYLES[SETUP_STEPS[Math.min(currentStep, SETUP_STEPS.length - 1)]!];
  // Builds a press handler that gives the chosen haptic and then ends the setup. The ready button
  // and the skip button share it and differ only in the haptic.
  const finish = (knock: () => void) => () => {
    knock();
    setup.finish();
  };
  // Once ready, the step list is given SETUP_STEPS.length, one past the last index, so that no
  // step is the current one. Ready also swaps the tips for the final button and hides skipping,
  // even if `offersSkip` is still set.
  return (
    <motion.main
      className={styles.content}
      initial={{ opacity: 0, y: 30 }}
      animate={{ opacity: 1, y: 0 }}
      transition={{ duration: 0.8, ease: EASE_OUT_CUBIC }}
    >
      <SetupBadge glyph={isReady ? 'check' : style.glyph} colour={style.colour} />
      <Fading key={isReady ? 'done' : 'running'}>
        <h1>{t(isReady ? 'playlistSetup.playlistReady' : 'playlistSetup.preparingPlaylist')}</h1>
        <p className={styles.subtitle}>
          {t(isReady ? 'playlistSetup.welcomeBack' : 'playlistSetup.fewMoments')}
        </p>
      </Fading>
      <SetupStepList
        steps={SETUP_STEPS.map((step) => {
          const { title, subtitle, colour } = STEP_STYLES[step];
          return { title: t(title), subtitle: t(subtitle), colour };
        })}
        currentStep={isReady ? SETUP_STEPS.length : currentStep}
      />
      {!isReady && <TipsCarousel variant="line" intervalMs={10_000} maxWidth="320px" />}
      {isReady && (
        <motion.div
          className={styles.end}
          initial={{ opacity: 0, y: 20 }}
          animate={{ opacity: 1, y: 0 }}
          transition={{ duration: 0.5 }}
        >
          <ActionButton
            variant="primary"
            label={t('playlistSetup.goToMonitoring')}
            onPress={finish(mediumHaptic)}
          />
          <p>{t('playlistSetup.autoRedirect', { seconds: SHOWN_READY_MS / 1000 })}</p>
        </motion.div>
      )}
      {offersSkip && !isReady && (
        <ActionButton variant="text" label={t('playlistSetup.skip')} onPress={finish(lightHaptic)} />
      )}
    </motion.main>
  );
}

/**
 * Fades in only when mounted. The caller changes its key from 'running' to 'done', which makes
 * React mount it anew, so the fade plays again for the new heading.
 */
const Fading = ({ children }: { children: ReactNode }) => (
  <motion.div initial={{ opacity: 0 }} animate={{ opacity: 1 }} transition={{ duration: 0.3 }}>
    {children}
  </motion.div>
);
