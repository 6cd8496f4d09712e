import { findClearEpisodeMark } from './episode_names.ts';
import { mainTitleOf } from './main_title.ts';
import { COUNTRY_WORDS } from './name_marks.ts';
import { rememberWords } from './remembered_words.ts';
import { isSavedTitle, listedNameKeys, titleLookupKey } from './title_keys.ts';
import { ownMarkOf, readTitleName, withOwnMark } from './title_names.ts';
import { readTitlePart } from './title_parts.ts';
import { pairYears, parseYearLoose } from './title_years.ts';

/** A film or a series by its names: an entry of a list as it is, or what was saved of one. */
export interface ComparableTitle {
  /** "movie" for films. Whatever else it is belongs to a series. */
  readonly kind: string;
  readonly name: string;
  /** What the provider calls it, if `name` is tidied. */
  readonly rawName?: string | null | undefined;
  /** The same for each version. */
  readonly rawNames?: readonly string[];
  /** Counts where the names say no year, like the date. */
  readonly year?: number | null | undefined;
  readonly releaseDate?: string | null | undefined;
}
interface WithTmdbId extends ComparableTitle {
  readonly tmdbId?: number | null | undefined;
  /** Of another playlist, in which the same name can mean another title. Only the id counts then. */
  readonly isElsewhere?: boolean;
}

interface Facts {
  readonly country: string | null;
  readonly year: number | null;
  readonly number: number | null;
}
/** Entries that say the same of themselves. */
interface FactGroup<Title> extends Facts {
  readonly entries: Title[];
}

/** Some lists give hundreds of different films one id, which says nothing then. */
export const MOST_WITH_ONE_ID = 500;
const MOST_GROUPS = 50;

/**
 * Divides entries with the same TMDB id, which providers also give to sequels, remakes and seasons. Season,
 * country, year and number decide. An entry that lacks one of them belongs to the only title that it fits, or
 * else to none, because nobody could open the film behind it. The order of the entries makes no difference.
 */
export function divideTitles<Title extends ComparableTitle>(
  entries: readonly Title[],
): readonly (readonly Title[])[] {
  if (entries.length > MOST_WITH_ONE_ID) return entries.map((entry) => [entry]);
  if (entries.length < 2 || saySame(entries)) return [entries];
  const seasons = new Map<ReadEntry<Title>['season'], ReadEntry<Title>[]>();
  for (const entry of entries.map(readEntry)) addTo(seasons, entry.season, entry);
  return [...seasons.values()].flatMap((season) => joinFitting(groupByFacts(season)));
}

/**
 * Whether two entries, or what was saved of them, are the same film or series. Where one lacks a TMDB id, their names
 * have to be the same, too.
 */
export function areOneTitle(a: WithTmdbId, b: WithTmdbId) {
  if ((a.kind === 'movie') !== (b.kind === 'movie')) return false;
  const haveIds = hasId(a) && hasId(b);
  if (haveIds && a.tmdbId !== b.tmdbId) return false;
  if (!haveIds && (a.isElsewhere || b.isElsewhere)) return false;
  // What was saved bears the name of its tile. Reading "Space 1999" a second time would find a year in it.
  if (a.name && a.name === b.name && [a, b].some(saysOnlyName)) return true;
  return (haveIds || shareName(a, b)) && divideTitles([a, b]).length === 1;
}

/**
 * Whether the title that a playlist has under a stored number is still the one that was saved. Providers give numbers
 * away, also to another part of the same series. Unlike `areOneTitle`, this knows the names that earlier versions saved.
 */
export function isStillTitle(saved: WithTmdbId, listed: WithTmdbId) {
  if (areOneTitle(saved, listed)) return true;
  if ((saved.kind === 'movie') !== (listed.kind === 'movie')) return false;
  const haveIds = hasId(saved) && hasId(listed);
  if (haveIds && saved.tmdbId !== listed.tmdbId) return false;
  if (!saved.name.trim() || !listed.name.trim()) return true;
  const [one, other] = [readEntry(saved), readEntry(listed)];
  // As above, the name of a tile is not read a second time.
  if (saved.name === listed.name) {
    const yearOf = ({ entry, year, isYearNamed }: ReadEntry<ComparableTitle>) =>
      entry.rawName ? { year, isYearNamed } : { year: givenYearOf(entry), isYearNamed: false };
    return fitTogether({ ...other, ...yearOf(one) }, { ...other, ...yearOf(other) });
  }
  const names = [listed.name, ...namesOf(listed)];
  const isCalledSo = haveIds || namesOf(saved).some((name) => names.some((each) => isSavedTitle(name, each)));
  const isOfSeason = one.season === null || other.season === null || one.season === other.season;
  return isCalledSo && isOfSeason && fitTogether(one, other);
}

const fitTogether = (one: ReadEntry<ComparableTitle>, other: ReadEntry<ComparableTitle>) =>
  joinFitting(groupByFacts([one, other])).length === 1;

/**
 * The titles among entries of which some lack a TMDB id. Such an entry belongs to the title that is called like it,
 * unless there are several. `known` lists entries of which the caller knows that they are one title, and `called`
 * those whose names are worth reading.
 */
export function groupTitles<Title extends WithTmdbId>(
  entries: readonly Title[],
  known: readonly (readonly Title[])[] = [],
  called = entries,
): readonly (readonly Title[])[] {
  const titles = new Map(entries.map((entry) => [entry, new Set([entry])]));
  const join = (same: readonly Title[]) => {
    const parts = [...new Set(same.map((entry) => titles.get(entry)!))];
    // What has an id has been compared already.
    if (parts.filter((part) => [...part].some(hasId)).length > 1) return;
    const title = new Set(parts.flatMap((part) => [...part]));
    for (const entry of title) titles.set(entry, title);
  };
  for (const candidates of sharing(entries.filter(hasId), ({ tmdbId }) => [`${tmdbId}`]))
    for (const same of divideTitles(candidates)) {
      const title = new Set(same);
      for (const entry of same) titles.set(entry, title);
    }
  for (const same of known) join(same);
  if (!called.every(hasId))
    for (const candidates of sharing(called, nameKeysOf))
      if (!candidates.every(hasId)) for (const same of divideTitles(candidates)) join(same);
  const found = new Map<ReadonlySet<Title>, Title[]>();
  for (const entry of entries) addTo(found, titles.get(entry)!, entry);
  return [...found.values()];
}

/** Those films and those series that have a key in common. */
function sharing<Title extends WithTmdbId>(
  entries: readonly Title[],
  keysOfEntry: (entry: Title) => readonly string[],
) {
  const byKey = new Map<string, Title[]>();
  for (const entry of entries)
    for (const key of keysOfEntry(entry)) addTo(byKey, `${entry.kind === 'movie'} ${key}`, entry);
  return [...byKey.values()].filter(({ length }) => length > 1);
}

function addTo<Key, Item>(lists: Map<Key, Item[]>, key: Key, item: Item) {
  const list = lists.get(key);
  if (list) list.push(item);
  else lists.set(key, [item]);
}

const saysOnlyName = ({ rawName, year, releaseDate }: ComparableTitle) => !rawName && !year && !releaseDate;
const hasId = ({ tmdbId }: WithTmdbId) => Boolean(tmdbId);

/** Whoever compares one title with many asks for its keys again and again. */
const keysOfName = rememberWords(listedNameKeys);
/** Where one of two lacks a TMDB id, they can only be one title if they have a key in common. */
export const nameKeysOf = ({ rawName, name, year, isElsewhere }: WithTmdbId) => {
  if (!name || isElsewhere) return [];
  // The names of tiles do not say it, and those with a year have more keys.
  const isYearApart = !rawName && year && !name.endsWith(')');
  return keysOfName(isYearApart ? `${name} (${year})` : (rawName ?? name));
};
const shareName = (a: WithTmdbId, b: WithTmdbId) => nameKeysOf(a).some((key) => nameKeysOf(b).includes(key));

interface ReadEntry<Title> extends Facts {
  readonly entry: Title;
  /** Whether the year stands in a name. */
  readonly isYearNamed: boolean;
  /** With its number, as in "S2E1", for an episode that is listed as a film. */
  readonly season: number | string | null;
  /** See `readTitlePart`. */
  readonly series: string;
  readonly title: string;
  readonly languages: readonly string[];
}

const namesOf = ({ rawNames, rawName, name }: ComparableTitle) =>
  rawNames && rawNames.length > 0 ? rawNames : [rawName ?? name];

function readEntry<Title extends ComparableTitle>(entry: Title): ReadEntry<Title> {
  const names = namesOf(entry).map(entry.kind === 'movie' ? factsOfFilm : factsOf);
  const named = names.find((name) => name.year !== null)?.year;
  return { entry, ...names[0]!, year: named ?? givenYearOf(entry), isYearNamed: named !== undefined };
}

const givenYearOf = ({ year, releaseDate }: ComparableTitle) => year ?? parseYearLoose(releaseDate);

/** The same names are compared again and again: on each shelf of a home, and after each change of what was watched. */
const factsOf = rememberWords((text: string) => {
  const name = readTitleName(text);
  const { title, season, country, year, languages } = name;
  return { title, season, country, year, languages, ...readTitlePart(name) };
});
/** In the name of a series, the mark is that of its latest episode. */
const factsOfFilm = rememberWords((text: string) => {
  const [facts, episode] = [factsOf(text), findClearEpisodeMark(text)];
  return episode ? { ...facts, season: `S${episode.season}E${episode.episode}`, number: null } : facts;
});

function groupByFacts<Title extends ComparableTitle>(given: readonly ReadEntry<Title>[]): FactGroup<Title>[] {
  const entries = withEditions(given);
  const years = entries.flatMap(({ year }) => year ?? []);
  const firstYears = pairYears(years, haveSequelsOfNextYear(entries) ? years : editionsOf(entries));
  const sequels = new Map<string, Set<number | null>>();
  for (const { number, series, year } of entries) {
    if (number === null) continue;
    const years = sequels.get(series) ?? new Set();
    sequels.set(series, years.add(year));
  }
  const groups = new Map<string, FactGroup<Title>>();
  for (const { entry, series, ...read } of entries) {
    const year = firstYears.get(read.year) ?? null;
    const years = sequels.get(series);
    // Beside "Rocky II", "Rocky" is part 1. But "Fast & Furious" of 2009 is part 4 of the same year.
    const isFirst = read.number === null && years && (read.year === null || !years.has(read.year));
    const number = isFirst ? 1 : read.number;
    const { country } = read;
    const key = `${country} ${year} ${number}`;
    const group = groups.get(key) ?? { country, year, number, entries: [] };
    groups.set(key, group);
    group.entries.push(entry);
  }
  return [...groups.values()];
}

/**
 * A yearly show of which the list had only one edition was saved without the year in its name: "Koh-Lanta" of 2023 beside
 * "Koh-Lanta (2024)". Its year counts like that in a name then, unless it was the provider's date of such an edition.
 */
function withEditions<Title extends ComparableTitle>(
  entries: readonly ReadEntry<Title>[],
): readonly ReadEntry<Title>[] {
  const editions = entries.filter(
    ({ entry: { kind, name }, year, isYearNamed }) =>
      kind !== 'movie' && isYearNamed && ownMarkOf(name) === withOwnMark('', year!),
  );
  if (editions.length === 0) return entries;
  return entries.map((each) => {
    if (each.isYearNamed || !each.entry.year) return each;
    const dated = editions.find(({ entry }) => givenYearOf(entry) === each.year);
    return { ...each, year: (dated ?? each).year, isYearNamed: true };
  });
}

/**
 * The years in the names of series, because yearly shows have an edition for each. What a provider sends beside the
 * name gets corrected.
 */
const editionsOf = <Title extends ComparableTitle>(entries: readonly ReadEntry<Title>[]) =>
  entries.flatMap(({ entry, year, isYearNamed }) =>
    entry.kind !== 'movie' && isYearNamed && year !== null ? year : [],
  );

/**
 * Whether there are two like "Avengers: Infinity War" of 2018 and "Avengers: Endgame" of 2019. Otherwise, neighbouring
 * years mean that one entry names the year of a festival.
 */
function haveSequelsOfNextYear(entries: readonly ReadEntry<unknown>[]) {
  const years = new Set(entries.map(({ year }) => year));
  const byMainTitle = new Map<string, ReadEntry<unknown>[]>();
  for (const entry of entries) {
    const { year, title } = entry;
    if (year === null || !(years.has(year - 1) || years.has(year + 1))) continue;
    const mainTitle = mainTitleOf(title);
    if (mainTitle) addTo(byMainTitle, keyOfTitle(mainTitle), entry);
  }
  return [...byMainTitle.values()].some((parts) =>
    parts.some((one) => parts.some((other) => other.year === one.year! + 1 && areTwoParts(one, other))),
  );
}

/** Titles that begin alike can still be one, in two languages or as "Dune: Part One" and "Dune: The Movie". */
function areTwoParts(one: ReadEntry<unknown>, other: ReadEntry<unknown>) {
  const areInOneLanguage =
    one.languages.length === 0 ||
    other.languages.length === 0 ||
    one.languages.some((language) => other.languages.includes(language));
  const isSamePart = (one.number ?? other.number) !== null && (one.number ?? 1) === (other.number ?? 1);
  return areInOneLanguage && !isSamePart && keyOfTitle(one.title) !== keyOfTitle(other.title);
}
const keyOfTitle = rememberWords(titleLookupKey);

const FACTS = ['country', 'year', 'number'] as const;

/** "Dune" without a year fits that of 1984 and that of 2021, so it joins neither. */
function joinFitting<Title>(groups: readonly FactGroup<Title>[]) {
  if (groups.length > MOST_GROUPS) return groups.map(({ entries }) => entries);
  const fitting = (group: Facts) =>
    groups.filter((other) =>
      FACTS.every((fact) => group[fact] === null || other[fact] === null || group[fact] === other[fact]),
    );
  const fitsOneTitle = (group: Facts) => {
    const others = fitting(group);
    return FACTS.every(
      (fact) => new Set(others.map((other) => other[fact]).filter((value) => value !== null)).size < 2,
    );
  };
  const clear = new Set(groups.filter(fitsOneTitle));
  const titles: Title[][] = [];
  const taken = new Set<Facts>();
  for (const group of groups) {
    if (taken.has(group)) continue;
    // Those that fit a clear one fit each other, too.
    const same = clear.has(group) ? fitting(group).filter((other) => clear.has(other)) : [group];
    for (const each of same) taken.add(each);
    titles.push(same.flatMap(({ entries }) => entries));
  }
  return titles;
}

/** Few names have such a word, or the country that tells them apart. They are read whole. */
const PART_OR_COUNTRY = /\b(?:part(?:e|ie)?|teil|chapter)\b|الجزء|\u00a0\([a-z]{2}\)$/i;
/** The same in names that nobody has tidied. */
const COUNTRY = new RegExp(`[\\s([](?:${COUNTRY_WORDS.join('|')})\\b`, 'i');
const NUMBERS =
  /[\d²³¹⁰-⁹٠-٩۰-۹]+(?:d\b)?|\b(?:[ivx]+|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|thirteen)\b/gi;
/** "S02" and "2", but neither a year nor "4K". */
const SEASON = /\b[st]?\d{1,2}\b/i;
const YEAR = /(?:19|20)\d\d/g;

/**
 * Few entries say anything in which they could differ. This takes half a microsecond for each, and reading a
 * whole name forty times as long.
 */
function saySame(entries: readonly ComparableTitle[]) {
  const years = { first: 9999, last: 0 };
  let hasNumbers = false;
  for (const entry of entries) {
    if (PART_OR_COUNTRY.test(entry.name) || (!entry.rawName && COUNTRY.test(entry.name))) return false;
    hasNumbers ||= ownNameOf(entry).search(NUMBERS) >= 0;
    for (const name of namesOf(entry)) addYears(years, name);
    if (entry.year) addYears(years, `${entry.year}`);
    if (entry.releaseDate) addYears(years, entry.releaseDate);
    if (entry.kind === 'movie') continue;
    // A backend may leave the season out of the name.
    hasNumbers ||= SEASON.test(entry.rawName ?? '');
  }
  if (years.last - years.first > (entries[0]!.kind === 'movie' ? 1 : 0)) return false;
  // They may be parts of following years.
  if (years.last > years.first && entries.some(({ name }) => mainTitleOf(name))) return false;
  const numbersIn = (entry: ComparableTitle) =>
    `${ownNameOf(entry).match(NUMBERS)} ${SEASON.exec(entry.rawName ?? '')}`.toLowerCase();
  return !hasNumbers || entries.every((entry) => numbersIn(entry) === numbersIn(entries[0]!));
}

/** Without the year that tells it from another title of the list. */
const ownNameOf = ({ name }: ComparableTitle) =>
  name.endsWith(')') ? name.slice(0, name.length - ownMarkOf(name).length) : name;

function addYears(years: { first: number; last: number }, text: string) {
  YEAR.lastIndex = 0;
  while (YEAR.test(text)) {
    const year = Number(text.slice(YEAR.lastIndex - 4, YEAR.lastIndex));
    if (year < years.first) years.first = year;
    if (year > years.last) years.last = year;
  }
}
