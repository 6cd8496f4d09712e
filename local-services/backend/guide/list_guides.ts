import { setTimeout as pause } from 'node:timers/promises';
import { isPassingStatus } from '#text/passing_statuses.ts';
import { replaces } from '#text/provider_answer.ts';
import { nonEmptyText } from '#text/row_values.ts';
import { growingPause, HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { reportBug } from '../../report_bug.ts';
import type { Household } from '../household.ts';
import { findPlaylist, type Playlist, readingKey } from '../playlists.ts';
import { askWithStatus, Overasked } from '../provider_clients/ask.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { providerKey } from '../provider_clients/provider_client.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';
import { Refused } from '../refused.ts';
import type { GuideProgramme, GuideQuestion } from './guide_process.ts';
import { readGuide } from './read_guide.ts';

const KEPT_MS = 12 * HOUR_MS;
/** A guide that broke off may do so again, and some are as large as 300 MB. */
const PART_KEPT_MS = 2 * HOUR_MS;
const RETRY_MS = 15 * MINUTE_MS;
/** After an answer that says nothing of the guide. The pause doubles up to the one above. */
const BUSY_RETRY_MS = MINUTE_MS;
/** Clients give up after 30 seconds, and ask again later for the channels that an answer lacks. */
const WAIT_MS = 20_000;
const DOWNLOAD_MS = 15 * MINUTE_MS;
const HOUR_S = 3600;
const PAST_S = 3 * HOUR_S;
/** The television's guide reaches one day ahead. */
const AHEAD_S = 36 * HOUR_S;
const LONGEST_ID = 200;
/** A list can name one for each of its entries. */
const MOST_GUIDES = 20;
/** So many channels show whether a server tells of single ones. */
const SAMPLED = 6;

/** The server has no guide of all channels either. */
class NoGuide extends Error {}
/** The provider sends neither list nor guide at the moment, or refuses the account. */
class NotSent extends Error {}
/** The guide's own server does not answer just now. */
class Busy extends Error {
  constructor(readonly source: GuideSource) {
    super('the guide does not come');
  }
}
/** They say nothing of this code. */
const EXPECTED = [Refused, Overasked, NoGuide, NotSent, Busy];

interface StoredGuide {
  readAt: number;
  /** The server tells of single channels, so that its guide of all was not read. */
  isByChannel?: boolean;
  /** Where the programmes of each stream are stored. Streams without any are left out. */
  channels: Record<number, string>;
  /** By how many hours the programmes of a stream are moved, if they are. */
  shifts?: Record<number, number>;
}
export interface ListProgramme {
  title: string;
  description: string;
  start: string;
  end: string;
}

const keyOf = (playlistId: string) => `playlist/${playlistId}/list-guide`;

/** Whether the server has to be asked for the programmes of each channel. */
export const isGuideByChannel = (household: Household, playlistId: string) =>
  household.get<StoredGuide>(keyOf(playlistId))?.isByChannel === true;

/** Whether the programmes of a playlist have been read from a whole guide. */
export const hasListGuide = (household: Household, playlistId: string) =>
  Object.keys(household.get<StoredGuide>(keyOf(playlistId))?.channels ?? {}).length > 0;

interface ReadingFailure {
  at: number;
  times: number;
  hasNone: boolean;
  /** Where the guide was to come from, when only its own server has to be asked again. */
  source: GuideSource | null;
}

/**
 * Programmes from XMLTV guides: those that an M3U playlist names, and that of an Xtream server
 * which tells nothing of single channels.
 */
export class ListGuides {
  readonly #reading = new Map<string, Promise<void>>();
  readonly #failures = new Map<string, ReadingFailure>();
  readonly #end = new AbortController();

  /** Ends the downloads and the processes that read them. */
  close() {
    this.#end.abort();
  }

  /**
   * Leaves out the streams whose guide could not be read yet, and those whose programmes have run out while the guide is
   * due for renewal. The first call for a playlist begins to read it, or finds out that its server tells of single
   * channels: see `isGuideByChannel`.
   */
  async programmesOf(household: Household, playlist: Playlist, streamIds: readonly number[]) {
    const key = keyOf(playlist.id);
    const stored = () => household.get<StoredGuide>(key);
    if (!isYoungerThan(KEPT_MS, stored()?.readAt ?? 0)) {
      const reading = this.#readOnce(household, playlist);
      const known = stored();
      const hasAny = known && (known.isByChannel || programmesIn(household, key, known, streamIds).size > 0);
      if (!hasAny) await Promise.race([reading, pause(WAIT_MS, undefined, { ref: false })]);
    }
    const guide = stored();
    if (guide) return programmesIn(household, key, guide, streamIds);
    const hasNone = this.#failures.get(readingKey(playlist))?.hasNone;
    return new Map(hasNone ? streamIds.map((id) => [id, []]) : []);
  }

  /** Never rejects. */
  #readOnce(household: Household, playlist: Playlist) {
    const key = readingKey(playlist);
    const { at = 0, times = 1, source = null } = this.#failures.get(key) ?? {};
    const pauseMs = source ? growingPause(times, BUSY_RETRY_MS, RETRY_MS) : RETRY_MS;
    const isPausing = isYoungerThan(pauseMs, at);
    const reading =
      this.#reading.get(key) ?? (isPausing ? Promise.resolve() : this.#read(household, playlist));
    this.#reading.set(key, reading);
    return reading.finally(() => this.#reading.delete(key));
  }

  async #read(household: Household, playlist: Playlist) {
    const key = readingKey(playlist);
    const { times = 0, source = null } = this.#failures.get(key) ?? {};
    try {
      await read(household, playlist, source, this.#end.signal);
      this.#failures.delete(key);
    } catch (error) {
      if (this.#end.signal.aborted) return;
      this.#failures.set(key, {
        at: Date.now(),
        times: times + 1,
        hasNone: error instanceof NoGuide,
        source: error instanceof Busy ? error.source : null,
      });
      if (!EXPECTED.some((expected) => error instanceof expected)) reportBug('guide not read:', error);
    }
  }
}

/** Only a guide that is not due for renewal says that a channel has no programmes. */
function programmesIn(household: Household, key: string, guide: StoredGuide, streamIds: readonly number[]) {
  const isCurrent = isYoungerThan(KEPT_MS, guide.readAt);
  const found = new Map<number, ListProgramme[]>();
  const now = Date.now() / 1000;
  for (const id of streamIds) {
    const channel = guide.channels[id];
    const programmes = channel ? household.list<GuideProgramme>(`${key}/${channel}`) : [];
    const shift = HOUR_S * (guide.shifts?.[id] ?? 0);
    const moved = programmes.map((one) => ({ ...one, start: one.start + shift, stop: one.stop + shift }));
    const coming = moved.filter(({ stop }) => stop > now).map(describe);
    if (isCurrent || coming.length > 0) found.set(id, coming);
  }
  return found;
}

async function read(
  household: Household,
  playlist: Playlist,
  known: GuideSource | null,
  signal: AbortSignal,
) {
  const key = keyOf(playlist.id);
  const source = known ?? (await (playlist.type === 'XTREAM' ? serverGuide : listGuides)(playlist, signal));
  if (!source) throw new NotSent('the list does not come');
  if (source === 'by channel') {
    const guide: StoredGuide = { readAt: Date.now(), isByChannel: true, channels: {} };
    await household.put(key, guide);
    return void (await household.removeFrom(`${key}/`));
  }
  const { guides, listed } = source;
  const shifts = listed.map(({ shift }) => HOUR_S * shift);
  const now = Date.now() / 1000;
  const former = household.get<StoredGuide>(key)?.channels ?? {};
  let channels: StoredGuide['channels'] = {};
  /** Throws once the playlist was deleted, or leads elsewhere. */
  const checkPlaylist = () => {
    signal.throwIfAborted();
    if (providerKey(findPlaylist(household, playlist.id)) !== providerKey(playlist))
      throw new Refused(409, 'The playlist has changed');
  };
  let [hasGuide, hasFailed, hasBrokenOff, isBusy] = [guides.length === 0, false, false, false];
  for (const [place, address] of guides.entries()) {
    const missing = listed.filter(({ id }) => !channels[id]);
    if (missing.length === 0) break;
    const options = { timeoutMs: DOWNLOAD_MS, signal, guideOf: playlist.url };
    const { status, body } = await askWithStatus(address, options);
    if (!body) {
      hasFailed = true;
      isBusy ||= status === undefined || isPassingStatus(status);
      continue;
    }
    const question = {
      channels: missing.map(({ guideId, names, group }) => ({ guideId, names, group })),
      from: now - PAST_S - shifts.reduce((most, shift) => Math.max(most, shift), 0),
      to: now + AHEAD_S - shifts.reduce((least, shift) => Math.min(least, shift), 0),
    };
    const found = await readGuide(body, question, async (channel, programmes) => {
      checkPlaylist();
      if (channel.length <= LONGEST_ID) await household.put(`${key}/${place}/${channel}`, programmes);
    });
    for (const [at, channel] of found.channels.entries())
      if (channel && channel.length <= LONGEST_ID) channels[missing[at]!.id] = `${place}/${channel}`;
    hasGuide ||= found.isGuide;
    hasFailed ||= !found.isWhole;
    hasBrokenOff ||= found.isGuide && !found.isWhole;
  }
  checkPlaylist();
  if (!hasGuide && isBusy) throw new Busy(source);
  if (!hasGuide) throw new (playlist.type === 'XTREAM' ? NoGuide : NotSent)('no guide comes');
  // What did not come this time keeps its former programmes.
  if (hasFailed) channels = { ...former, ...channels };
  if (!replaces(Object.keys(former).length, Object.keys(channels).length))
    throw new NotSent('the guide is empty');
  const readAt = Date.now() - (hasBrokenOff ? KEPT_MS - PART_KEPT_MS : 0);
  const moved = listed.filter(({ id, shift }) => shift !== 0 && channels[id]);
  const stored: StoredGuide = {
    readAt,
    channels,
    ...(moved.length > 0 && { shifts: Object.fromEntries(moved.map(({ id, shift }) => [id, shift])) }),
  };
  await household.put(key, stored);
  const used = new Set(Object.values(channels).map((name) => `${key}/${name}`));
  await household.removeFrom(`${key}/`, (name) => !used.has(name));
}

interface GuideSource {
  /** Their addresses. */
  guides: readonly string[];
  /** `shift` is in hours. */
  listed: readonly (GuideQuestion['channels'][number] & { id: number; shift: number })[];
}

async function listGuides(playlist: Playlist, signal: AbortSignal): Promise<GuideSource | undefined> {
  const list = new M3uList(playlist, signal);
  const guides = await list.guides();
  // Most lists name none, and are not read any further.
  const channels = guides?.addresses.length === 0 ? [] : await list.channels();
  if (!guides || !channels) return undefined;
  const listed = channels.map(({ id, guideId, name, guideName, group, guideShift }) => ({
    id,
    guideId,
    names: [name, guideName],
    group,
    shift: guideShift ?? guides.shift ?? 0,
  }));
  const addresses = new Set([...guides.addresses, ...channels.flatMap((channel) => channel.guides)]);
  return { guides: [...addresses].slice(0, MOST_GUIDES), listed };
}

/**
 * The guide of a large server has 300 MB, so it is only read when the server tells nothing of single channels. Some
 * tell of them, and have none either.
 */
async function serverGuide(
  playlist: Playlist,
  signal: AbortSignal,
): Promise<GuideSource | 'by channel' | undefined> {
  const server = new XtreamServer(playlist, signal);
  const [rows, categories] = await Promise.all([server.items('live'), server.categories('live')]);
  const groups = new Map(categories?.map((category) => [category.category_id, category.category_name]));
  const listed = rows?.map((row) => ({
    id: Number(row.stream_id),
    guideId: nonEmptyText(row.epg_channel_id) ?? '',
    names: [nonEmptyText(row.name) ?? ''],
    group: groups.get(String(row.category_id)) ?? '',
    shift: 0,
  }));
  if (!listed) return undefined;
  const known = listed.filter(({ guideId }) => guideId);
  const step = Math.max(1, known.length / SAMPLED);
  for (let at = 0; at < known.length; at += step) {
    const { id } = known[Math.floor(at)]!;
    if ((await server.guide(String(id), false))?.length) return 'by channel';
  }
  return { guides: [server.guideAddress], listed };
}

const describe = ({ title, description, start, stop }: GuideProgramme): ListProgramme => ({
  title,
  description,
  start: new Date(start * 1000).toISOString(),
  end: new Date(stop * 1000).toISOString(),
});
