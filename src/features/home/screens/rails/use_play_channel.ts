import { useTranslation } from 'react-i18next';
import { useLive } from '#features/live';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';

/** Plays a channel of a rail. Without a list, the player zaps through the selected category. */
export function usePlayChannel() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { liveTv, liveTuner } = useLive();
  return async (channel: LiveChannel, channels = liveTv.channelsForSelectedCategory()) => {
    const outcome = await liveTuner.tune(channel, { channels });
    if (outcome === 'unavailable') showErrorToast(screen, t('explorer.streamError'));
  };
}
