import { foldedName, foldedNamesOf, mayBe } from '#text/identify_title.ts';
import { versionLanguages } from '#text/language_rank.ts';
import { LargeMap } from '#text/large_map.ts';
import { qualityRank } from '#text/quality_labels.ts';
import { isOtherName, wholeTitleKey } from '#text/title_keys.ts';
import { readTitleName, type TitleName } from '#text/title_names.ts';
import { languagesToSearch, provesTranslation } from '#text/translated_titles.ts';
import type { Kind, Summary } from '../film_data/film_records.ts';
import type { FiledTitle } from './own_title.ts';

export interface Version extends FiledTitle {
  matchType: 'tmdb' | 'title';
  quality: string;
  qualityScore: number;
}

/** The films and series of one playlist, indexed by TMDB id and by name. */
export class PlaylistTitles {
  size = 0;
  readonly #byTmdbId = new LargeMap<FiledTitle[]>();
  readonly #byName = new LargeMap<FiledTitle[]>();
  readonly #byStreamId = new LargeMap<FiledTitle>();
  readonly #inLanguage = new Map<string, number>();

  /**
   * `read` is what the entry's name says, if the caller knows it already. Returns all entries that are
   * called like it, to which later ones are added. Those for adults are among them, but no title finds them.
   */
  add(entry: FiledTitle, read = readTitleName(entry.name)): readonly FiledTitle[] {
    const { kind, tmdbId, streamId } = entry;
    this.size++;
    if (!isForAdults(entry)) {
      if (streamId) this.#byStreamId.set(`${kind}:${streamId}`, entry);
      if (tmdbId) addUnder(this.#byTmdbId, `${kind}:${tmdbId}`, entry);
      else
        for (const language of versionLanguages(entry, read))
          this.#inLanguage.set(language, (this.#inLanguage.get(language) ?? 0) + 1);
    }
    const [namesakes = [entry]] = [...foldedNamesOf(read)]
      .filter(Boolean)
      .map((folded) => addUnder(this.#byName, `${kind}/${folded}`, entry));
    return namesakes;
  }

  /** The entries with this name, except those for adults. */
  called(name: string): readonly FiledTitle[] {
    const folded = foldedName(name);
    const called = folded ? KINDS.flatMap((kind) => this.#byName.get(`${kind}/${folded}`) ?? []) : [];
    return called.filter((entry) => !isForAdults(entry));
  }

  get languages() {
    return languagesToSearch(this.#inLanguage, this.size);
  }

  byStreamId(kind: Kind, streamId: string) {
    return this.#byStreamId.get(`${kind}:${streamId}`);
  }

  hasTmdbId(kind: Kind, tmdbId: number) {
    return this.#byTmdbId.has(`${kind}:${tmdbId}`);
  }

  /**
   * Best quality first. Entries without a TMDB id match by name, unless their year differs by more than one.
   */
  versionsOf(wanted: Summary): Version[] {
    const { kind, tmdbId, title, originalTitle = title, translations = [] } = wanted;
    const isSameFilm = ({ addition, year }: TitleName) =>
      addition === null ||
      Boolean(year && wanted.year) ||
      isOtherName(
        addition,
        [title, originalTitle, ...translations.map((name) => name.title)].map(wholeTitleKey),
      );
    const called = (
      name: string,
      isProven: (entry: FiledTitle, year: number | null) => boolean = () => true,
    ) =>
      (this.#byName.get(`${kind}/${foldedName(name)}`) ?? []).filter((entry) => {
        if (entry.tmdbId || isForAdults(entry)) return false;
        const read = readTitleName(entry.name);
        return mayBe(wanted, read) && isSameFilm(read) && isProven(entry, read.year);
      });
    const translated = translations.flatMap(({ language, title: name }) =>
      called(name, (entry, year) =>
        provesTranslation(versionLanguages(entry), Boolean(year && wanted.year), language),
      ),
    );
    const withId = this.#byTmdbId.get(`${kind}:${tmdbId}`) ?? [];
    return [...new Set([...withId, ...called(title), ...called(originalTitle), ...translated])]
      .map((entry): Version => {
        const { quality } = readTitleName(entry.name);
        return {
          ...entry,
          matchType: entry.tmdbId ? 'tmdb' : 'title',
          quality: quality ?? 'SD',
          qualityScore: quality === null ? 0 : qualityRank(quality) * 20,
        };
      })
      .sort((a, b) => b.qualityScore - a.qualityScore);
  }
}

const KINDS = ['movie', 'tv'] as const;

const isForAdults = ({ isAdult, filing }: FiledTitle) => isAdult || filing?.isAdult;

function addUnder(index: LargeMap<FiledTitle[]>, key: string, entry: FiledTitle) {
  const known = index.get(key);
  known?.push(entry);
  if (known) return known;
  // An empty array would reserve room for 17 entries with the first one, which is 20 MB for a long list.
  const entries = [entry];
  index.set(key, entries);
  return entries;
}
