import { setImmediate as breathe } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { ListQuestion, SharedLists } from '#host/requests/shared_lists.ts';
import { categoryLanguage } from '#text/category_names.ts';
import { EntryIds } from '#text/m3u/entry_ids.ts';
import { entryKind } from '#text/m3u/entry_kind.ts';
import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import { ListEncoding } from '#text/m3u/list_encoding.ts';
import { guideAddresses, guideShift, m3uParse, type PlaylistEnd } from '#text/m3u/m3u_entries.ts';
import { readPlaylistText } from '#text/m3u/playlist_text.ts';
import { isSingleStream } from '#text/m3u/single_stream.ts';
import { splitStreamAddress } from '#text/m3u/stream_address.ts';
import { isRefusal } from '#text/provider_agents.ts';
import { type PlaylistSize, replacesPlaylist, type ShorterSize, shorterSize } from '#text/provider_answer.ts';
import { stableNumber } from '#text/stable_number.ts';
import { streamLogin } from '#text/stream_login.ts';
import { unpacked } from '../guide/unpacked.ts';
import { headerOf, LIST_MS, players, textOf } from './ask.ts';
import { described, type ListEntry, SeriesNames } from './list_entries.ts';
import {
  type CheckOptions,
  type KnownList,
  type ListedTitle,
  type ListsRead,
  NO_LIST,
  type ProviderAddress,
  type ProviderClient,
  type ProviderState,
  pictureAddress,
  REFUSED,
  ShorterList,
  UNREACHABLE,
} from './provider_client.ts';
import { XtreamServer } from './xtream_server.ts';

/** Some servers put a list together for each request. Clients wait for 45 s. */
const CHECK_MS = 30_000;
const FIRST_CHARACTERS = 8192;
/** So many show whether all streams of a list belong to one account. */
const FIRST_STREAMS = 10;
const LONGEST_BEGINNING = 2 ** 18;
/** Some lists name hundreds of guides in their first line. */
const LONGEST_FIRST_LINE = 2 ** 20;
const TITLES_AT_ONCE = 250;

type Identified = Pick<ListEntry, 'kind' | 'id' | 'address'>;

export class M3uList implements ProviderClient {
  readonly #address: string;
  /** What was counted in the list before, and in a shorter one that came since. */
  readonly #known: PlaylistSize;
  readonly #shorter: ShorterSize | undefined;

  constructor(
    playlist: Omit<ProviderAddress, 'type'> & KnownList,
    private readonly lists: SharedLists,
    private readonly signal?: AbortSignal,
  ) {
    const { url, channelCount: live = 0, movieCount: vod = 0, seriesCount: series = 0 } = playlist;
    this.#address = url;
    this.#known = playlist.listSize ?? { live, vod, series };
    this.#shorter = playlist.shorterList;
  }

  async check({ isNew = false }: CheckOptions = {}): Promise<ProviderState> {
    const end = this.#within(CHECK_MS);
    const { status, body: list, beginMs } = await this.#open({ maxBytes: LONGEST_BEGINNING }, end);
    if (!list) {
      // Many servers refuse a list that they are sending already, or have sent a minute ago.
      const mayBeLogin = isNew && isRefusal(status) && !this.lists.hasServed(this.#address);
      return status === 401 || mayBeLogin ? REFUSED : UNREACHABLE;
    }
    let beginning = '';
    try {
      for await (const piece of textOf(await unpacked(list))) {
        beginning += piece;
        if (streamsIn(beginning).length >= FIRST_STREAMS) break;
      }
    } catch {
      // It broke off, or came too slowly. An entry is enough to know that it is there.
      if (!beginning.includes('#EXTINF')) return UNREACHABLE;
    }
    // A list that ends without an entry is none.
    const hasMore = beginning.length >= FIRST_CHARACTERS && beginning.includes('#EXTM3U');
    if (isSingleStream(beginning) || !(hasMore || beginning.includes('#EXTINF'))) return NO_LIST;
    const state = { status: 'ONLINE', responseTime: beginMs } as const;
    const [login, ...others] = streamsIn(beginning).map(streamLogin);
    if (!login || others.some((other) => !isDeepStrictEqual(other, login))) return state;
    const { maxConnections } = await new XtreamServer(login, end).check();
    return { ...state, ...(maxConnections && { maxConnections }) };
  }

  /** Returns undefined without a response. */
  async channels() {
    const list = await this.read((entry) => (entry.kind === 'channels' ? entry : undefined));
    return list?.kept.map(list.withFinalId);
  }

  /**
   * Reads the first line, in which some lists name guides, and by how much these are moved. Others name them in their
   * entries, of which the first ones are read. Returns undefined when no list responds.
   */
  async guides(): Promise<{ addresses: string[]; shift: number | null } | undefined> {
    const { body, isPage } = await this.#open({});
    if (!body || isPage) return undefined;
    let start = '';
    for await (const piece of textOf(await unpacked(body))) {
      start += piece;
      const hasLine = /\S.*\n/.test(start);
      if (start.length >= (hasLine ? FIRST_CHARACTERS : LONGEST_FIRST_LINE)) break;
      if (hasLine && guideAddresses(firstLineOf(start)).length > 0) break;
    }
    return { addresses: guideAddresses(start), shift: guideShift(firstLineOf(start)) };
  }

  async *titles(options?: { isNew: boolean }): AsyncGenerator<ListedTitle[], ListsRead> {
    const list = await this.read(
      ({ kind, id, name, group, logo, address }) =>
        kind === 'channels' ? undefined : { kind, id, name, group, logo, address },
      options,
    );
    if (!list) throw new Error('The provider does not answer');
    const { kept: titles, size, encoding } = list;
    const groups = new Map<string, ReturnType<typeof readGroup>>();
    const read = (group: string) => {
      const known = groups.get(group) ?? readGroup(group, encoding);
      groups.set(group, known);
      return known;
    };
    for (let from = 0; from < titles.length; from += TITLES_AT_ONCE) {
      yield titles.slice(from, from + TITLES_AT_ONCE).map((title): ListedTitle => {
        const { kind, id, name, group, logo, address } = list.withFinalId(title);
        const { categories, categoryIds, categoryLanguage } = read(group);
        const listed = {
          name,
          streamId: String(id),
          categoryLanguage,
          looks: { categories, categoryIds, picture: pictureAddress(logo) },
        };
        return kind === 'series' ? { ...listed, kind: 'tv' } : { ...listed, kind: 'movie', address };
      });
      // Lets other requests run in between.
      await breathe();
    }
    return { channelCount: size.live, movieCount: size.vod, seriesCount: size.series, listSize: size };
  }

  /**
   * Returns what `keep` makes of the list's entries; a series is one entry. Only the whole list shows which
   * numbers of the provider stand for several streams, so an entry's id is certain when `withFinalId` has seen
   * it. Returns undefined without a response, and throws when the list does not arrive whole or has no entry. It
   * may be some minutes old, unless it has to be new.
   */
  async read<Kept>(keep: (entry: ListEntry) => Kept | undefined, options?: { isNew: boolean }) {
    // A copy of the shorter answer would confirm itself.
    const list = await this.#read(keep, options?.isNew || this.#shorter !== undefined);
    if (!list || replacesPlaylist(this.#known, list.size, this.#shorter)) return list;
    // Many providers send their list only once a minute. Then the next reading decides.
    const again = await this.#read(keep, true).catch(() => undefined);
    if (again && replacesPlaylist(this.#known, again.size, list.size)) return again;
    throw new ShorterList(shorterSize((again ?? list).size, this.#shorter));
  }

  async #read<Kept>(keep: (entry: ListEntry) => Kept | undefined, isNew: boolean) {
    const encoding = new ListEncoding();
    const series = new SeriesNames(encoding);
    const kept: Kept[] = [];
    const counts = { channels: 0, movies: 0, series: 0 };
    let [episodes, end]: [number, PlaylistEnd] = [0, 'whole'];
    const onEntry = (entry: ListEntry) => {
      counts[entry.kind]++;
      const part = keep(entry);
      if (part !== undefined) kept.push(part);
    };
    const [liveIds, onDemandIds] = [new EntryIds(), new EntryIds()];
    try {
      const answer = await this.#open({ list: isNew ? 'new' : 'shared' });
      if (!answer.body) return undefined;
      encoding.contentType = headerOf(answer, 'content-type') ?? '';
      const arrival = { bytes: 0 };
      const body = await unpacked(counted(answer.body, arrival));
      const batches = m3uParse(readPlaylistText(body, encoding));
      let batch = await batches.next();
      for (; !batch.done; batch = await batches.next())
        for (const entry of batch.value) {
          const kind = entryKind(entry);
          if (kind.kind === 'live') onEntry(described('channels', liveIds.idOf(entry.address), entry));
          else {
            const id = onDemandIds.idOf(entry.address);
            if (kind.kind === 'film') onEntry(described('movies', id, entry));
            else {
              episodes++;
              series.add(kind, entry, onEntry);
            }
          }
        }
      // All the bytes have come that the server had announced, so the list is whole however it ends.
      const isWhole = arrival.bytes === Number(headerOf(answer, 'content-length'));
      end = isWhole ? 'whole' : batch.value;
    } catch (cause) {
      throw new Error('The provider broke off its list', { cause });
    }
    series.end(onEntry);
    const size = { live: counts.channels, vod: counts.movies, series: counts.series, episodes, end };
    // Servers say so of accounts that have run out, too.
    if (size.live + size.vod + size.series === 0) throw new Error('The provider sent no list');
    const shared = {
      channels: await sharedAmong(liveIds),
      movies: await sharedAmong(onDemandIds),
      series: new Set(),
    };
    return {
      kept,
      size,
      encoding,
      withFinalId: <Entry extends Identified>(entry: Entry): Entry =>
        shared[entry.kind].has(entry.id) ? { ...entry, id: stableNumber(entry.address) } : entry,
    };
  }

  /** Without a list, `body` is missing. */
  async #open(options: Partial<ListQuestion>, signal = this.#within(LIST_MS)) {
    try {
      const answer = await this.lists.ask({ address: this.#address, ...options }, signal);
      const player = this.lists.players.nameFor(this.#address);
      if (player) players.remember(this.#address, player);
      return answer.status < 300 ? answer : { ...answer, body: undefined };
    } catch {
      return { status: 0, headers: [], beginMs: 0, isPage: false, body: undefined };
    }
  }

  #within(ms: number) {
    // Node 20 may forget a signal that joins `AbortSignal.timeout` to others.
    const late = new AbortController();
    setTimeout(() => late.abort(), ms).unref();
    return this.signal ? AbortSignal.any([this.signal, late.signal]) : late.signal;
  }
}

/** The addresses that have arrived whole. */
const streamsIn = (beginning: string) =>
  beginning
    .slice(0, beginning.lastIndexOf('\n') + 1)
    .split('\n')
    .flatMap((line) => (/^\s*[^#\s]/.test(line) ? splitStreamAddress(line.trim()).address : []));

async function* counted(body: AsyncIterable<Uint8Array>, arrival: { bytes: number }) {
  for await (const piece of body) {
    arrival.bytes += piece.length;
    yield piece;
  }
}

const firstLineOf = (start: string) => start.trimStart().replace(/[\r\n].*/s, '');

async function sharedAmong(ids: EntryIds) {
  const shared = new Set<number>();
  for (const some of ids.sharedInParts()) {
    for (const id of some) shared.add(id);
    await breathe();
  }
  return shared;
}

function readGroup(group: string, encoding: ListEncoding) {
  const categories = categoriesOfGroup(group);
  const language = categories.map(categoryLanguage).find((each) => each !== null);
  const categoryIds = categories.map((name) => encoding.idOfCategory(name));
  return { categories, categoryIds, categoryLanguage: language ?? undefined };
}
