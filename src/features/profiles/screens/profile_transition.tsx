/*
 * Takes a profile switch through a small state machine behind a full page. The phase goes from
 * entering to switching to leaving, and one effect, run again at each change of phase, does the
 * waiting or the request that leads to the next. A switch that reports failure leads to the failed
 * phase, where the effect rests until the viewer tries again, which starts over at entering, or
 * goes back, which closes the route without a result.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pause } from '#core/wait_at_most.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useProfiles } from '../profile_services.ts';
import type { Profile } from '../services/profile.ts';
import { ProfileAvatar, profileColour } from './profile_avatar.tsx';
import styles from './profile_transition.module.css';

const ENTRANCE_MS = 300;
/**
 * The request and this pause are awaited together, so this is a lower bound: a switch of 200 ms
 * still shows for 600 ms, and one of 900 ms shows for 900 ms.
 */
const SHORTEST_SWITCH_MS = 600;
const EXIT_MS = 400;

/**
 * Shows the chosen profile while the application switches to it, then closes with
 * true. The switch outlives it.
 */
export function ProfileTransition({ profile }: { profile: Profile }) {
  const { t } = useTranslation();
  const { profiles, profileSwitcher } = useProfiles();
  const isDeleted = useNotifier(profiles, (p) => p.profileList.every(({ id }) => id !== profile.id));
  const { close } = useRoute();
  const scale = useTvScaleFactor();
  const [phase, setPhase] = useState<'entering' | 'switching' | 'leaving' | 'failed'>('entering');
  // An effect event reads the latest `close` without being a dependency. As a dependency, a new
  // `close` would restart the current phase and could send the switch again.
  const finish = useEffectEvent(() => close(true));
  useEffect(() => {
    if (phase === 'failed') return;
    // Belongs to a single run of the effect. The cleanup clears it on unmount or a change of
    // phase, so a wait that ends late cannot move the phase.
    let isShown = true;
    void (async () => {
      if (phase === 'switching') {
        const [isSwitched] = await Promise.all([
          profileSwitcher.switchProfile(profile.id),
          pause(SHORTEST_SWITCH_MS),
        ]);
        if (isShown) setPhase(isSwitched ? 'leaving' : 'failed');
        return;
      }
      await pause(phase === 'entering' ? ENTRANCE_MS : EXIT_MS);
      if (isShown && phase === 'entering') setPhase('switching');
      else if (isShown) finish();
    })();
    return () => {
      isShown = false;
    };
  }, [phase, profileSwitcher, profile.id]);

  return (
    <div className={styles.page} style={{ '--colour': profileColour(profile) }}>
      <div className={styles.content} data-leaving={phase === 'leaving' || undefined}>
        <span className={styles.avatar}>
          <ProfileAvatar profile={profile} radius={70 * scale} />
        </span>
        <h1 dir="auto">{profile.name}</h1>
        {phase === 'failed' ? (
          <div className={styles.error} role="alert">
            <AppIcon glyph="error" size={tvScaled(28)} colour="var(--colour)" />
            <p>{t(isDeleted ? 'profiles.deletedElsewhere' : 'errors.connectionFailed')}</p>
            {!isDeleted && (
              <ActionButton
                variant="primary"
                label={t('common.tryAgain')}
                onPress={() => setPhase('entering')}
                autofocus
              />
            )}
            <ActionButton
              variant="text"
              label={t('common.back')}
              onPress={() => close()}
              autofocus={isDeleted}
            />
          </div>
        ) : (
          <div
            className={styles.bar}
            role="progressbar"
            aria-label={t('common.loading')}
            data-shown={phase !== 'entering' || undefined}
          >
            <i data-moves />
          </div>
        )}
      </div>
    </div>
  );
}
