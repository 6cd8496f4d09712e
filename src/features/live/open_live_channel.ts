import { waitAtMost } from '#core/wait_at_most.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { LiveTuner } from '#features/player';
import { isGone, type ScreenContext } from '#kit/screen_context.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { listedChannel } from './listed_channel.ts';

const LIST_MS = 2000;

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
    // Enough for a stored list. That of a slow provider can take a minute, and the match would begin without the viewer.
    if (liveTv.channels.length === 0) await waitAtMost(LIST_MS, liveTv.loadChannels(), undefined);
    if (isGone(screen)) return null;
    const listed = await listedChannel(liveTv, streamId, name);
    const channel = listed ?? standIn;
    const hasStream = !listed || liveTv.channelByStreamId(streamId) === listed;
    const isOffered = hasStream && !channel.otherStreamIds.includes(streamId);
    const choice = chooseVersion || !isOffered ? { mayAsk: false } : { streamId };
    return [channel, { ...choice, channels: liveTv.channelsInCategories(channel), isStandIn: !listed }];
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
