import { FirstRows } from './first_rows.ts';

export interface TitleFacts {
  year: number | null;
  tmdbId: number | null;
  country: string | null;
}

/**
 * Groups rows into versions of one film or series by the `groupingKey` of their names. Rows with equal keys are split by
 * TMDB id, year and country. A row that lacks one of them joins the title that it fits, if there is exactly one.
 */
export class TitleRows {
  readonly #firstRows: FirstRows;
  /**
   * Per row: its own index while its key is unique, all rows with the key if it is the first of several, otherwise
   * null.
   */
  readonly #namesakes: (number | number[] | null)[] = [];
  #firstNameless: number | null = null;

  /** `keyOf` recomputes the key of an earlier row. */
  constructor(keyOf: (row: number) => string) {
    this.#firstRows = new FirstRows(keyOf);
  }

  /** Takes the key of the next row. */
  add(key: string) {
    const row = this.#namesakes.length;
    const first = this.#firstRows.claim(key, row);
    if (key === '') this.#firstNameless = first;
    this.#namesakes.push(first === row ? row : null);
    if (first === row) return;
    const rows = this.#namesakes[first];
    if (Array.isArray(rows)) rows.push(row);
    else this.#namesakes[first] = [first, row];
  }

  /**
   * Returns the row indexes of each title, in order of first appearance. A title with one row is a bare number, because
   * allocating an array for each would dominate the time.
   */
  titles(factsOf: (row: number) => TitleFacts): (number | readonly number[])[] {
    const titles = this.#namesakes.slice();
    this.#namesakes.forEach((rows, first) => {
      if (!Array.isArray(rows)) return;
      for (const country of splitByCountry(rows, factsOf))
        for (const title of splitByFacts(country, country.map(factsOf), first !== this.#firstNameless))
          titles[title[0]!] = title;
    });
    return titles.filter((title) => title !== null);
  }
}

interface Country {
  rows: number[];
  ids: Set<number | null>;
  years: Set<number | null>;
}

/** "The Office (US)" is another series than "The Office (UK)", but many lists name the country of every series. */
function splitByCountry(rows: number[], factsOf: (row: number) => TitleFacts): number[][] {
  const countries = new Map<string, Country>();
  const others: number[] = [];
  for (const row of rows) {
    const { country: name, year, tmdbId } = factsOf(row);
    if (name === null) {
      others.push(row);
      continue;
    }
    const country = countries.get(name) ?? { rows: [], ids: new Set(), years: new Set() };
    countries.set(name, country);
    country.rows.push(row);
    country.ids.add(tmdbId);
    country.years.add(year);
  }
  if (countries.size < 2) return [rows];
  const unclear: number[] = [];
  for (const row of others) {
    const { year, tmdbId } = factsOf(row);
    const fitting = [...countries.values()].filter(
      ({ ids, years }) => (tmdbId !== null && ids.has(tmdbId)) || (year !== null && years.has(year)),
    );
    (fitting.length === 1 ? fitting[0]!.rows : unclear).push(row);
  }
  const split = Array.from(countries.values(), (country) => country.rows.sort((x, y) => x - y));
  return unclear.length > 0 ? [...split, unclear] : split;
}

interface Namesake {
  years: Set<number | null>;
  rows: number[];
}

function splitByFacts(rows: number[], facts: readonly TitleFacts[], mayJoin: boolean) {
  const first = facts[0]!;
  // Mostly they agree, and nothing needs to be collected.
  if (facts.every(({ year, tmdbId }) => year === first.year && tmdbId === first.tmdbId)) return [rows];
  const [byId, byYear] = [new Map<number, Namesake>(), new Map<number | null, Namesake>()];
  rows.forEach((row, i) => {
    const { year, tmdbId } = facts[i]!;
    const title = (tmdbId === null ? byYear.get(year) : byId.get(tmdbId)) ?? { years: new Set(), rows: [] };
    title.years.add(year);
    title.rows.push(row);
    if (tmdbId === null) byYear.set(year, title);
    else byId.set(tmdbId, title);
  });
  const titles = [...byId.values()];
  const withYear = [...byYear.keys()].filter((year) => year !== null);
  for (const year of [...withYear, ...(byYear.has(null) ? [null] : [])]) {
    const title = byYear.get(year)!;
    const fitting = mayJoin ? fittingTitles(titles, year) : [];
    if (fitting.length === 1) fitting[0]!.rows.push(...title.rows);
    else titles.push(title);
  }
  return titles.map((title) => title.rows.sort((a, b) => a - b));
}

/** Titles of the same year, or else those whose year could be the same. */
function fittingTitles(titles: readonly Namesake[], year: number | null) {
  const sameYear = titles.filter(({ years }) => years.has(year));
  if (sameYear.length > 0) return sameYear;
  return year === null ? titles : titles.filter(({ years }) => years.size === 1 && years.has(null));
}
