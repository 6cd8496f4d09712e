import { useMemo } from 'react';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { useLive } from '../../live_services.ts';
import { showTvChannelOptions } from './channel_options.tsx';
import type { ChannelPositions } from './channel_positions.ts';
import type { ShownTvChannels } from './tv_live_screen.tsx';

/**
 * The OK and long-press handlers of a channel. When the player closes, `positions` moves to the last channel.
 */
export function useTvChannelActions(
  positions?: ChannelPositions,
): Pick<ShownTvChannels, 'onPlay' | 'onOptions'> {
  const screen = useScreen();
  const { liveTv, liveTuner, liveQuality } = useLive();
  return useMemo(() => {
    const onClosed = (last: LiveChannel) => {
      const index = liveTv
        .channelsForSelectedCategory()
        .findIndex(({ streamId }) => streamId === last.streamId);
      if (index >= 0) positions?.moveTo(liveTv.selectedCategoryId, index, last);
    };
    return {
      onPlay(channel, past) {
        const replay = past && liveTv.findReplay(channel.streamId, past);
        void liveTuner.playLiveChannel(channel, { replay, onClosed });
      },
      async onOptions(channel: LiveChannel) {
        mediumHaptic();
        const isAutomatic = liveQuality.loadLiveQualityMode() === 'auto';
        const option = await showTvChannelOptions(screen, {
          channel,
          remembered: isAutomatic ? null : liveQuality.loadLiveVersionChoice(channel),
        });
        if (!option) return;
        if (option.kind === 'replay')
          return void liveTuner.playLiveChannel(channel, { replay: option.replay, onClosed });
        if (option.kind === 'version') liveQuality.rememberLiveVersion(channel, option.version.quality);
        else liveQuality.resetLiveVersion(channel);
        const streamId =
          option.kind === 'version' ? option.version.streamId : await liveQuality.pickLiveVersion(channel);
        if (screen.isMounted()) void liveTuner.playLiveChannel(channel, { streamId, onClosed });
      },
    };
  }, [screen, liveTv, liveTuner, liveQuality, positions]);
}
