/*
 * Gives screens one function that starts a scan and announces its outcome. The store resolves with
 * a result only for a scan worth announcing, so a failed, dropped or empty one passes without a
 * toast.
 */
import { useTranslation } from 'react-i18next';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useChannelHealth } from '../channel_health_services.ts';
import type { ScanTarget } from '../stores/channel_health_store.ts';
import { percentOf } from './formats.ts';

export type RunScan = ReturnType<typeof useRunScan>;

/** The toast follows the request and not the state, so each scan is announced exactly once. */
export function useRunScan() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { channelHealth } = useChannelHealth();
  // The haptic comes before the store decides, so it is felt even when a running scan makes the
  // store decline. 150 of 200 channels up are announced as 75 percent.
  return (target: ScanTarget, force = false) => {
    lightHaptic();
    void channelHealth.runScan(target, { force }).then((result) => {
      if (result)
        showSuccessToast(
          screen,
          t('channelHealth.channelsOnline', {
            total: result.total,
            percent: Math.round(percentOf(result.up, result.total) ?? 0),
          }),
        );
    });
  };
}
