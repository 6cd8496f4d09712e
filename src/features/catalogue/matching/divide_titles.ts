import { addTo } from '#core/add_to.ts';
import type { Series } from '#provider/catalogue/records.ts';
import { ownMarkOf, readTitleName } from '#text/title_names.ts';
import { readTitlePart } from '#text/title_parts.ts';
import { pairYears, parseYearLoose } from '#text/title_years.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';

/** The part of a catalogue's entry that tells it from others. */
type Named = Pick<CatalogueTitle, 'name' | 'rawName' | 'rawNames'> &
  ({ readonly kind: 'movie' } | Pick<Series, 'kind' | 'releaseDate'>);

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
const MOST_ENTRIES = 500;
const MOST_GROUPS = 50;

/**
 * Divides entries with the same TMDB id, which providers also give to sequels, remakes and seasons. Season,
 * country, year and number decide. An entry that lacks one of them belongs to the only title that it fits, or
 * else to none, because nobody could open the film behind it. The order of the entries makes no difference.
 */
export function divideTitles<Title extends Named>(entries: readonly Title[]): readonly (readonly Title[])[] {
  if (entries.length > MOST_ENTRIES) return entries.map((entry) => [entry]);
  if (entries.length < 2 || saySame(entries)) return [entries];
  const seasons = new Map<number | null, ReadEntry<Title>[]>();
  for (const entry of entries.map(readEntry)) addTo(seasons, entry.season, entry);
  return [...seasons.values()].flatMap((season) => joinFitting(groupByFacts(season)));
}

/** The same for two films of which only the names were saved, beside one TMDB id. */
export const areOneFilm = (a: string, b: string) =>
  a === b || divideTitles([a, b].map(filmCalled)).length === 1;

const filmCalled = (name: string) => ({ kind: 'movie', name, rawName: name, rawNames: [] }) as const;

interface ReadEntry<Title> extends Facts {
  readonly entry: Title;
  readonly season: number | null;
  /** See `readTitlePart`. */
  readonly series: string;
}

const namesOf = ({ rawNames, rawName, name }: Named) => (rawNames.length > 0 ? rawNames : [rawName ?? name]);
const dateOf = (entry: Named) => (entry.kind === 'series' ? entry.releaseDate : null);

function readEntry<Title extends Named>(entry: Title): ReadEntry<Title> {
  const names = namesOf(entry).map(readTitleName);
  const year = names.find((name) => name.year !== null)?.year ?? parseYearLoose(dateOf(entry));
  const { season, country } = names[0]!;
  return { entry, season, country, year, ...readTitlePart(names[0]!) };
}

function groupByFacts<Title>(entries: readonly ReadEntry<Title>[]): FactGroup<Title>[] {
  const firstYears = pairYears(entries.flatMap(({ year }) => year ?? []));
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
const NUMBERS =
  /[\d²³¹⁰-⁹٠-٩۰-۹]+(?:d\b)?|\b(?:[ivx]+|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|thirteen)\b/gi;
/** "S02" and "2", but neither a year nor "4K". */
const SEASON = /\b[st]?\d{1,2}\b/i;
const YEAR = /(?:19|20)\d\d/g;

/**
 * Few entries say anything in which they could differ. This takes half a microsecond for each, and reading a
 * whole name forty times as long.
 */
function saySame(entries: readonly Named[]) {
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
  const numbersIn = (entry: Named) =>
    `${ownNameOf(entry).match(NUMBERS)} ${SEASON.exec(entry.rawName ?? '')}`.toLowerCase();
  return !hasNumbers || entries.every((entry) => numbersIn(entry) === numbersIn(entries[0]!));
}

/** Without the year that tells it from another title of the list. */
const ownNameOf = ({ name }: Named) =>
  name.endsWith(')') ? name.slice(0, name.length - ownMarkOf(name).length) : name;

function addYears(years: { first: number; last: number }, text: string) {
  YEAR.lastIndex = 0;
  while (YEAR.test(text)) {
    const year = Number(text.slice(YEAR.lastIndex - 4, YEAR.lastIndex));
    if (year < years.first) years.first = year;
    if (year > years.last) years.last = year;
  }
}
