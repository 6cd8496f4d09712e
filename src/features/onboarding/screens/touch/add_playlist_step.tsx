import { useTranslation } from 'react-i18next';
import { AddPlaylistScreen, type Playlist } from '#features/playlists';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { IptvGuideScreen } from '#kit/pages/iptv_guide_screen.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useSetUp } from '../../onboarding_services.ts';
import styles from './add_playlist_step.module.css';

const BENEFITS = [
  { name: 'LiveTv', glyph: 'liveTv', colour: '#7b73ff' },
  { name: 'Monitoring', glyph: 'monitoring', colour: '#06d6a0' },
  { name: 'Reco', glyph: 'sparkle', colour: '#ff6b9d' },
  { name: 'Sports', glyph: 'football', colour: '#f59e0b', needs: 'matches' },
] as const;

/** The wizard's first step: the form that adds a playlist, with ways out for a viewer who has no provider. */
export function AddPlaylistStep({
  onContinue,
  onSkip,
}: {
  onContinue: (added?: Playlist) => void;
  onSkip: () => void;
}) {
  const { t } = useTranslation();
  const { onboardingTracker } = useSetUp();
  const { navigator } = useScreen();
  const hasMatches = useOffer('matches');
  const benefits = BENEFITS.filter((benefit) => hasMatches || !('needs' in benefit));

  function openGuide() {
    onboardingTracker.recordOnboardingAction('guide');
    void navigator.push(<IptvGuideScreen />, fadeInRoute);
  }

  const heading = (
    <div className={styles.heading}>
      <span>
        <AppIcon glyph="liveTv" size={26} />
      </span>
      <h1>{t('addPlaylist.firstTitle')}</h1>
      <p>{t('postRegistration.addPlaylistDesc')}</p>
    </div>
  );
  return (
    <div className={styles.step}>
      <aside>
        {heading}
        <ul>
          {benefits.map(({ name, glyph, colour }) => (
            <li key={name} style={{ '--tint': colour }}>
              <span>
                <AppIcon glyph={glyph} size={22} />
              </span>
              <b>{t(`addPlaylistStep.bullet${name}`)}</b>
              <p>{t(`addPlaylistStep.bullet${name}Sub`)}</p>
            </li>
          ))}
        </ul>
      </aside>
      <AddPlaylistScreen
        onClose={onContinue}
        setUp={{
          heading: <div className={styles.narrowOnly}>{heading}</div>,
          report: (action, detail) => onboardingTracker.recordOnboardingAction(action, detail),
          links: (isBusy) => (
            <div className={styles.links}>
              <ActionButton
                variant="text"
                label={t('iptvGuide.entryLink')}
                onPress={isBusy ? undefined : openGuide}
              />
              <ActionButton
                variant="text"
                label={t('postRegistration.skipNoSubscription')}
                onPress={isBusy ? undefined : onSkip}
              />
            </div>
          ),
        }}
      />
    </div>
  );
}
