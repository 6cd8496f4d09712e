/*
 * Shows the backend warning for as long as `reachability` reports the backend as unreachable. The
 * wording and the advice depend on whether there is a playlist, whether a VPN is active and
 * whether the device is a television. The banner holds no visibility of its own: the button and
 * the television timer both call `clearBackendAlert` on the shared notifier.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import { WarningBanner } from './warning_banner.tsx';

const TV_DISMISS_MS = 30_000;

/** A banner that says when the backend cannot be reached from this device. */
export function ServiceHealthScreen() {
  const { t } = useTranslation();
  const { reachability, session, playlists, device } = useMonitoring();
  const isUnreachable = useNotifier(reachability, (r) => r.backendUnreachable);
  const isDegraded = useNotifier(session.outage, (outage) => outage.degraded);
  const hasAnyPlaylist = useNotifier(playlists, (p) => p.playlists.length > 0);
  const hasVpn = useNotifier(reachability, (r) => r.vpnDetected);
  // A remote cannot reach the banner, so it has to leave by itself.
  const dismissesItself = device.isTvDevice && isUnreachable && !isDegraded;
  // The timer follows one boolean, so other renders do not restart it. If the accounts service
  // becomes degraded after 10 s, the timer is cancelled, and a full 30 s begins once that ends.
  useEffect(() => {
    if (!dismissesItself) return;
    const timer = setTimeout(() => reachability.clearBackendAlert(), TV_DISMISS_MS);
    return () => clearTimeout(timer);
  }, [dismissesItself, reachability]);

  // This is a key, not yet text. Without a playlist but with a VPN, it ends up as
  // `reachability.titleAddVpn`, so all four combinations need a translation.
  const title = hasAnyPlaylist ? 'reachability.title' : 'reachability.titleAdd';
  return (
    <WarningBanner
      isShown={isUnreachable}
      glyph={hasAnyPlaylist ? 'cloudOffline' : 'warning'}
      title={t(hasVpn ? `${title}Vpn` : title)}
      body={t(hasAnyPlaylist ? 'reachability.body' : 'reachability.bodyAdd')}
    >
      <Remedies hasAnyPlaylist={hasAnyPlaylist} hasVpn={hasVpn} />
    </WarningBanner>
  );
}

/**
 * Lists the steps to try and, off television, the buttons. It is rendered inside the banner, so
 * its unfolded list and retry result are gone once the banner has left.
 */
function Remedies({ hasAnyPlaylist, hasVpn }: { hasAnyPlaylist: boolean; hasVpn: boolean }) {
  const { t } = useTranslation();
  const { reachability, device } = useMonitoring();
  const { isTvDevice } = device;
  const [isExpanded, setIsExpanded] = useState(false);
  const [retry, setRetry] = useState<'checking' | 'stillBlocked' | null>(null);
  const checkNow = async () => {
    // Ignores further presses while a check is running.
    if (retry === 'checking') return;
    setRetry('checking');
    // A successful check just clears the message here; the banner itself goes when
    // `backendUnreachable` changes.
    setRetry((await reachability.checkBackendNow()) ? null : 'stillBlocked');
  };
  const vpn = t('reachability.stepVpn');
  const network = t(isTvDevice ? 'reachability.stepNetworkTv' : 'reachability.stepNetwork');
  const box = t(isTvDevice ? 'reachability.stepBoxTv' : 'reachability.stepBox');
  // With a playlist the steps stay folded until asked for. A television has no button to unfold
  // them, so there a viewer with playlists sees the title and body alone.
  const showsSteps = !hasAnyPlaylist || isExpanded;
  return (
    <>
      {showsSteps && (
        <ol>
          {(hasVpn ? [vpn, network, box] : [network, vpn, box]).map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
      )}
      {!isTvDevice && (
        <>
          {!showsSteps && (
            <ActionButton
              variant="text"
              label={t('reachability.restoreAll')}
              onPress={() => setIsExpanded(true)}
            />
          )}
          {retry === 'stillBlocked' && <p>{t('reachability.stillBlocked')}</p>}
          <footer>
            <ActionButton
              variant="primary"
              label={t('reachability.retry')}
              busy={retry === 'checking'}
              onPress={() => void checkNow()}
            />
            <ActionButton label={t('reachability.gotIt')} onPress={() => reachability.clearBackendAlert()} />
          </footer>
        </>
      )}
    </>
  );
}
