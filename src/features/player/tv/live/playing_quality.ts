import { useNotifier } from '#kit/use_notifier.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import { offeredQualities } from '../../live/offered_qualities.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';

/** The label for automatic quality. */
export const AUTO = 'AUTO';

/** "AUTO", or the quality that the viewer chose for this channel. */
export const usePlayingQuality = (page: PlayerScreenState) => useNotifier(page, playingQuality);

function playingQuality({ view, parts, services }: PlayerScreenState) {
  const { channel, liveStreamId } = view;
  if (!channel || parts.channels.isQualityAutomatic) return AUTO;
  const playing = channel.versions.find(({ streamId }) => streamId === liveStreamId);
  // No stream is known yet while the channel opens.
  const chosen = playing?.quality ?? services.liveQuality.loadLiveVersionChoice(channel);
  const isChoice = offeredQualities(channel).length > 1;
  return (isChoice && chosen) || channelQualityLabel(channel) || AUTO;
}
