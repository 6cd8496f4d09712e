import { AskAgain } from '#core/ask_again.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { orNull } from '#core/services/failure.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { LiveTvStore } from '#features/catalogue';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { type ChannelNameIndex, GrowingChannelNameIndex } from '#text/channels/channel_index.ts';
import type { Agenda, EventChannel, SportsEvent } from '../records.ts';
import { type MatchedEntry, type MatchedEvent, withWatch } from './where_to_watch.ts';

export interface ChannelMatcherOptions {
  liveTv: Pick<
    LiveTvStore,
    | 'subscribe'
    | 'visibleChannels'
    | 'isChannelHidden'
    | 'channels'
    | 'hasNone'
    | 'knowledge'
    | 'failure'
    | 'categoryNameOf'
    | 'activePlaylistId'
    | 'selectedCategoryId'
    | 'loadChannels'
  >;
  work: Pick<ProviderWork, 'run'>;
  viewerCountry: () => string;
}

/** Copying this many channels to a worker and back takes the page a few milliseconds. */
const CHANNELS_PER_JOB = 2000;

/** The channel is known, so nobody will announce it. For this viewer it is not there. */
const HIDDEN: MatchedEvent['watch'] = { kind: 'missing', channels: [], name: null, isGuess: false };

/** One channel list and what has been worked out for it. */
interface IndexedList {
  readonly channels: readonly LiveChannel[];
  index: ChannelNameIndex | null;
  matched: WeakMap<SportsEvent, MatchedEvent>;
}

/**
 * Finds the broadcasters of sports events among the playlist's channels. Lookups never wait: until
 * the index of the present channel list is ready they return the event as it is, and
 * `indexRevision` says when to look again.
 */
export class ChannelMatcher extends ChangeNotifier {
  #indexRevision = 0;
  #list: IndexedList | null = null;
  /** The answers that took no index. */
  #settled = new WeakMap<SportsEvent, MatchedEvent>();
  /** For a list of channels that could not be loaded or indexed. */
  readonly #again = new AskAgain({ ask: () => this.#forgetAnswers() });
  #playlistId: string | null = null;
  #stopListening: (() => void) | undefined;

  constructor(private readonly options: ChannelMatcherOptions) {
    super();
  }

  get indexRevision() {
    return this.#indexRevision;
  }

  /** Lets what has failed be repeated until the returned function is called. */
  watch() {
    return this.#again.watch();
  }

  /** Returns the same object for the same event until the index or the visible channels change. */
  withChannelMatches(event: SportsEvent): MatchedEvent {
    this.#followChannels();
    const settled = this.#settled.get(event);
    if (settled) return settled;
    const offered = this.#withoutHidden(event);
    // Events whose channels the backend has found itself never cost an index.
    const { index, matched } = needsIndex(offered)
      ? this.#presentList()
      : { index: null, matched: this.#settled };
    let found = matched.get(event);
    if (!found) {
      found = withWatch(offered, index, this.options.viewerCountry());
      const areAllHidden = offered !== event && found.watch.kind === 'unannounced';
      if (areAllHidden) found = { ...found, watch: HIDDEN };
      matched.set(event, found);
    }
    return found;
  }

  /** A backend may not know what the viewer hides. */
  #withoutHidden(event: SportsEvent): SportsEvent {
    const { broadcast, channels } = event;
    const isHidden = ({ streamId }: EventChannel) => this.options.liveTv.isChannelHidden(streamId);
    if (![...channels, ...(broadcast?.channels ?? [])].some(isHidden)) return event;
    const visibleOf = (list: readonly EventChannel[]) => list.filter((channel) => !isHidden(channel));
    return {
      ...event,
      channels: visibleOf(channels),
      broadcast: broadcast && { ...broadcast, channels: visibleOf(broadcast.channels) },
    };
  }

  matchAgendaChannels(agenda: Agenda | null): readonly MatchedEntry[] {
    return (agenda?.entries ?? []).map((entry) => ({
      ...entry,
      event: this.withChannelMatches(entry.event),
    }));
  }

  override dispose() {
    this.#stopListening?.();
    this.#again.reset();
    this.#list = null;
    super.dispose();
  }

  #followChannels() {
    if (this.#stopListening) return;
    const { liveTv } = this.options;
    let seen = liveTv.visibleChannels();
    // Screens look again after this announcement, which builds the next index.
    // Without screens nothing is built.
    this.#stopListening = liveTv.subscribe(() => {
      const channels = liveTv.visibleChannels();
      if (channels === seen) return;
      seen = channels;
      this.#forgetAnswers();
    });
  }

  #presentList() {
    const channels = this.options.liveTv.visibleChannels();
    if (this.#list?.channels !== channels) {
      const list: IndexedList = { channels, index: null, matched: new WeakMap() };
      this.#list = list;
      // Lookups happen while screens render, when nothing may notify.
      queueMicrotask(() => void this.#prepare(list));
    }
    return this.#list;
  }

  async #prepare(list: IndexedList) {
    if (this.#list !== list) return;
    if (list.channels.length === 0) return this.#loadChannels();
    list.index = await this.#rebuildChannelIndex(list).catch(orNull);
    list.matched = new WeakMap();
    if (this.#list !== list) return;
    if (list.index) {
      this.#again.reset();
      this.#announce();
    } else this.#again.failed();
  }

  async #loadChannels() {
    const { liveTv } = this.options;
    const playlistId = liveTv.activePlaylistId;
    if (playlistId !== this.#playlistId) this.#again.reset();
    this.#playlistId = playlistId;
    if (!playlistId || liveTv.hasNone || liveTv.channels.length > 0 || this.#again.isPausing) return;
    await liveTv.loadChannels({ category: liveTv.selectedCategoryId });
    if (liveTv.knowledge === 'failed' && liveTv.activePlaylistId === playlistId)
      this.#again.failed(liveTv.failure);
  }

  /** Returns null when another list has taken this one's place. */
  async #rebuildChannelIndex(list: IndexedList) {
    const { liveTv, work } = this.options;
    const index = new GrowingChannelNameIndex();
    const slices = new TimeSlices();
    for (let at = 0; at < list.channels.length; at += CHANNELS_PER_JOB) {
      const inputs = list.channels.slice(at, at + CHANNELS_PER_JOB).map((channel) => ({
        streamId: channel.streamId,
        name: channel.name,
        group: liveTv.categoryNameOf(channel),
        epgId: channel.epgChannelId,
        alternativeNames: channel.versions.slice(0, 3).map(({ label }) => label),
      }));
      index.add(await work.run('keyChannelNames', inputs));
      await slices.rest();
      if (this.#list !== list) return null;
    }
    return index;
  }

  #forgetAnswers() {
    this.#list = null;
    this.#settled = new WeakMap();
    this.#announce();
  }

  #announce() {
    this.#indexRevision++;
    this.notifyListeners();
  }
}

/** True when the backend has named broadcasters but no channel. */
const needsIndex = ({ broadcast, channels }: SportsEvent) =>
  broadcast !== null &&
  broadcast.candidates.length > 0 &&
  broadcast.channels.length === 0 &&
  channels.length === 0;
