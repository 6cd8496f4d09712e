import type { LiveTvStore } from '#features/catalogue';
import { openLiveChannel } from '#features/live';
import type { LiveTuner } from '#features/player';
import { useScreen } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import { canWatchNow, type MatchedEvent, primaryChannel } from '../data/channels/where_to_watch.ts';
import type { EventChannel } from '../data/records.ts';
import { showChannelChooser } from './channel_chooser.tsx';

const usePlaybackServices = servicesHook<{
  readonly liveTv: LiveTvStore;
  readonly liveTuner: LiveTuner;
}>();

export function useEventPlayback() {
  const screen = useScreen();
  const services = usePlaybackServices();
  /** A guessed channel plays in the viewer's preferred quality, a named stream as it is. */
  const playEventChannel = ({ name, streamId, probable }: EventChannel) =>
    void openLiveChannel(screen, services, { name, streamId, chooseVersion: probable });
  const chooseChannel = (event: MatchedEvent) =>
    void showChannelChooser(screen, event.watch.channels, playEventChannel);
  return {
    playEventChannel,
    chooseChannel,
    /** Plays the event's channel, or asks when it is not certain. Returns false when there is none. */
    watchEvent(event: MatchedEvent) {
      if (!canWatchNow(event)) return false;
      const channel = primaryChannel(event);
      if (channel) playEventChannel(channel);
      else chooseChannel(event);
      return true;
    },
  };
}
