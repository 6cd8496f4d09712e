import { useLive } from '#features/live';
import type { LiveChannel } from '#provider/catalogue/records.ts';

/** Plays a channel of a rail. Without a list, the player zaps through the selected category. */
export function usePlayChannel() {
  const { liveTv, liveTuner } = useLive();
  return (channel: LiveChannel, channels = liveTv.channelsForSelectedCategory()) =>
    liveTuner.tune(channel, { channels });
}
