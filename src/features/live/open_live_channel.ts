import type { LiveTvStore } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import { isGone, type ScreenContext } from '#kit/screen_context.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';

interface OpeningServices {
  readonly liveTv: LiveTvStore;
  readonly liveTuner: Pick<LiveTuner, 'tuneAfterLookup'>;
}
interface WantedChannel {
  name: string;
  streamId: number;
  /** Play the viewer's preferred quality of the channel instead of this exact stream. */
  chooseVersion?: boolean;
}

/**
 * Opens a channel from screens that only know its stream id and name: agendas, shelves and search results.
 */
export async function openLiveChannel(
  screen: ScreenContext,
  { liveTv, liveTuner }: OpeningServices,
  { name, streamId, chooseVersion = false }: WantedChannel,
) {
  const standIn = bareChannel(name, streamId);
  // Orientation and system bars only change once the player is open, so a failure has nothing to undo.
  await liveTuner.tuneAfterLookup(standIn, async () => {
    if (liveTv.channels.length === 0) await liveTv.loadChannels();
    if (isGone(screen)) return null;
    const channel = liveTv.channelByStreamId(streamId) ?? standIn;
    const channels = liveTv.channelsInCategories(channel);
    const isOffered = !channel.otherStreamIds.includes(streamId);
    return [channel, chooseVersion || !isOffered ? { channels, mayAsk: false } : { channels, streamId }];
  });
}

/** Null while the channel is not loaded. */
export const liveChannelLogo = (liveTv: LiveTvStore, streamId: number) =>
  liveTv.channelByStreamId(streamId)?.logo || null;

/** A playable stand-in for a channel that is not in the list. */
const bareChannel = (name: string, streamId: number): LiveChannel => ({
  streamId,
  name,
  displayName: null,
  logo: null,
  epgChannelId: null,
  added: null,
  categoryId: null,
  categoryIds: [],
  isAdult: false,
  versions: [],
  otherStreamIds: [],
  formerNames: [],
});
