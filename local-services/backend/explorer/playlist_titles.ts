import { qualityOf } from '../channel_key.ts';
import type { Kind, Summary } from '../film_data/film_records.ts';
import type { ListedTitle } from '../sources/source.ts';

const LANGUAGE_MARK =
  /^(?:\s*(?:\|[^|]{1,12}\||\[[^\]]{1,12}\]|(?:[A-Z]{2}|4K|MULTI|VOSTFR)\s*[|:-](?=\s)))+/;
const TRAILING_TAGS =
  /(?:[\s|-]+(?:4k|uhd|fhd|hd|sd|hdr\d*|\d{3,4}p|hevc|[hx]\.?26[45]|multi|vostfr|vf|vo|3d))+\s*$/i;
const YEAR = /[([]((?:19|20)\d\d)[)\]]|\s[-|]\s*((?:19|20)\d\d)\s*$/;

const fold = (text: string) =>
  text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '');

/** Takes the provider's marks off a name: "FR - Dune (2021) 4K" is "Dune" of 2021. */
export function readProviderName(name: string) {
  // The cut bounds the patterns' work on hostile names.
  const bare = name
    .slice(0, 200)
    .replace(LANGUAGE_MARK, '')
    .replace(/\[(?!\d{4}\])[^\]]*\]/g, '')
    .replace(TRAILING_TAGS, '');
  const year = YEAR.exec(bare);
  const title = bare
    .replace(YEAR, '')
    .replace(/\([^)]*\)/g, '')
    .replace(TRAILING_TAGS, '')
    .trim();
  return { title, year: year ? Number(year[1] ?? year[2]) : undefined };
}

export interface Version extends ListedTitle {
  matchType: 'tmdb' | 'title';
  quality: string;
  qualityScore: number;
}

/** The films and series of one playlist, indexed by TMDB id and by name. */
export class PlaylistTitles {
  size = 0;
  readonly #byTitle = new Map<string, ListedTitle[]>();
  readonly #byStreamId = new Map<string, ListedTitle>();

  add(entry: ListedTitle) {
    this.size++;
    const name = entry.tmdbId ? '' : fold(readProviderName(entry.name).title);
    const key = entry.tmdbId ? `${entry.kind}:${entry.tmdbId}` : `${entry.kind}/${name}`;
    if (entry.streamId) this.#byStreamId.set(`${entry.kind}:${entry.streamId}`, entry);
    if (!entry.tmdbId && !name) return;
    const others = this.#byTitle.get(key);
    if (others) others.push(entry);
    else this.#byTitle.set(key, [entry]);
  }

  byStreamId(kind: Kind, streamId: string) {
    return this.#byStreamId.get(`${kind}:${streamId}`);
  }

  hasTmdbId(kind: Kind, tmdbId: number) {
    return this.#byTitle.has(`${kind}:${tmdbId}`);
  }

  /** Best quality first. Entries without a TMDB id match by name, unless their year differs by more than one. */
  versionsOf({ kind, tmdbId, title, originalTitle = title, year }: Summary): Version[] {
    const named = [...new Set([fold(title), fold(originalTitle)])]
      .flatMap((name) => this.#byTitle.get(`${kind}/${name}`) ?? [])
      .filter(({ name }) => {
        const listedYear = readProviderName(name).year;
        return !listedYear || !year || Math.abs(listedYear - year) <= 1;
      });
    return [...(this.#byTitle.get(`${kind}:${tmdbId}`) ?? []), ...named]
      .map((entry): Version => {
        const { label, rank } = qualityOf(entry.name);
        return {
          ...entry,
          matchType: entry.tmdbId ? 'tmdb' : 'title',
          quality: label || 'SD',
          qualityScore: rank * 20,
        };
      })
      .sort((a, b) => b.qualityScore - a.qualityScore);
  }
}

export const isSameName = (one: string, other = '') => fold(one) === fold(other);
