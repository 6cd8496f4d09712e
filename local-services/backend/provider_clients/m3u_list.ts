import { setImmediate as breathe } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { categoryLanguage } from '#text/category_names.ts';
import { EntryIds } from '#text/m3u/entry_ids.ts';
import { entryKind } from '#text/m3u/entry_kind.ts';
import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import { ListEncoding } from '#text/m3u/list_encoding.ts';
import { guideAddresses, guideShift, m3uParse } from '#text/m3u/m3u_entries.ts';
import { readPlaylistText } from '#text/m3u/playlist_text.ts';
import { isSingleStream } from '#text/m3u/single_stream.ts';
import { splitStreamAddress } from '#text/m3u/stream_address.ts';
import { isRefusal } from '#text/provider_agents.ts';
import { NoRows, replacesPlaylist, shorterSize } from '#text/provider_answer.ts';
import { stableNumber } from '#text/stable_number.ts';
import { streamLogin } from '#text/stream_login.ts';
import { headerOf, textOf } from './ask.ts';
import { described, type ListEntry, SeriesNames } from './list_entries.ts';
import {
  type KnownList,
  type ListedTitle,
  type ListsRead,
  NO_LIST,
  type ProviderAddress,
  type ProviderClient,
  type ProviderState,
  pictureAddress,
  REFUSED,
  REFUSED_LIST,
  ShorterList,
  UNREACHABLE,
} from './provider_client.ts';
import { XtreamServer } from './xtream_server.ts';

/** Some servers put a list together for each request. Clients wait for 45 s. */
const CHECK_MS = 30_000;
/** So many show whether all streams of a list belong to one account. */
const FIRST_STREAMS = 10;
/** Some lists name hundreds of guides in their first line. */
const START_BYTES = 2 ** 18;
const TITLES_AT_ONCE = 250;

/** What is kept of an entry. With an id, it needs the address. */
type Part = Pick<ListEntry, 'kind'> & Partial<Pick<ListEntry, 'id' | 'address'>>;

export class M3uList implements ProviderClient {
  constructor(
    private readonly playlist: Omit<ProviderAddress, 'type'> & KnownList,
    private readonly lists: SharedLists,
    private readonly signal?: AbortSignal,
  ) {}

  async check(): Promise<ProviderState> {
    // Node 20 may forget an `AbortSignal.timeout` that is joined to others.
    const end = new AbortController();
    setTimeout(() => end.abort(), CHECK_MS).unref();
    let [beginning, beginMs] = ['', 0];
    try {
      const answer = await this.lists.ask({ address: this.playlist.url, maxBytes: START_BYTES }, end.signal);
      if (answer.status === 401) return REFUSED;
      if (answer.status >= 300) return isRefusal(answer.status) ? REFUSED_LIST : UNREACHABLE;
      beginMs = answer.beginMs;
      for await (const piece of textOf(answer.body)) {
        beginning += piece;
        if (streamsIn(beginning).length >= FIRST_STREAMS) break;
      }
    } catch {
      // It broke off, or came too slowly. An entry is enough to know that it is there.
      if (!beginning.includes('#EXTINF')) return UNREACHABLE;
    }
    if (isSingleStream(beginning) || !beginning.includes('#EXTINF')) return NO_LIST;
    const state = { status: 'ONLINE', responseTime: beginMs } as const;
    const [login, ...others] = streamsIn(beginning).map(streamLogin);
    if (!login || others.some((other) => !isDeepStrictEqual(other, login))) return state;
    const { maxConnections } = await new XtreamServer(login, end.signal).check();
    return { ...state, ...(maxConnections && { maxConnections }) };
  }

  async channels() {
    const list = await this.read((entry) => (entry.kind === 'channels' ? entry : undefined));
    return list.kept;
  }

  /**
   * Reads the first line, in which some lists name guides, and by how much these are moved. Others name them in their
   * entries, of which the first ones are read.
   */
  async guides() {
    const { body } = await this.lists.ask({ address: this.playlist.url }, this.signal);
    const text = readPlaylistText(body);
    const start = String((await text.next()).value);
    await text.return();
    const addresses = guideAddresses(start);
    // Servers in trouble send a list without entries, which does not tell that there are no guides.
    if (addresses.length === 0 && !start.includes('#EXTINF')) throw new NoRows({ kind: 'unusable' });
    return { addresses, shift: guideShift(start.trimStart().replace(/[\r\n].*/s, '')) };
  }

  async *titles(options?: { isNew: boolean }): AsyncGenerator<ListedTitle[], ListsRead> {
    const { kept, size, encoding } = await this.read(
      ({ kind, id, name, group, logo, address }) =>
        kind === 'channels' ? undefined : { kind, id, name, group, logo, address },
      options,
    );
    const groups = new Map<string, ReturnType<typeof readGroup>>();
    const read = (group: string) => {
      const known = groups.get(group) ?? readGroup(group, encoding);
      groups.set(group, known);
      return known;
    };
    for (let from = 0; from < kept.length; from += TITLES_AT_ONCE) {
      yield kept.slice(from, from + TITLES_AT_ONCE).map((title): ListedTitle => {
        const { kind, id, name, group, logo, address } = title;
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
   * Returns what `keep` makes of the list's entries; a series is one entry. Throws when no list comes, or does not arrive
   * whole. It may be some minutes old, unless it has to be new.
   */
  async read<Kept extends Part>(keep: (entry: ListEntry) => Kept | undefined, options?: { isNew: boolean }) {
    const { listSize: known = null, shorterList: shorter } = this.playlist;
    // A copy of the shorter answer would confirm itself.
    const list = await this.#read(keep, options?.isNew || shorter !== undefined);
    if (replacesPlaylist(known, list.size, shorter)) return list;
    // Many providers send their list only once a minute. Then the next reading decides.
    const again = await this.#read(keep, true).catch(() => undefined);
    if (again && replacesPlaylist(known, again.size, list.size)) return again;
    throw new ShorterList(shorterSize((again ?? list).size, shorter));
  }

  async #read<Kept extends Part>(keep: (entry: ListEntry) => Kept | undefined, isNew: boolean) {
    const encoding = new ListEncoding();
    const series = new SeriesNames(encoding);
    const kept: Kept[] = [];
    const counts = { channels: 0, movies: 0, series: 0, episodes: 0 };
    const onEntry = (entry: ListEntry) => {
      counts[entry.kind]++;
      const part = keep(entry);
      if (part !== undefined) kept.push(part);
    };
    const [liveIds, onDemandIds] = [new EntryIds(), new EntryIds()];
    const question = { address: this.playlist.url, list: isNew ? 'new' : 'shared' } as const;
    const answer = await this.lists.ask(question, this.signal);
    encoding.contentType = headerOf(answer, 'content-type') ?? '';
    const batches = m3uParse(readPlaylistText(answer.body, encoding));
    let batch = await batches.next();
    for (; !batch.done; batch = await batches.next())
      for (const entry of batch.value) {
        const kind = entryKind(entry);
        if (kind.kind === 'live') onEntry(described('channels', liveIds.idOf(entry.address), entry));
        else {
          const id = onDemandIds.idOf(entry.address);
          if (kind.kind === 'film') onEntry(described('movies', id, entry));
          else {
            counts.episodes++;
            series.add(kind, entry, onEntry);
          }
        }
      }
    // All the bytes have come that the server had announced, so the list is whole however it ends.
    const end = headerOf(answer, 'content-length') ? 'whole' : batch.value;
    series.end(onEntry);
    const { channels: live, movies: vod, ...others } = counts;
    const size = { live, vod, ...others, end };
    // Servers say so of accounts that have run out, too.
    if (size.live + size.vod + size.series === 0) throw new NoRows({ kind: 'unusable' });
    const shared = {
      channels: await sharedAmong(liveIds),
      movies: await sharedAmong(onDemandIds),
      series: new Set<unknown>(),
    };
    // Only the whole list shows which numbers of the provider stand for several streams.
    for (const part of kept)
      if (part.address && shared[part.kind].has(part.id)) part.id = stableNumber(part.address);
    return { kept, size, encoding };
  }
}

/** The addresses that have arrived whole. */
const streamsIn = (beginning: string) =>
  beginning
    .slice(0, beginning.lastIndexOf('\n') + 1)
    .split('\n')
    .flatMap((line) => (/^\s*[^#\s]/.test(line) ? splitStreamAddress(line.trim()).address : []));

async function sharedAmong(ids: EntryIds) {
  const shared = new Set<unknown>();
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
