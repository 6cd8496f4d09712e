import { setTimeout as pause } from 'node:timers/promises';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { replaces } from '#text/provider_answer.ts';
import { HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { reportBug } from '../../report_bug.ts';
import type { Household } from '../household.ts';
import { type Playlist, readingKey } from '../playlists.ts';
import { askWithStatus, Overasked } from '../provider_clients/ask.ts';
import { Refused } from '../refused.ts';
import { GuideFailures } from './guide_failures.ts';
import { HOUR_S } from './guide_hours.ts';
import { guideNoteOf, noteGuide, readingNumber, removeEarlierGuides } from './guide_note.ts';
import { ENDED_MS, GuideRecords, KEPT_MS, type ListProgramme, removeEnded } from './guide_records.ts';
import { type Guide, type GuideSource, listGuides, type PossibleGuide, serverGuide } from './guide_source.ts';
import { type ClosingStore, GuideStore } from './guide_store.ts';
import { type AskedChannel, keysOf } from './listed_channels.ts';
import { readGuide } from './read_guide.ts';

/** A guide that broke off may do so again, and some are as large as 300 MB. */
const PART_KEPT_MS = 2 * HOUR_MS;
const RETRY_MS = 15 * MINUTE_MS;
/** Clients give up after 30 seconds, and ask again later for the channels that an answer lacks. */
const WAIT_MS = 20_000;
const DOWNLOAD_MS = 15 * MINUTE_MS;
const PAST_S = 3 * HOUR_S;
/** The television's guide reaches one day ahead. */
const AHEAD_S = 36 * HOUR_S;
const LONGEST_ID = 200;
/** Where a list names many guides, one of them often repeats all others. */
const MOST_BYTES = 100e6;
const GONE = [404, 410];

/**
 * Programmes from XMLTV guides: those that an M3U playlist names, and that of an Xtream server
 * which tells nothing of single channels.
 */
export class ListGuides {
  readonly #playlists = new Map<string, PlaylistGuides>();
  readonly #end = new AbortController();
  readonly #openFile: (() => Promise<ClosingStore>) | undefined;
  #store: Promise<GuideStore> | undefined;

  /** Without a file, programmes are kept in memory. It is opened when somebody asks for some. */
  constructor(
    openFile?: () => Promise<ClosingStore>,
    private readonly lists = new SharedLists(),
  ) {
    this.#openFile = openFile;
  }

  /** Ends the downloads and the processes that read them. */
  async close() {
    this.#end.abort();
    await (await this.#store)?.close();
  }

  /**
   * Leaves out the streams for which a guide is still to be read. The first call for a playlist begins to read, or finds
   * out that its server tells of single channels: see `isGuideByChannel`.
   */
  async programmesOf(household: Household, playlist: Playlist, channels: readonly AskedChannel[]) {
    return (await this.#guidesOf(household, playlist)).programmesOf(channels);
  }

  /** The channels with such a programme, now or next, as far as guides have been read. Begins to read none. */
  async showing(household: Household, playlist: Playlist, isMeant: (title: string) => boolean) {
    return (await this.#guidesOf(household, playlist)).showing(isMeant);
  }

  async #guidesOf(household: Household, playlist: Playlist) {
    this.#store ??= this.#open();
    const store = await this.#store;
    const key = readingKey(playlist);
    let guides = this.#playlists.get(key);
    if (!guides) {
      guides = new PlaylistGuides(household, playlist, store, this.lists, this.#end.signal);
      this.#playlists.set(key, guides);
      await removeEarlierGuides(household);
    }
    return guides;
  }

  async #open() {
    const store = await GuideStore.open(this.#openFile);
    await removeEnded(store);
    return store;
  }
}

/** Reads one guide after the other, as long as channels that somebody has asked for have no programmes. */
class PlaylistGuides {
  /** The channels that were asked for last. */
  #asked: readonly AskedChannel[] = [];
  #source: { found: GuideSource; at: number } | null = null;
  #sourceFailedAt = 0;
  readonly #failures = new GuideFailures();
  readonly #records: GuideRecords;
  #reading: Promise<void> | null = null;

  constructor(
    private readonly household: Household,
    private readonly playlist: Playlist,
    store: GuideStore,
    private readonly lists: SharedLists,
    private readonly signal: AbortSignal,
  ) {
    this.#records = new GuideRecords(store, readingNumber(playlist));
  }

  async programmesOf(channels: readonly AskedChannel[]) {
    const late = pause(WAIT_MS, 'late' as const, { ref: false });
    let { found, hasAny, isSettled } = this.#answer(channels);
    while (!hasAny && !isSettled) {
      const end = await Promise.race([this.#readFor(channels), late]);
      ({ found, hasAny, isSettled } = this.#answer(channels));
      if (end === 'late' || (!this.#reading && !this.#hasGuideFor(channels))) break;
    }
    if (!isSettled) void this.#readFor(channels);
    return found;
  }

  showing(isMeant: (title: string) => boolean) {
    return this.#records.showing(isMeant);
  }

  #hasGuideFor(channels: readonly AskedChannel[]) {
    return this.#source !== null && this.#chooseGuide(this.#source.found, channels) !== undefined;
  }

  #answer(channels: readonly AskedChannel[]) {
    const found = new Map<number, ListProgramme[]>();
    const { isByChannel = false, at = 0 } = guideNoteOf(this.household, this.playlist) ?? {};
    let isSettled = !isByChannel || isYoungerThan(KEPT_MS, at);
    let hasAny = isByChannel;
    for (const channel of channels) {
      const { id } = channel;
      const held = isByChannel ? undefined : this.#heldOf(channel);
      if (held) found.set(id, held.programmes);
      else if (isByChannel || this.#isWithout(channel)) found.set(id, []);
      hasAny ||= held !== undefined;
      isSettled &&= held?.isCurrent ?? found.has(id);
    }
    return { found, hasAny, isSettled };
  }

  #heldOf(channel: AskedChannel) {
    for (const key of this.#keysOf(channel)) {
      const held = this.#records.programmesOf(key);
      if (held) return held;
    }
    return undefined;
  }

  #isWithout = (channel: AskedChannel) => this.#keysOf(channel).some(this.#records.isWithout);

  #keysOf({ id, key }: AskedChannel) {
    return keysOf({ id, key: key || (this.#source?.found.channels.keyOf(id) ?? '') });
  }

  /** Resolves after the next guide, or when there is none. Then the next ones are read, if there are any. */
  #readFor(channels: readonly AskedChannel[]) {
    this.#asked = channels;
    this.#reading ??= this.#readNext(channels)
      .catch((error) => {
        const isExpected = error instanceof Refused || error instanceof Overasked || this.signal.aborted;
        if (!isExpected) reportBug('guide not read:', error);
        return false;
      })
      .then((hasRead) => {
        this.#reading = null;
        if (hasRead || this.#asked !== channels) void this.#readFor(this.#asked);
      });
    return this.#reading;
  }

  async #readNext(channels: readonly AskedChannel[]) {
    const source = await this.#findSource(channels);
    if (!source) return false;
    const guide = this.#chooseGuide(source, channels);
    if (guide) await this.#read(guide, source, channels);
    this.signal.throwIfAborted();
    await this.#noteWithout(source, channels);
    return guide !== undefined;
  }

  /** The list is read again sooner if somebody asks for a channel that it lacked: the provider may have added it since. */
  async #findSource(channels: readonly AskedChannel[]) {
    const former = this.#source;
    const isLacking = former !== null && channels.some((channel) => !former.found.guidesFor(channel));
    if (former && isYoungerThan(isLacking ? HOUR_MS : KEPT_MS, former.at)) return former.found;
    if (isYoungerThan(RETRY_MS, this.#sourceFailedAt)) return former?.found ?? null;
    this.#sourceFailedAt = Date.now();
    const found = await (this.playlist.type === 'XTREAM' ? serverGuide : listGuides)(
      this.playlist,
      this.signal,
      this.lists,
    );
    this.signal.throwIfAborted();
    if (!found) return former?.found ?? null;
    this.#sourceFailedAt = 0;
    if (found === 'by channel') {
      this.#source = null;
      await noteGuide(this.household, this.playlist, { isByChannel: true });
      return null;
    }
    await this.#records.putList([...found.channels.all]);
    const source = { found, at: Date.now() };
    this.#source = source;
    setTimeout(() => {
      if (this.#source === source) this.#source = null;
    }, KEPT_MS).unref();
    await this.#records.removeEnded();
    return found;
  }

  /** The likeliest guide of the channels asked for, and of equally likely ones that for most of them. */
  #chooseGuide(source: GuideSource, channels: readonly AskedChannel[]) {
    const chosen = new Map<Guide, { rank: number; channels: number }>();
    for (const channel of channels) {
      const held = this.#heldOf(channel);
      if (held?.isCurrent) continue;
      const former = held && source.guide(held.key);
      const next = former ? { guide: former, rank: 0 } : this.#nextGuideOf(channel, source);
      if (!next || this.#failures.isPausing(next.guide)) continue;
      const { rank, channels: others } = chosen.get(next.guide) ?? { rank: next.rank, channels: 0 };
      chosen.set(next.guide, { rank: Math.min(rank, next.rank), channels: others + 1 });
    }
    const failed = (guide: Guide) => Number(this.#failures.hasFailed(guide));
    const [first] = [...chosen].sort(
      ([guide, one], [otherGuide, other]) =>
        failed(guide) - failed(otherGuide) || one.rank - other.rank || other.channels - one.channels,
    );
    return first?.[0];
  }

  #nextGuideOf(channel: AskedChannel, source: GuideSource) {
    const guides = (source.guidesFor(channel) ?? []).filter(
      (one) => !this.#failures.isPausing(one.guide) && !this.#isRead(one, channel),
    );
    return guides.find(({ guide }) => !this.#failures.hasFailed(guide)) ?? guides[0];
  }

  /** Whether it is known if the guide has the channel. One that is not meant for it is seldom read again. */
  #isRead({ guide, isMeant }: PossibleGuide, channel: AskedChannel) {
    const known = this.#records.guides.get(guide.key);
    const keys = this.#keysOf(channel);
    const hasIt = keys.some((key) => known?.channels.has(key));
    if (known && isMeant && keys.some((key) => this.#records.isNewFor(known, key))) return false;
    return isYoungerThan(isMeant || hasIt ? KEPT_MS : ENDED_MS, known?.readAt ?? 0);
  }

  async #read(guide: Guide, source: GuideSource, channels: readonly AskedChannel[]) {
    const download = new AbortController();
    const { status, length, body } = await askWithStatus(guide.address, {
      timeoutMs: DOWNLOAD_MS,
      signal: AbortSignal.any([this.signal, download.signal]),
      guideOf: this.playlist.url,
    });
    if (!body) return this.#failures.note(guide, GONE.includes(status ?? 0));
    if (source.isLong && (length ?? 0) > MOST_BYTES) {
      download.abort();
      await this.#records.putGuide(guide.key, { readAt: Date.now(), channels: new Map(), shifts: new Map() });
      return this.#failures.forget(guide);
    }
    let hasCome = false;
    try {
      hasCome = await this.#take(body, guide, source, channels);
    } finally {
      // The process that reads it may fail as well.
      if (hasCome) this.#failures.forget(guide);
      else this.#failures.note(guide);
    }
  }

  /** False when the answer was no guide, or an empty one in place of another. */
  async #take(
    body: AsyncIterable<Uint8Array>,
    { key, country }: Guide,
    source: GuideSource,
    asked: readonly AskedChannel[],
  ) {
    const records = this.#records;
    const former = records.guides.get(key)?.channels ?? new Map<string, string>();
    const others = [...records.guides].filter(
      ([other, { readAt }]) => other !== key && isYoungerThan(KEPT_MS, readAt),
    );
    const lacking = new Set(
      asked.filter((channel) => !this.#heldOf(channel)?.isCurrent).map((one) => source.channels.find(one)),
    );
    const wanted = [...source.channels.all].filter(
      (channel) => lacking.has(channel) || !others.some(([, { channels }]) => channels.has(channel.key)),
    );
    const shifts = wanted.map(({ shift }) => HOUR_S * shift);
    const now = Date.now() / 1000;
    const question = {
      channels: wanted.map(({ guideIds, names, group }) => ({ guideIds, names, group })),
      country,
      from: now - PAST_S - shifts.reduce((most, shift) => Math.max(most, shift), 0),
      to: now + AHEAD_S - shifts.reduce((least, shift) => Math.min(least, shift), 0),
    };
    const found = await readGuide(body, question, async (name, programmes) => {
      this.signal.throwIfAborted();
      if (name.length <= LONGEST_ID) await records.putProgrammes(key, name, programmes);
    });
    this.signal.throwIfAborted();
    // What did not come this time keeps its former programmes.
    const channels = new Map(found.isWhole ? [] : former);
    for (const [at, name] of found.channels.entries())
      if (name && name.length <= LONGEST_ID) channels.set(wanted[at]!.key, name);
    if (!found.isGuide || !replaces(former.size, channels.size)) return false;
    const moved = [...source.channels.all].filter((one) => one.shift !== 0 && channels.has(one.key));
    await records.putGuide(key, {
      readAt: Date.now() - (found.isWhole ? 0 : KEPT_MS - PART_KEPT_MS),
      channels,
      shifts: new Map(moved.map((one) => [one.key, one.shift])),
    });
    if (channels.size > 0) await noteGuide(this.household, this.playlist, { hasProgrammes: true });
    return true;
  }

  /** Notes of which channels asked for no guide has programmes. */
  async #noteWithout(source: GuideSource, channels: readonly AskedChannel[]) {
    const without = new Map<string, number>();
    for (const channel of channels) {
      const guides = source.guidesFor(channel);
      // The provider may have added the channel since the list was read.
      if (!guides || this.#heldOf(channel) || this.#isWithout(channel)) continue;
      const unread = guides.filter((one) => !this.#isRead(one, channel));
      const isOver = ({ guide }: PossibleGuide) =>
        this.#failures.isPausing(guide) && this.#failures.isGivenUp(guide);
      if (!unread.every(isOver)) continue;
      // A list can have a wrong address, but a server that refuses its own guide has none.
      if (unread.length > 0 && unread.length === guides.length && this.playlist.type !== 'XTREAM') continue;
      const key = source.channels.find(channel)?.key ?? this.#keysOf(channel).at(-1)!;
      without.set(key, Date.now() - (unread.length > 0 ? KEPT_MS - RETRY_MS : 0));
    }
    await this.#records.putWithout(without);
  }
}
