import { mainTitleOf } from '#text/main_title.ts';
import { foldedTitleKey, isOtherName, titleLookupKey, wholeTitleKey } from '#text/title_keys.ts';
import { readTitleName, type TitleName } from '#text/title_names.ts';
import { readTitlePart } from '#text/title_parts.ts';
import { parseTitleYear, parseYearLoose } from '#text/title_years.ts';
import { provesTranslation, type TranslatedTitle } from '#text/translated_titles.ts';
import { type CatalogueTitle, nameOfTitle } from '../stores/title_index.ts';

/** What is known of a title that the playlist is searched for. */
export interface TitleQuery {
  readonly tmdbId?: number | null | undefined;
  readonly title?: string | null | undefined;
  readonly originalTitle?: string | null | undefined;
  /** The `titleLookupKey` of each title, when the caller has them already. */
  readonly titleKey?: string | undefined;
  readonly originalTitleKey?: string | undefined;
  readonly year?: number | null | undefined;
  /** What it is called in other languages. */
  readonly translations?: readonly KeyedTranslation[] | undefined;
}

export interface KeyedTranslation extends TranslatedTitle {
  /** The title's `titleLookupKey`. */
  readonly key: string;
  /** TMDB knows no other title of that name. */
  readonly isUnique?: boolean;
}

export interface TitleMatch<Title> {
  readonly entry: Title;
  readonly method: 'tmdb' | 'title';
}

/** All lookups return the best title first. */
export interface TitleLookups<Title> {
  byTmdbId(tmdbId: number): readonly Title[];
  /** Whether all entries with that id are one title. Providers also give it to sequels and remakes. */
  isOneTitle(tmdbId: number): boolean;
  /** The id that the list names, else the one that was found, unless that is a guess. */
  sureTmdbIdOf(title: Title): number | null;
  byTitleKey(key: string): readonly Title[];
  /** Finds titles with a subtitle by what stands in front of it. */
  byMainTitleKey(key: string): readonly Title[];
  /** The languages of a title's versions. */
  languagesOf(title: Title): readonly string[];
}

export const tmdbIdsConflict = (a: number | null | undefined, b: number | null | undefined) =>
  Boolean(a && b && a !== b);

/**
 * Finds a title by its TMDB id, or else by its names and year. Entries that `isOffered`
 * rejects are never returned.
 */
export function findTitleMatch<Title extends CatalogueTitle>(
  lookups: TitleLookups<Title>,
  query: TitleQuery,
  isOffered: (entry: Title) => boolean = () => true,
): TitleMatch<Title> | null {
  const { title, originalTitle, year, tmdbId, translations = [] } = query;
  const byId = tmdbId ? lookups.byTmdbId(tmdbId) : [];
  if (byId.length > 0) {
    const isOne = byId.length === 1 || lookups.isOneTitle(tmdbId!);
    const meant = isOne ? byId : editionsMeant(byId, query);
    const entry = meant.length > 0 ? meant.find(isOffered) : meantEntry(byId, query, isOffered);
    return entry ? { entry, method: 'tmdb' } : null;
  }
  const titleKey = query.titleKey ?? titleLookupKey(title);
  const originalTitleKey = query.originalTitleKey ?? titleLookupKey(originalTitle);
  const isPossible = (entry: Title, wanted: string) =>
    !tmdbIdsConflict(lookups.sureTmdbIdOf(entry), tmdbId) && hasNumbersOf(entry, wanted, year);

  /** What is known to be a name of the title. Few entries have brackets, so it is computed when one does. */
  let names: readonly string[] | undefined;
  const hasOnlyOtherNames = (entry: Title) => {
    const { addition } = readTitleName(nameOfTitle(entry));
    if (addition === null) return true;
    const translated = translations.map((name) => name.key);
    names ??= [wholeTitleKey(title), wholeTitleKey(originalTitle), titleKey, originalTitleKey, ...translated];
    return isOtherName(addition, names);
  };

  const withKey = (key: string, wanted: string, isProven = (_: Title, _ownYear: number | null) => true) => {
    const namesakes = lookups.byTitleKey(key).filter((entry) => isPossible(entry, wanted));
    const years = namesakes.map((entry) => releaseYearOf(entry, wanted));
    const fits = (entry: Title, own: number | null) => {
      const isFitting = isOfYear(entry, wanted, year, own);
      if (isFitting !== null) return isFitting;
      if (!hasOnlyOtherNames(entry)) return false;
      if (own === null) return true;
      // Without a year to compare, a title that shows one, or that has a remake, is too uncertain.
      return (
        !showsYear(entry, wanted) && years.every((other) => other === null || Math.abs(other - own) <= 1)
      );
    };
    const found = namesakes.filter(
      (entry, at) => fits(entry, years[at]!) && isProven(entry, years[at]!) && isOffered(entry),
    );
    const [best] = found;
    if (!best || found.length === 1 || releaseYearOf(best, wanted) !== null) return best;
    // "Fall" and "The Fall" are two films, and without a year only the article tells which one is meant.
    const folded = foldedTitleKey(wanted);
    return found.find((entry) => foldedTitleKey(nameOfTitle(entry)) === folded) ?? best;
  };

  const withTranslation = () => {
    if (typeof year !== 'number') return;
    for (const { language, title: translated, key, isUnique } of translations) {
      const entry = withKey(
        key,
        translated,
        (candidate, ownYear) =>
          isUnique || provesTranslation(lookups.languagesOf(candidate), ownYear !== null, language),
      );
      if (entry) return entry;
    }
    return;
  };

  /** Takes "Dune: Part One" for the "Dune" of the same year, unless another title could be meant as well. */
  const withOtherSubtitle = () => {
    if (typeof year !== 'number' || !title) return;
    const namesakes = [
      ...lookups.byMainTitleKey(titleKey),
      ...lookups.byTitleKey(titleLookupKey(mainTitleOf(title))),
    ].filter((entry) => isPossible(entry, title) && releaseYearOf(entry, title) === year);
    const names = new Set(namesakes.map((entry) => titleLookupKey(nameOfTitle(entry))));
    return names.size === 1 ? namesakes.find(isOffered) : undefined;
  };

  const editions = editionsMeant(lookups.byTitleKey(titleKey), query).filter((entry) =>
    isPossible(entry, title ?? titleKey),
  );
  if (editions.length > 0) {
    const entry = editions.find(isOffered);
    return entry ? { entry, method: 'title' } : null;
  }
  const entry =
    withKey(titleKey, title ?? titleKey) ??
    withKey(originalTitleKey, originalTitle ?? title ?? originalTitleKey) ??
    withTranslation() ??
    withOtherSubtitle();
  return entry ? { entry, method: 'title' } : null;
}

/**
 * Of a yearly show, the edition that is meant: its name has that very year. The provider's date is that of the first one.
 * One year, which only some of a series' entries name, tells none apart.
 */
function editionsMeant<Title extends CatalogueTitle>(
  entries: readonly Title[],
  { title, titleKey, year }: TitleQuery,
): readonly Title[] {
  if (entries.length < 2 || entries[0]!.kind !== 'series') return [];
  const years = entries.map(({ rawName }) => parseTitleYear(rawName));
  if (new Set(years.filter((named) => named !== null)).size < 2) return [];
  const wanted = parseTitleYear(title) ?? year ?? undefined;
  const key = titleKey ?? titleLookupKey(title);
  return entries.filter((entry, at) => years[at] === wanted && titleLookupKey(nameOfTitle(entry)) === key);
}

/** Of the entries of several titles with one TMDB id, the best of the title that is meant. */
function meantEntry<Title extends CatalogueTitle>(
  entries: readonly Title[],
  query: TitleQuery,
  isOffered: (entry: Title) => boolean,
): Title | undefined {
  const { title, originalTitle, year, translations = [] } = query;
  const keys = [title, originalTitle].map(titleLookupKey);
  keys.push(...translations.map(({ key }) => key));
  const isOfItsYear = (entry: Title) => isOfYear(entry, title ?? '', year);
  const rules = [
    (entry: Title) => isOfItsYear(entry) !== false && keys.includes(titleLookupKey(nameOfTitle(entry))),
    (entry: Title) => isOfItsYear(entry) === true,
    (entry: Title) => isDescribed(entry, query),
  ];
  for (const isMeant of rules) {
    const entry = entries.find((each) => isOffered(each) && isMeant(each));
    // Where the viewer hides the title, another part of its series is no substitute.
    if (entry || entries.some(isMeant)) return entry;
  }
  return entries.find(isOffered);
}

/**
 * Whether film data describes this one of several titles with its id, rather than another part of a series or a
 * remake. Seasons are described by that of their series.
 */
export function isDescribed(entry: CatalogueTitle, { title, year }: TitleQuery) {
  const name = readTitleName(entry.rawName ?? entry.name);
  if (name.season !== null) return true;
  if (isOfYear(entry, title ?? '', year) === false) return false;
  const partOf = (read: TitleName) => readTitlePart(read).number ?? 1;
  return partOf(name) === partOf(readTitleName(title ?? ''));
}

const YEARS = /(?<!\d)(?:19|20)\d\d(?!\d)/g;

/** Keys drop years, so "Blade Runner" and "Blade Runner 2049" share one. */
export function hasNumbersOf(entry: CatalogueTitle, wanted: string, year: number | null | undefined) {
  const name = entry.rawName ?? entry.name;
  const isPartOfTitle = (number: string) =>
    Number(number) !== year && Number(number) !== parseTitleYear(wanted);
  return (wanted.match(YEARS) ?? []).every((number) => name.includes(number) || !isPartOfTitle(number));
}

/** A number that the wanted title contains, as "1917" does, is not a release year. */
const yearBeyond = (name: string, wanted: string) =>
  parseYearLoose(name.replace(YEARS, (number) => (wanted.includes(number) ? '' : number)));

export function releaseYearOf(entry: CatalogueTitle, wanted: string) {
  if (entry.kind === 'series' && entry.releaseDate) return parseYearLoose(entry.releaseDate);
  const name = entry.rawName ?? entry.name;
  return parseTitleYear(name) ?? yearBeyond(name, wanted);
}

/**
 * Whether an entry is about as old as the wanted title, or null if one of the years is unknown. Of a yearly show, the
 * provider may send the date of the first edition, and the name says which one it is.
 */
export function isOfYear(
  entry: CatalogueTitle,
  wanted: string,
  year: number | null | undefined,
  own = releaseYearOf(entry, wanted),
) {
  if (own === null || typeof year !== 'number') return null;
  return Math.abs(own - year) <= 1 || parseTitleYear(entry.rawName) === year;
}

export const itemYear = (item: CatalogueTitle) =>
  parseTitleYear(item.rawName) ?? (item.kind === 'series' ? parseYearLoose(item.releaseDate) : null);

const showsYear = (entry: CatalogueTitle, wanted: string) =>
  (entry.kind === 'series' && Boolean(entry.releaseDate)) || yearBeyond(nameOfTitle(entry), wanted) !== null;
