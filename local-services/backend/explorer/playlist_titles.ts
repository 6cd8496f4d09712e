import { foldedName, foldedNamesOf, mayBe } from '#text/identify_title.ts';
import { versionLanguages } from '#text/language_rank.ts';
import { LargeMap } from '#text/large_map.ts';
import { qualityRank } from '#text/quality_labels.ts';
import { isOtherName, wholeTitleKey } from '#text/title_keys.ts';
import { readTitleName, type TitleName } from '#text/title_names.ts';
import { languagesToSearch, provesTranslation } from '#text/translated_titles.ts';
import type { Kind, Summary } from '../film_data/film_records.ts';
import type { ListedTitle } from '../provider_clients/provider_client.ts';

export interface Version extends ListedTitle {
  matchType: 'tmdb' | 'title';
  quality: string;
  qualityScore: number;
}

/** The films and series of one playlist, indexed by TMDB id and by name. */
export class PlaylistTitles {
  size = 0;
  readonly #byTitle = new LargeMap<ListedTitle[]>();
  readonly #byStreamId = new LargeMap<ListedTitle>();
  readonly #inLanguage = new Map<string, number>();

  /**
   * `read` is what the entry's name says, if the caller knows it already. Returns all entries that are
   * called like it, to which later ones are added.
   */
  add(entry: ListedTitle, read?: TitleName): readonly ListedTitle[] {
    this.size++;
    if (entry.streamId) this.#byStreamId.set(`${entry.kind}:${entry.streamId}`, entry);
    if (entry.tmdbId) return this.#addUnder(`${entry.kind}:${entry.tmdbId}`, entry);
    const name = read ?? readTitleName(entry.name);
    for (const language of versionLanguages(entry, name))
      this.#inLanguage.set(language, (this.#inLanguage.get(language) ?? 0) + 1);
    const [namesakes = [entry]] = [...foldedNamesOf(name)]
      .filter(Boolean)
      .map((folded) => this.#addUnder(`${entry.kind}/${folded}`, entry));
    return namesakes;
  }

  #addUnder(key: string, entry: ListedTitle) {
    const entries = this.#byTitle.get(key) ?? [];
    if (entries.length === 0) this.#byTitle.set(key, entries);
    entries.push(entry);
    return entries;
  }

  get languages() {
    return languagesToSearch(this.#inLanguage, this.size);
  }

  byStreamId(kind: Kind, streamId: string) {
    return this.#byStreamId.get(`${kind}:${streamId}`);
  }

  hasTmdbId(kind: Kind, tmdbId: number) {
    return this.#byTitle.has(`${kind}:${tmdbId}`);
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
      isProven: (entry: ListedTitle, year: number | null) => boolean = () => true,
    ) =>
      (this.#byTitle.get(`${kind}/${foldedName(name)}`) ?? []).filter((entry) => {
        const read = readTitleName(entry.name);
        return mayBe(wanted, read) && isSameFilm(read) && isProven(entry, read.year);
      });
    const translated = translations.flatMap(({ language, title: name }) =>
      called(name, (entry, year) =>
        provesTranslation(versionLanguages(entry), Boolean(year && wanted.year), language),
      ),
    );
    const withId = this.#byTitle.get(`${kind}:${tmdbId}`) ?? [];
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
