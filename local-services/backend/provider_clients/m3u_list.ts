import { categoryLanguage } from '#text/category_names.ts';
import { EntryIds, idOfCategory, idOfSeries } from '#text/m3u/entry_ids.ts';
import { type EpisodeEntry, entryKind } from '#text/m3u/entry_kind.ts';
import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import { guideAddresses, type M3uEntry, m3uParse } from '#text/m3u/m3u_entries.ts';
import { readPlaylistText } from '#text/m3u/playlist_text.ts';
import { splitStreamAddress } from '#text/m3u/stream_address.ts';
import { isRefusal } from '#text/provider_agents.ts';
import { stableNumber } from '#text/stable_number.ts';
import { askWithStatus, textOf } from './ask.ts';
import { downloadList, isDownloaded } from './list_downloads.ts';
import {
  type ListCounts,
  type ListedTitle,
  NO_LIST,
  type ProviderAddress,
  type ProviderClient,
  type ProviderState,
  pictureAddress,
  REFUSED,
  UNREACHABLE,
} from './provider_client.ts';

const CHECK_MS = 15_000;
const FIRST_CHARACTERS = 8192;
const TITLES_AT_ONCE = 1000;
const ARCHIVE_DAYS = /\b(?:catchup-days|tvg-rec|timeshift)="(\d+)"/;

/** A channel, film or series of a playlist. */
export interface ListEntry {
  kind: 'channels' | 'movies' | 'series';
  /** Devices know the entry by the same id. */
  id: number;
  name: string;
  group: string;
  logo: string;
  guideId: string;
  /** Of a series, the address of an episode. */
  address: string;
  /** As whom players have to open the address, if the list says so. */
  userAgent: string | undefined;
  /** For how long a channel's programmes can be replayed. */
  archiveDays: number;
}
type Identified = Pick<ListEntry, 'kind' | 'id' | 'address'>;

export class M3uList implements ProviderClient {
  readonly #address: string;
  readonly #signal: AbortSignal | undefined;

  constructor({ url }: Omit<ProviderAddress, 'type'>, signal?: AbortSignal) {
    this.#address = url;
    this.#signal = signal;
  }

  async check(): Promise<ProviderState> {
    const { status = 0, body: list } = await this.#open();
    if (!list) return status === 401 || isRefusal(status) ? REFUSED : UNREACHABLE;
    let start = '';
    try {
      for await (const piece of textOf(list)) {
        start += piece;
        if (start.length >= FIRST_CHARACTERS || start.includes('#EXTINF')) break;
      }
    } catch {
      return UNREACHABLE; // it broke off, or came too slowly
    }
    // A list that ends without an entry is none.
    const hasMore = start.length >= FIRST_CHARACTERS && start.includes('#EXTM3U');
    if (hasMore || start.includes('#EXTINF')) return { status: 'ONLINE' };
    return NO_LIST;
  }

  /** Returns undefined without a response. */
  async channels() {
    const channels: ListEntry[] = [];
    const list = await this.read((entry) => {
      if (entry.kind === 'channels') channels.push(entry);
    });
    return list && channels.map((channel) => list.withFinalId(channel));
  }

  /** Reads the first line, in which some lists name guides. Returns undefined when no list responds. */
  async guides() {
    const isHere = isDownloaded(this.#address);
    const body = isHere ? await downloadList(this.#address) : (await this.#open()).body;
    if (!body) return undefined;
    let start = '';
    for await (const piece of textOf(body)) {
      start += piece;
      if (start.length >= FIRST_CHARACTERS || /\S.*\n/.test(start)) break;
    }
    const firstLine = start.trimStart().replace(/[\r\n].*/s, '');
    const isWebPage = firstLine.startsWith('<');
    return isWebPage ? undefined : guideAddresses(firstLine);
  }

  async *titles(options?: { isNew: boolean }): AsyncGenerator<ListedTitle[], ListCounts> {
    const titles: (Identified & Pick<ListEntry, 'name' | 'group' | 'logo'>)[] = [];
    let channelCount = 0;
    const list = await this.read(({ kind, id, name, group, logo, address }) => {
      if (kind === 'channels') channelCount++;
      else titles.push({ kind, id, name, group, logo, address });
    }, options);
    if (!list) throw new Error('The provider does not answer');
    const seriesCount = titles.filter(({ kind }) => kind === 'series').length;
    const groups = new Map<string, ReturnType<typeof readGroup>>();
    const read = (group: string) => {
      const known = groups.get(group) ?? readGroup(group);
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
      await new Promise(setImmediate);
    }
    return { channelCount, movieCount: titles.length - seriesCount, seriesCount };
  }

  /**
   * Passes on the list's entries; a series is reported once. Only the whole list shows which numbers of the
   * provider stand for several streams, so an entry's id is certain when `withFinalId` has seen it. Returns
   * undefined without a response, and throws when the list does not arrive whole or has no entry. It may be
   * some minutes old, unless it has to be new.
   */
  async read(onEntry: (entry: ListEntry) => void, options?: { isNew: boolean }) {
    const series = new SeriesNames();
    let hasEntries = false;
    const [liveIds, onDemandIds] = [new EntryIds(), new EntryIds()];
    try {
      const body = await downloadList(this.#address, options);
      if (!body) return undefined;
      for await (const entries of m3uParse(readPlaylistText(body)))
        for (const entry of entries) {
          hasEntries = true;
          const kind = entryKind(entry);
          if (kind.kind === 'live') onEntry(described('channels', liveIds.idOf(entry.address), entry));
          else {
            const id = onDemandIds.idOf(entry.address);
            if (kind.kind === 'film') onEntry(described('movies', id, entry));
            else series.add(kind, entry, onEntry);
          }
        }
    } catch (cause) {
      throw new Error('The provider broke off its list', { cause });
    }
    // Servers say so of accounts that have run out, too.
    if (!hasEntries) throw new Error('The provider sent no list');
    series.end(onEntry);
    const shared = { channels: liveIds.findShared(), movies: onDemandIds.findShared(), series: new Set() };
    return {
      withFinalId: <Entry extends Identified>(entry: Entry): Entry =>
        shared[entry.kind].has(entry.id) ? { ...entry, id: stableNumber(entry.address) } : entry,
    };
  }

  #open() {
    return askWithStatus(this.#address, { timeoutMs: CHECK_MS, signal: this.#signal });
  }
}

function readGroup(group: string) {
  const categories = categoriesOfGroup(group);
  const language = categories.map(categoryLanguage).find((each) => each !== null);
  return { categories, categoryIds: categories.map(idOfCategory), categoryLanguage: language ?? undefined };
}

const described = (
  kind: ListEntry['kind'],
  id: number,
  { name, group, logo, guideId, address, facts }: M3uEntry,
): ListEntry => ({
  kind,
  id,
  name: name.toString(),
  group,
  logo: logo.toString(),
  guideId: guideId.toString(),
  address: address.text.toString(),
  userAgent:
    (address.line !== address.text && splitStreamAddress(address.line.toString()).userAgent) || undefined,
  archiveDays: kind === 'channels' ? Number(ARCHIVE_DAYS.exec(facts.toString())?.[1] ?? 0) : 0,
});

/** Recognises the episodes of one series. */
class SeriesNames {
  readonly #known = new Set<number>();
  /** "Room 104" is a title, unless there is a "Room 105". */
  readonly #numbered = new Map<number, { series: string; entries: ListEntry[] }>();

  add({ series, numbered }: EpisodeEntry, entry: M3uEntry, onSeries: (series: ListEntry) => void) {
    if (!numbered) return this.#report(series, () => described('series', 0, entry), entry.group, onSeries);
    const id = idOfSeries(numbered.series, entry.group);
    const alike = this.#numbered.get(id) ?? { series: numbered.series, entries: [] };
    this.#numbered.set(id, alike);
    // The second one proves the series, and the others add nothing.
    if (alike.entries.length < 2) alike.entries.push(described('series', 0, entry));
  }

  end(onSeries: (series: ListEntry) => void) {
    for (const { series, entries } of this.#numbered.values()) {
      const [first, second] = entries;
      this.#report(second ? series : first!.name, () => first!, first!.group, onSeries);
    }
  }

  #report(name: string, describe: () => ListEntry, group: string, onSeries: (series: ListEntry) => void) {
    const id = idOfSeries(name, group);
    if (this.#known.has(id)) return;
    this.#known.add(id);
    onSeries({ ...describe(), id, name });
  }
}
