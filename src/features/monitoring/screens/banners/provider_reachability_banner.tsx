/*
 * Walks through three stages: `waiting` turns to `shown` at the first failure, and `shown` to
 * `done` on recovery, on a button press or, on a television, after a delay. Nothing leads out of
 * `done`, so later failures stay silent while the component remains mounted.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import { WarningBanner } from './warning_banner.tsx';

const TV_HIDE_MS = 20_000;

/** A banner that says, once per run, that this device cannot reach the playlist's provider. */
export function ProviderReachabilityDialog() {
  const { t } = useTranslation();
  const { providerHealth, reachability, device, monitoringLinks } = useMonitoring();
  const screen = useScreen();
  const isUnreachable = useNotifier(providerHealth, (health) => health.providerUnreachable);
  const [stage, setStage] = useState<'waiting' | 'shown' | 'done'>('waiting');
  const [hasVpn, setHasVpn] = useState(false);
  // Setting state while rendering makes React render again at once, without first painting the old
  // stage. The check of `stage` keeps this from looping.
  if (stage === 'waiting' && isUnreachable) setStage('shown');
  if (stage === 'shown' && !isUnreachable) setStage('done');
  useEffect(() => {
    if (stage !== 'shown') return;
    // Until the answer arrives, `hasVpn` is false and the plain text is shown.
    void reachability.detectVpn().then(setHasVpn);
    const timer = device.isTvDevice ? setTimeout(() => setStage('done'), TV_HIDE_MS) : undefined;
    // Off television `timer` is undefined, which `clearTimeout` ignores.
    return () => clearTimeout(timer);
  }, [stage, reachability, device]);

  const report = () => {
    setStage('done');
    monitoringLinks.openFeedback?.(screen);
  };
  return (
    <WarningBanner
      isShown={stage === 'shown'}
      glyph="noChannel"
      title={t('providerReachability.title')}
      body={t(hasVpn ? 'providerReachability.bodyVpn' : 'providerReachability.body')}
    >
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
