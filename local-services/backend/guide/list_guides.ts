import { setTimeout as pause } from 'node:timers/promises';
import { isPassingStatus } from '#text/passing_statuses.ts';
import { replaces } from '#text/provider_answer.ts';
import { DAY_MS, growingPause, HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { reportBug } from '../../report_bug.ts';
import type { Household } from '../household.ts';
import { findPlaylist, type Playlist, readingKey } from '../playlists.ts';
import { askWithStatus, Overasked } from '../provider_clients/ask.ts';
import { providerKey } from '../provider_clients/provider_client.ts';
import { Refused } from '../refused.ts';
import { GuideRecords, KEPT_MS, type ListProgramme } from './guide_records.ts';
import { type Guide, type GuideSource, listGuides, type PossibleGuide, serverGuide } from './guide_source.ts';
import { readGuide } from './read_guide.ts';

/** A guide that broke off may do so again, and some are as large as 300 MB. */
const PART_KEPT_MS = 2 * HOUR_MS;
const RETRY_MS = 15 * MINUTE_MS;
/** After an answer that says nothing of the guide. The pause doubles up to the one above. */
const BUSY_RETRY_MS = MINUTE_MS;
/** Until a guide is read again for a channel that it lacked, and for which it is not meant. */
const LACKING_MS = 7 * DAY_MS;
/** By then all programmes have ended. */
const ENDED_MS = 3 * DAY_MS;
/** After so many failures in a row, nobody waits for a server. */
const MOST_FAILURES = 3;
/** Clients give up after 30 seconds, and ask again later for the channels that an answer lacks. */
const WAIT_MS = 20_000;
const DOWNLOAD_MS = 15 * MINUTE_MS;
const HOUR_S = 3600;
const PAST_S = 3 * HOUR_S;
/** The television's guide reaches one day ahead. */
const AHEAD_S = 36 * HOUR_S;
const LONGEST_ID = 200;
/** Where a list names many guides, one of them often repeats all others. */
const MOST_BYTES = 100e6;

/**
 * Programmes from XMLTV guides: those that an M3U playlist names, and that of an Xtream server
 * which tells nothing of single channels.
 */
export class ListGuides {
  readonly #playlists = new Map<string, PlaylistGuides>();
  readonly #end = new AbortController();

  /** Ends the downloads and the processes that read them. */
  close() {
    this.#end.abort();
  }

  /**
   * Leaves out the streams for which a guide is still to be read. The first call for a playlist begins to read, or finds
   * out that its server tells of single channels: see `isGuideByChannel`.
   */
  programmesOf(household: Household, playlist: Playlist, streamIds: readonly number[]) {
    const key = readingKey(playlist);
    const guides = this.#playlists.get(key) ?? new PlaylistGuides(household, playlist, this.#end.signal);
    this.#playlists.set(key, guides);
    return guides.programmesOf(streamIds);
  }
}

interface Failures {
  at: number;
  times: number;
}

/** Reads one guide after the other, as long as streams that somebody has asked for have no programmes. */
class PlaylistGuides {
  /** The streams that were asked for last. */
  #asked: readonly number[] = [];
  #source: { found: GuideSource; at: number } | null = null;
  #sourceFailedAt = 0;
  /** By host. */
  readonly #busy = new Map<string, Failures>();
  /** By the key of the guide, which its server refuses or lacks. */
  readonly #missing = new Map<string, Failures>();
  #reading: Promise<void> | null = null;

  constructor(
    private readonly household: Household,
    private readonly playlist: Playlist,
    private readonly signal: AbortSignal,
  ) {}

  async programmesOf(streamIds: readonly number[]) {
    const late = pause(WAIT_MS, 'late' as const, { ref: false });
    let { found, hasAny, isSettled } = this.#answer(streamIds);
    while (!hasAny && !isSettled) {
      const end = await Promise.race([this.#readFor(streamIds), late]);
      ({ found, hasAny, isSettled } = this.#answer(streamIds));
      if (end === 'late' || (!this.#reading && !this.#hasGuideFor(streamIds))) break;
    }
    if (!isSettled) void this.#readFor(streamIds);
    return found;
  }

  #hasGuideFor(streamIds: readonly number[]) {
    return this.#source !== null && this.#chooseGuide(this.#source.found, streamIds) !== undefined;
  }

  #answer(streamIds: readonly number[]) {
    const records = this.#records();
    const found = new Map<number, ListProgramme[]>();
    const { isByChannel = false, readAt } = records.overview;
    let isSettled = !isByChannel || isYoungerThan(KEPT_MS, readAt);
    let hasAny = isByChannel;
    for (const id of streamIds) {
      const held = isByChannel ? undefined : records.programmesOf(id);
      if (held) found.set(id, held.programmes);
      else if (isByChannel || records.isWithout(id)) found.set(id, []);
      hasAny ||= held !== undefined;
      isSettled &&= held?.isCurrent ?? found.has(id);
    }
    return { found, hasAny, isSettled };
  }

  #records() {
    return new GuideRecords(this.household, this.playlist.id);
  }

  /** Resolves after the next guide, or when there is none. Then the next ones are read, if there are any. */
  #readFor(streamIds: readonly number[]) {
    this.#asked = streamIds;
    this.#reading ??= this.#readNext(streamIds)
      .catch((error) => {
        const isExpected = error instanceof Refused || error instanceof Overasked || this.signal.aborted;
        if (!isExpected) reportBug('guide not read:', error);
        return false;
      })
      .then((hasRead) => {
        this.#reading = null;
        if (hasRead || this.#asked !== streamIds) void this.#readFor(this.#asked);
      });
    return this.#reading;
  }

  async #readNext(streamIds: readonly number[]) {
    const source = await this.#findSource();
    if (!source) return false;
    const guide = this.#chooseGuide(source, streamIds);
    if (guide) await this.#read(guide, source, streamIds);
    this.#checkPlaylist();
    await this.#noteWithout(source, streamIds);
    return guide !== undefined;
  }

  async #findSource() {
    if (this.#source && isYoungerThan(KEPT_MS, this.#source.at)) return this.#source.found;
    if (isYoungerThan(RETRY_MS, this.#sourceFailedAt)) return null;
    this.#source = null;
    this.#sourceFailedAt = Date.now();
    const found = await (this.playlist.type === 'XTREAM' ? serverGuide : listGuides)(
      this.playlist,
      this.signal,
    );
    this.#checkPlaylist();
    if (!found) return null;
    this.#sourceFailedAt = 0;
    if (found === 'by channel') {
      await this.#records().putByChannel();
      return null;
    }
    const source = { found, at: Date.now() };
    this.#source = source;
    setTimeout(() => {
      if (this.#source === source) this.#source = null;
    }, KEPT_MS).unref();
    await this.#records().keepOnly(
      (key, { readAt }) => found.guide(key) !== undefined || isYoungerThan(ENDED_MS, readAt),
    );
    return found;
  }

  /** Throws once the playlist was deleted, or leads elsewhere. */
  #checkPlaylist() {
    this.signal.throwIfAborted();
    if (providerKey(findPlaylist(this.household, this.playlist.id)) !== providerKey(this.playlist))
      throw new Refused(409, 'The playlist has changed');
  }

  /** The likeliest guide of the streams asked for, and of equally likely ones that for most of them. */
  #chooseGuide(source: GuideSource, streamIds: readonly number[]) {
    const records = this.#records();
    const chosen = new Map<Guide, { rank: number; streams: number }>();
    for (const id of streamIds) {
      const held = records.programmesOf(id);
      if (held?.isCurrent) continue;
      const former = held && source.guide(held.key);
      const next = former
        ? { guide: former, rank: 0, isMeant: true }
        : source.guidesFor(id).find((one) => !this.#isPausing(one.guide) && !isRead(one, id, records));
      if (!next || this.#isPausing(next.guide)) continue;
      const { rank, streams } = chosen.get(next.guide) ?? { rank: next.rank, streams: 0 };
      chosen.set(next.guide, { rank: Math.min(rank, next.rank), streams: streams + 1 });
    }
    const [first] = [...chosen].sort(
      ([, one], [, other]) => one.rank - other.rank || other.streams - one.streams,
    );
    return first?.[0];
  }

  #isPausing({ key, host }: Guide) {
    const [busy, missing] = [this.#busy.get(host), this.#missing.get(key)];
    return (
      (busy && isYoungerThan(growingPause(busy.times, BUSY_RETRY_MS, RETRY_MS), busy.at)) ||
      (missing && isYoungerThan(growingPause(missing.times, RETRY_MS, KEPT_MS), missing.at)) ||
      false
    );
  }

  async #read(guide: Guide, source: GuideSource, streamIds: readonly number[]) {
    const download = new AbortController();
    const { status, length, body } = await askWithStatus(guide.address, {
      timeoutMs: DOWNLOAD_MS,
      signal: AbortSignal.any([this.signal, download.signal]),
      guideOf: this.playlist.url,
    });
    if (!body) {
      if (status === undefined || isPassingStatus(status)) noteFailure(this.#busy, guide.host);
      else noteFailure(this.#missing, guide.key);
      return;
    }
    this.#busy.delete(guide.host);
    if (source.isLong && (length ?? 0) > MOST_BYTES) {
      download.abort();
      await this.#records().putGuide(guide.key, { readAt: Date.now(), channels: {} });
      return;
    }
    // Noted first, because the process that reads it may fail as well.
    noteFailure(this.#missing, guide.key);
    if (await this.#take(body, guide, source, streamIds)) this.#missing.delete(guide.key);
  }

  /** False when the answer was no guide, or an empty one in place of another. */
  async #take(
    body: AsyncIterable<Uint8Array>,
    { key }: Guide,
    source: GuideSource,
    streamIds: readonly number[],
  ) {
    const before = this.#records();
    const former = before.guides.get(key)?.channels ?? {};
    const others = [...before.guides].filter(
      ([other, { readAt }]) => other !== key && isYoungerThan(KEPT_MS, readAt),
    );
    const lacking = new Set(streamIds.filter((id) => !before.programmesOf(id)?.isCurrent));
    const wanted = [...source.channels.values()].filter(
      ({ id }) => lacking.has(id) || !others.some(([, { channels }]) => channels[id]),
    );
    const shifts = wanted.map(({ shift }) => HOUR_S * shift);
    const now = Date.now() / 1000;
    const question = {
      channels: wanted.map(({ guideId, names, group }) => ({ guideId, names, group })),
      from: now - PAST_S - shifts.reduce((most, shift) => Math.max(most, shift), 0),
      to: now + AHEAD_S - shifts.reduce((least, shift) => Math.min(least, shift), 0),
    };
    const found = await readGuide(body, question, async (channel, programmes) => {
      this.#checkPlaylist();
      if (channel.length <= LONGEST_ID) await before.putProgrammes(key, channel, programmes);
    });
    this.#checkPlaylist();
    // What did not come this time keeps its former programmes.
    const channels = found.isWhole ? {} : { ...former };
    for (const [at, channel] of found.channels.entries())
      if (channel && channel.length <= LONGEST_ID) channels[wanted[at]!.id] = channel;
    if (!found.isGuide || !replaces(Object.keys(former).length, Object.keys(channels).length)) return false;
    const moved = [...source.channels.values()].filter(({ id, shift }) => shift !== 0 && channels[id]);
    await this.#records().putGuide(key, {
      readAt: Date.now() - (found.isWhole ? 0 : KEPT_MS - PART_KEPT_MS),
      channels,
      ...(moved.length > 0 && { shifts: Object.fromEntries(moved.map(({ id, shift }) => [id, shift])) }),
    });
    return true;
  }

  /** Notes of which streams asked for no guide has programmes. */
  async #noteWithout(source: GuideSource, streamIds: readonly number[]) {
    const records = this.#records();
    const without = new Map<number, number>();
    for (const id of streamIds) {
      if (records.programmesOf(id) || records.isWithout(id)) continue;
      const guides = source.guidesFor(id);
      const unread = guides.filter((one) => !isRead(one, id, records));
      if (unread.some(({ guide }) => !this.#isPausing(guide))) continue;
      const isAnyRead = unread.length < guides.length;
      const busy = unread.flatMap(({ guide }) => this.#busy.get(guide.host) ?? []);
      if (busy.some(({ times }) => !isAnyRead || times <= MOST_FAILURES)) continue;
      // A list can have a wrong address, but a server that refuses its own guide has none.
      if (unread.length > 0 && !isAnyRead && this.playlist.type !== 'XTREAM') continue;
      without.set(id, Date.now() - (unread.length > 0 ? KEPT_MS - RETRY_MS : 0));
    }
    await records.putWithout(without);
  }
}

/** Whether it is known if the guide has the stream. */
function isRead({ guide, isMeant }: PossibleGuide, id: number, { guides }: GuideRecords) {
  const known = guides.get(guide.key);
  return isYoungerThan(isMeant || known?.channels[id] ? KEPT_MS : LACKING_MS, known?.readAt ?? 0);
}

function noteFailure(failures: Map<string, Failures>, key: string) {
  failures.set(key, { at: Date.now(), times: (failures.get(key)?.times ?? 0) + 1 });
}
