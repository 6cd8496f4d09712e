import type { EpisodeEntry } from '#text/m3u/entry_kind.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import { guideAddresses, guideShift, type M3uEntry } from '#text/m3u/m3u_entries.ts';
import { type StreamAddress, splitStreamAddress } from '#text/m3u/stream_address.ts';

const NO_GUIDES: readonly string[] = [];
const GUIDE_NAME = /\btvg-name="([^"]*)"/;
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
  /** What its guide calls a channel, if the list says so. */
  guideName: string;
  /** The addresses of guides that the entry itself names. */
  guides: readonly string[];
  /** Of a series, the address of an episode. */
  address: string;
  /** With which players have to open the address, if the list says so. */
  headers: Readonly<Record<string, string>> | undefined;
  /** For how long a channel's programmes can be replayed. */
  archiveDays: number;
  /** In hours: see `guideShift`. */
  guideShift: number | null;
}

function sentOf({ text, line, hasMore }: StreamAddress) {
  return hasMore ? splitStreamAddress(line.toString()) : { address: text.toString(), headers: undefined };
}

export function described(
  kind: ListEntry['kind'],
  id: number,
  { name, group, logo, guideId, address, facts }: M3uEntry,
): ListEntry {
  const line = kind === 'channels' ? facts.toString() : '';
  return {
    kind,
    id,
    name: name.toString(),
    group,
    logo: logo.toString(),
    guideId: guideId.toString(),
    // Some lists write "One_HD", because names in quotes were once a problem.
    guideName: (GUIDE_NAME.exec(line)?.[1] ?? '').replaceAll('_', ' '),
    guides: line.includes('tvg-url=') ? guideAddresses(line) : NO_GUIDES,
    ...sentOf(address),
    archiveDays: Number(ARCHIVE_DAYS.exec(line)?.[1] ?? 0),
    guideShift: guideShift(line),
  };
}

/** Recognises the episodes of one series. */
export class SeriesNames {
  readonly #known = new Set<number>();
  /** "Room 104" is a title, unless there is a "Room 105". */
  readonly #numbered = new Map<number, { series: string; entries: ListEntry[] }>();

  constructor(private readonly encoding: ListEncoding) {}

  add({ series, numbered }: EpisodeEntry, entry: M3uEntry, onSeries: (series: ListEntry) => void) {
    if (!numbered) return this.#report(series, () => described('series', 0, entry), entry.group, onSeries);
    const id = this.encoding.idOfSeries(numbered.series, entry.group);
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
    const id = this.encoding.idOfSeries(name, group);
    if (this.#known.has(id)) return;
    this.#known.add(id);
    onSeries({ ...describe(), id, name });
  }
}
