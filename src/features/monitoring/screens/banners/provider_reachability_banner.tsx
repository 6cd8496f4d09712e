import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showPlaylistSelector } from '#features/playlists';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import { WarningBanner } from './warning_banner.tsx';

const TV_HIDE_MS = 20_000;

/** A banner that says, once per run, that this device cannot reach the playlist's provider. */
export function ProviderReachabilityDialog() {
  const { t } = useTranslation();
  const { providerHealth, reachability, playlists, playback, device, monitoringLinks } = useMonitoring();
  const screen = useScreen();
  const isUnreachable = useNotifier(providerHealth, (health) => health.providerUnreachable);
  const hasOthers = useNotifier(playlists, (p) => p.playlists.length > 1);
  const isPlaying = useNotifier(playback, (p) => p.isPlaying);
  const [stage, setStage] = useState<'waiting' | 'shown' | 'done'>('waiting');
  const [hasVpn, setHasVpn] = useState(false);
  if (stage === 'waiting' && isUnreachable) setStage('shown');
  if (stage === 'shown' && !isUnreachable) setStage('done');
  useEffect(() => {
    if (stage !== 'shown') return;
    void reachability.detectVpn().then(setHasVpn);
    const timer = device.isTvDevice ? setTimeout(() => setStage('done'), TV_HIDE_MS) : undefined;
    return () => clearTimeout(timer);
  }, [stage, reachability, device]);

  const report = () => {
    setStage('done');
    monitoringLinks.openFeedback?.(screen);
  };
  const chooseOther = () => {
    setStage('done');
    void showPlaylistSelector(screen);
  };
  return (
    <WarningBanner
      isShown={stage === 'shown'}
      glyph="noChannel"
      title={t('providerReachability.title')}
      body={t(hasVpn ? 'providerReachability.bodyVpn' : 'providerReachability.body')}
    >
      {hasOthers && device.isTvDevice && <p>{t('providerReachability.othersTv')}</p>}
      {/* A player would go on with the former playlist. */}
      {hasOthers && !device.isTvDevice && !isPlaying && (
        <ActionButton variant="primary" label={t('iptvSelector.title')} onPress={chooseOther} />
      )}
      {!device.isTvDevice && (
        <footer>
          {monitoringLinks.openFeedback && (
            <ActionButton variant="text" label={t('providerReachability.report')} onPress={report} />
          )}
          <ActionButton label={t('reachability.gotIt')} onPress={() => setStage('done')} />
        </footer>
      )}
    </WarningBanner>
  );
}
