import { ownMarkOf, readTitleName } from '#text/title_names.ts';
import { readTitlePart } from '#text/title_parts.ts';
import { pairYears, parseYearLoose } from '#text/title_years.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';

interface Facts {
  readonly country: string | null;
  readonly year: number | null;
  readonly number: number | null;
}
interface Kind<Title> extends Facts {
  readonly entries: Title[];
}

/** An id that more entries share, or more different ones, says nothing of them. */
const MOST_ENTRIES = 500;
const MOST_KINDS = 50;

/**
 * Divides entries with the same TMDB id, which providers also give to sequels, remakes and seasons. Season,
 * country, year and number decide. An entry that lacks one of them belongs to the only title that it fits, or
 * else to none, because nobody could open the film behind it. The order of the entries makes no difference.
 */
export function divideTitles<Title extends CatalogueTitle>(
  entries: readonly Title[],
): readonly (readonly Title[])[] {
  if (entries.length > MOST_ENTRIES) return entries.map((entry) => [entry]);
  if (entries.length < 2 || saySame(entries)) return [entries];
  const seasons = new Map<number | null, ReadEntry<Title>[]>();
  for (const entry of entries) {
    const read = readEntry(entry);
    const others = seasons.get(read.season);
    if (others) others.push(read);
    else seasons.set(read.season, [read]);
  }
  return [...seasons.values()].flatMap((season) => joinFitting(kindsOf(season)));
}

interface ReadEntry<Title> extends Facts {
  readonly entry: Title;
  readonly season: number | null;
  /** See `readTitlePart`. */
  readonly series: string;
}

const namesOf = ({ rawNames, rawName, name }: CatalogueTitle) =>
  rawNames.length > 0 ? rawNames : [rawName ?? name];
const dateOf = (entry: CatalogueTitle) => (entry.kind === 'series' ? entry.releaseDate : null);

function readEntry<Title extends CatalogueTitle>(entry: Title): ReadEntry<Title> {
  const names = namesOf(entry).map(readTitleName);
  const year = names.find((name) => name.year !== null)?.year ?? parseYearLoose(dateOf(entry));
  const { season, country } = names[0]!;
  return { entry, season, country, year, ...readTitlePart(names[0]!) };
}

/** Entries whose facts are equal. */
function kindsOf<Title>(entries: readonly ReadEntry<Title>[]): Kind<Title>[] {
  const firstYears = pairYears(entries.flatMap(({ year }) => year ?? []));
  const sequels = new Map<string, Set<number | null>>();
  for (const { number, series, year } of entries) {
    if (number === null) continue;
    const years = sequels.get(series) ?? new Set();
    sequels.set(series, years.add(year));
  }
  const kinds = new Map<string, Kind<Title>>();
  for (const { entry, series, ...read } of entries) {
    const year = firstYears.get(read.year) ?? null;
    const years = sequels.get(series);
    // Beside "Rocky II", "Rocky" is part 1. But "Fast & Furious" of 2009 is part 4 of the same year.
    const isFirst = read.number === null && years && (read.year === null || !years.has(read.year));
    const number = isFirst ? 1 : read.number;
    const { country } = read;
    const key = `${country} ${year} ${number}`;
    const kind = kinds.get(key) ?? { country, year, number, entries: [] };
    kinds.set(key, kind);
    kind.entries.push(entry);
  }
  return [...kinds.values()];
}

const FACTS = ['country', 'year', 'number'] as const;

function joinFitting<Title>(kinds: readonly Kind<Title>[]) {
  if (kinds.length > MOST_KINDS) return kinds.map(({ entries }) => entries);
  const fitting = (kind: Facts) =>
    kinds.filter((other) =>
      FACTS.every((fact) => kind[fact] === null || other[fact] === null || kind[fact] === other[fact]),
    );
  const isClear = (kind: Facts) => {
    const others = fitting(kind);
    return FACTS.every(
      (fact) => new Set(others.map((other) => other[fact]).filter((value) => value !== null)).size < 2,
    );
  };
  const clear = new Set(kinds.filter(isClear));
  const titles: Title[][] = [];
  const taken = new Set<Facts>();
  for (const kind of kinds) {
    if (taken.has(kind)) continue;
    // Those that fit a clear one fit each other, too.
    const same = clear.has(kind) ? fitting(kind).filter((other) => clear.has(other)) : [kind];
    for (const each of same) taken.add(each);
    titles.push(same.flatMap(({ entries }) => entries));
  }
  return titles;
}

/** Few names have such a word, or the country that tells them apart. They are read whole. */
const PART_OR_COUNTRY = /\b(?:part(?:e|ie)?|teil|chapter)\b|الجزء|\u00a0\([a-z]{2}\)$/i;
const NUMBERS =
  /[\d²³¹⁰-⁹٠-٩۰-۹]+(?:d\b)?|\b(?:[ivx]+|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|thirteen)\b/gi;
/** "S02" and "2", but neither a year nor "4K". */
const SEASON = /\b[st]?\d{1,2}\b/i;
const YEAR = /(?:19|20)\d\d/g;

/**
 * Few entries say anything in which they could differ. This takes half a microsecond for each, and reading a
 * whole name forty times as long.
 */
function saySame(entries: readonly CatalogueTitle[]) {
  const years = { first: 9999, last: 0 };
  let hasNumbers = false;
  for (const entry of entries) {
    if (PART_OR_COUNTRY.test(entry.name)) return false;
    hasNumbers ||= ownNameOf(entry).search(NUMBERS) >= 0;
    for (const name of entry.rawNames) addYears(years, name);
    if (entry.rawNames.length === 0) addYears(years, entry.rawName ?? entry.name);
    if (entry.kind === 'movie') continue;
    if (entry.releaseDate) addYears(years, entry.releaseDate);
    // A backend may leave the season out of the name.
    hasNumbers ||= SEASON.test(entry.rawName ?? '');
  }
  if (years.last - years.first > 1) return false;
  const numbersIn = (entry: CatalogueTitle) =>
    `${ownNameOf(entry).match(NUMBERS)} ${SEASON.exec(entry.rawName ?? '')}`.toLowerCase();
  return !hasNumbers || entries.every((entry) => numbersIn(entry) === numbersIn(entries[0]!));
}

/** Without the year that tells it from another title of the list. */
const ownNameOf = ({ name }: CatalogueTitle) =>
  name.endsWith(')') ? name.slice(0, name.length - ownMarkOf(name).length) : name;

function addYears(years: { first: number; last: number }, text: string) {
  YEAR.lastIndex = 0;
  while (YEAR.test(text)) {
    const year = Number(text.slice(YEAR.lastIndex - 4, YEAR.lastIndex));
    if (year < years.first) years.first = year;
    if (year > years.last) years.last = year;
  }
}
