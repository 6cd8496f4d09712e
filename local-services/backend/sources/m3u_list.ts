import { findClearEpisodeMark, findEpisodeMark, splitEpisodeNumber } from '#text/episode_names.ts';
import { ask } from './ask.ts';
import {
  type ListedTitle,
  type Source,
  type SourceAddress,
  type SourceState,
  UNREACHABLE,
} from './source.ts';

const CHECK_MS = 15_000;
const LIST_MS = 120_000;
const FIRST_CHARACTERS = 8192;

interface M3uEntry {
  kind: 'channels' | 'movies' | 'series';
  name: string;
  /** The whole "#EXTINF" line. */
  info: string;
  address: string;
}

export class M3uList implements Source {
  readonly #address: string;

  constructor({ url }: Omit<SourceAddress, 'type'>) {
    this.#address = url;
  }

  async check(): Promise<SourceState> {
    const response = await ask(this.#address, CHECK_MS);
    if (!response) return UNREACHABLE;
    let start = '';
    try {
      for await (const piece of textOfBody(response)) {
        start += piece;
        if (start.length >= FIRST_CHARACTERS || start.includes('#EXTINF')) break;
      }
    } catch {
      return UNREACHABLE; // it broke off, or came too slowly
    }
    // A list that ends without an entry is none.
    const hasMore = start.length >= FIRST_CHARACTERS && start.includes('#EXTM3U');
    if (hasMore || start.includes('#EXTINF')) return { status: 'ONLINE' };
    return { status: 'OFFLINE', statusReason: 'no_playlist', message: 'PLAYLIST_NOT_A_LIST' };
  }

  async count() {
    const counts = { channels: 0, movies: 0, series: 0 };
    if (!(await this.readEntries(({ kind }) => counts[kind]++))) return {};
    return { channelCount: counts.channels, movieCount: counts.movies, seriesCount: counts.series };
  }

  /** Streams the list's entries; a series is reported once, at its first episode. Returns false without a response. */
  async readEntries(onEntry: (entry: M3uEntry) => void) {
    const response = await ask(this.#address, LIST_MS);
    if (!response) return false;
    for await (const entries of entriesOf(response)) for (const entry of entries) onEntry(entry);
    return true;
  }

  async *titles() {
    const response = await ask(this.#address, LIST_MS);
    if (!response) throw new Error('The provider does not answer');
    const numbered = new Map<string, ListedTitle>();
    const readTitle = ({ kind, name, address }: M3uEntry): ListedTitle[] => {
      if (kind !== 'movies') return kind === 'series' ? [{ kind: 'tv', name }] : [];
      // Devices use the number in an address as the stream id, unless several streams share it.
      const streamId = /\/(\d+)\.\w+$/.exec(address)?.[1];
      const film: ListedTitle = { kind: 'movie', name, streamId, address };
      const earlier = streamId && numbered.get(streamId);
      if (earlier && earlier.address !== address) earlier.streamId = film.streamId = undefined;
      else if (streamId) numbered.set(streamId, film);
      return [film];
    };
    for await (const entries of entriesOf(response)) yield entries.flatMap(readTitle);
  }
}

async function* entriesOf(response: Response) {
  const series = new Set<string>();
  /** "Room 104" is a title, unless there is a "Room 105". */
  const numbered = new Map<string, M3uEntry>();
  let [info, rest] = ['', ''];
  const firstOf = (entry: M3uEntry): M3uEntry[] => {
    if (series.has(entry.name)) return [];
    series.add(entry.name);
    return [entry];
  };
  const readLine = (text: string): M3uEntry[] => {
    const address = text.trim();
    if (address.startsWith('#EXTINF')) info = address;
    if (address === '' || address.startsWith('#')) return [];
    // The name follows the first comma after the attributes, and may contain commas itself.
    const name = info.replace(/^(?:[^,"]|"[^"]*")*,/, '').trim();
    const isSeries = address.includes('/series/');
    const mark = isSeries ? findEpisodeMark(name) : findClearEpisodeMark(name);
    if (!isSeries && !mark) {
      const isFilm = address.includes('/movie/') || /\.(mkv|mp4|avi)$/i.test(address);
      return [{ kind: isFilm ? 'movies' : 'channels', name, info, address }];
    }
    const entry = { kind: 'series', info, address } as const;
    if (mark) return firstOf({ ...entry, name: name.slice(0, mark.start).replace(/[\s:|–-]+$/, '') || name });
    const split = splitEpisodeNumber(name);
    if (!split) return firstOf({ ...entry, name });
    const isAlone = !numbered.has(split.series);
    numbered.set(split.series, { ...entry, name: isAlone ? name : split.series });
    return [];
  };
  for await (const piece of textOfBody(response)) {
    const lines = (rest + piece).split('\n');
    rest = lines.pop()!;
    yield lines.flatMap(readLine);
  }
  yield readLine(rest);
  yield [...numbered.values()].flatMap(firstOf);
}

const textOfBody = (response: Response) => response.body!.pipeThrough(new TextDecoderStream());
