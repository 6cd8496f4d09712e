import { setTimeout as pause } from 'node:timers/promises';
import { replaces } from '#text/provider_answer.ts';
import { HOUR_MS, MINUTE_MS } from '../../durations.ts';
import type { Household } from '../household.ts';
import { findPlaylist, type Playlist } from '../playlists.ts';
import { ask } from '../provider_clients/ask.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { providerKey } from '../provider_clients/provider_client.ts';
import { Refused } from '../refused.ts';
import type { GuideProgramme } from './guide_process.ts';
import { readGuide } from './read_guide.ts';

const KEPT_MS = 12 * HOUR_MS;
/** A guide that broke off may do so again, and some are as large as 300 MB. */
const PART_KEPT_MS = 2 * HOUR_MS;
const RETRY_MS = 15 * MINUTE_MS;
/** Clients give up after 30 seconds, and ask again later for the channels that an answer lacks. */
const WAIT_MS = 20_000;
const DOWNLOAD_MS = 15 * MINUTE_MS;
const PAST_S = 3 * 3600;
/** The television's guide reaches one day ahead. */
const AHEAD_S = 36 * 3600;
const LONGEST_ID = 200;

interface StoredGuide {
  readAt: number;
  /** Where the programmes of each stream are stored. Streams without any are left out. */
  channels: Record<number, string>;
}
export interface ListProgramme {
  title: string;
  description: string;
  start: string;
  end: string;
}

const keyOf = (playlistId: string) => `playlist/${playlistId}/list-guide`;

/** Programmes of M3U playlists, from the XMLTV guides that their first line names. */
export class ListGuides {
  readonly #reading = new Map<string, Promise<void>>();
  readonly #failedAt = new Map<string, number>();
  readonly #end = new AbortController();

  /** Ends the downloads and the processes that read them. */
  close() {
    this.#end.abort();
  }

  /**
   * Leaves out the streams whose guide could not be read yet. The first call for a
   * playlist begins to read it.
   */
  async programmesOf(household: Household, playlist: Playlist, streamIds: readonly number[]) {
    const key = keyOf(playlist.id);
    const stored = () => household.get<StoredGuide>(key);
    if (Date.now() - (stored()?.readAt ?? 0) > KEPT_MS) {
      const reading = this.#readOnce(household, playlist);
      if (!stored()) await Promise.race([reading, pause(WAIT_MS, undefined, { ref: false })]);
    }
    const found = new Map<number, ListProgramme[]>();
    const guide = stored();
    if (!guide) return found;
    const now = Date.now() / 1000;
    for (const id of streamIds) {
      const channel = guide.channels[id];
      const programmes = channel ? household.list<GuideProgramme>(`${key}/${channel}`) : [];
      found.set(id, programmes.filter(({ stop }) => stop > now).map(describe));
    }
    return found;
  }

  /** Never rejects. */
  #readOnce(household: Household, playlist: Playlist) {
    const key = playlist.id + providerKey(playlist);
    const hasFailed = Date.now() - (this.#failedAt.get(key) ?? 0) < RETRY_MS;
    const reading =
      this.#reading.get(key) ?? (hasFailed ? Promise.resolve() : this.#read(household, playlist));
    this.#reading.set(key, reading);
    return reading.finally(() => this.#reading.delete(key));
  }

  async #read(household: Household, playlist: Playlist) {
    const key = playlist.id + providerKey(playlist);
    try {
      await read(household, playlist, this.#end.signal);
      this.#failedAt.delete(key);
    } catch (error) {
      if (this.#end.signal.aborted) return;
      this.#failedAt.set(key, Date.now());
      if (!(error instanceof Refused)) console.error('[services] guide not read:', (error as Error).message);
    }
  }
}

async function read(household: Household, playlist: Playlist, signal: AbortSignal) {
  const key = keyOf(playlist.id);
  const list = new M3uList(playlist, signal);
  const guides = await list.guides();
  // Most lists name none, and are not read any further.
  const listed = guides?.length === 0 ? [] : await list.channels();
  if (!guides || !listed) throw new Error('the list does not come');
  const now = Date.now() / 1000;
  const known = household.get<StoredGuide>(key)?.channels ?? {};
  let channels: StoredGuide['channels'] = {};
  /** Throws once the playlist was deleted, or leads elsewhere. */
  const checkPlaylist = () => {
    signal.throwIfAborted();
    if (providerKey(findPlaylist(household, playlist.id)) !== providerKey(playlist))
      throw new Refused(409, 'The playlist has changed');
  };
  let [hasGuide, hasFailed, hasBrokenOff] = [guides.length === 0, false, false];
  for (const [place, address] of guides.entries()) {
    const missing = listed.filter(({ id }) => !channels[id]);
    if (missing.length === 0) break;
    const body = await ask(address, { timeoutMs: DOWNLOAD_MS, signal, guideOf: playlist.url });
    if (!body) {
      hasFailed = true;
      continue;
    }
    const question = {
      channels: missing.map(({ guideId, name, group }) => ({ guideId, name, group })),
      from: now - PAST_S,
      to: now + AHEAD_S,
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
  if (!hasGuide) throw new Error('no guide comes');
  // What did not come this time keeps its former programmes.
  if (hasFailed) channels = { ...known, ...channels };
  if (!replaces(Object.keys(known).length, Object.keys(channels).length))
    throw new Error('the guide is empty');
  const readAt = Date.now() - (hasBrokenOff ? KEPT_MS - PART_KEPT_MS : 0);
  await household.put(key, { readAt, channels } satisfies StoredGuide);
  const used = new Set(Object.values(channels).map((name) => `${key}/${name}`));
  await household.removeFrom(`${key}/`, (name) => !used.has(name));
}

const describe = ({ title, description, start, stop }: GuideProgramme): ListProgramme => ({
  title,
  description,
  start: new Date(start * 1000).toISOString(),
  end: new Date(stop * 1000).toISOString(),
});
