import { FirstRows } from './first_rows.ts';
import { pairYears } from './title_years.ts';

type TitleKind = 'movie' | 'series';

export interface TitleFacts {
  year: number | null;
  tmdbId: number | null;
  /** See `qualifierOf`. */
  qualifier: string | null;
}

/**
 * Groups rows into versions of one film or series by the `groupingKey` of their names. Rows with equal
 * keys are split by TMDB id, year and qualifier. A row that lacks one of them joins the title that it
 * fits, if there is exactly one.
 */
export class TitleRows {
  readonly #firstRows: FirstRows;
  /**
   * Per row: its own index while its key is unique, all rows with the key if it is the first
   * of several, otherwise null.
   */
  readonly #namesakes: (number | number[] | null)[] = [];
  #firstNameless: number | null = null;

  /** `keyOf` recomputes the key of an earlier row. */
  constructor(
    private readonly kind: TitleKind,
    keyOf: (row: number) => string,
  ) {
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
   * Returns the row indexes of each title, in order of first appearance. A title with one row is a bare
   * number, because allocating an array for each would dominate the time.
   */
  titles(factsOf: (row: number) => TitleFacts): (number | readonly number[])[] {
    const titles = this.#namesakes.slice();
    this.#namesakes.forEach((rows, first) => {
      if (!Array.isArray(rows)) return;
      for (const group of splitByQualifier(rows, factsOf))
        for (const title of splitByFacts(this.kind, group, group.map(factsOf), first !== this.#firstNameless))
          titles[title[0]!] = title;
    });
    return titles.filter((title) => title !== null);
  }
}

const isCountry = (qualifier: string) => /^[A-Z]{2}$/.test(qualifier);

interface Qualified {
  country: string | null;
  rows: number[];
  ids: Set<number | null>;
  years: Set<number | null>;
}

/**
 * "The Office (US)" is another series than "The Office (UK)", and "Matrix (Reloaded)" another film than
 * "Matrix (Revolutions)" or "Matrix". But a list may well name the country of every series, so one
 * country alone splits nothing.
 */
function splitByQualifier(rows: number[], factsOf: (row: number) => TitleFacts): number[][] {
  if (rows.every((row) => factsOf(row).qualifier === null)) return [rows];
  const hasId = (row: number) => factsOf(row).tmdbId !== null;
  // Ids show which qualifiers mean the same title, so the rows that have one come first.
  const idsFirst = [...rows.filter(hasId), ...rows.filter((row) => !hasId(row))];
  const byQualifier = new Map<string, Qualified>();
  const byId = new Map<number, Qualified>();
  const others: number[] = [];
  for (const row of idsFirst) {
    const { qualifier, year, tmdbId } = factsOf(row);
    if (qualifier === null) {
      others.push(row);
      continue;
    }
    const country = isCountry(qualifier) ? qualifier : null;
    const sameId = tmdbId === null ? undefined : byId.get(tmdbId);
    // Providers give the British series the id of the American one, too.
    const isOther = country && sameId?.country && sameId.country !== country;
    const group = (!isOther && sameId) ||
      byQualifier.get(qualifier) || { country, rows: [], ids: new Set(), years: new Set() };
    group.country ??= country;
    byQualifier.set(qualifier, group);
    if (tmdbId !== null) byId.set(tmdbId, group);
    group.rows.push(row);
    group.ids.add(tmdbId);
    group.years.add(year);
  }
  const groups = [...new Set([...byQualifier.values(), ...byId.values()])];
  if (groups.length === 1 && [...byQualifier.keys()].every(isCountry)) return [rows];
  const unclear: number[] = [];
  for (const row of others) {
    const { year, tmdbId } = factsOf(row);
    const fitting = groups.filter(
      ({ ids, years }) => (tmdbId !== null && ids.has(tmdbId)) || (year !== null && years.has(year)),
    );
    (fitting.length === 1 ? fitting[0]!.rows : unclear).push(row);
  }
  const split = groups.map((group) => group.rows);
  if (unclear.length > 0) split.push(unclear);
  return split.map((group) => group.sort((x, y) => x - y));
}

interface Namesake {
  years: Set<number | null>;
  rows: number[];
}

function splitByFacts(kind: TitleKind, rows: number[], facts: readonly TitleFacts[], mayJoin: boolean) {
  const first = facts[0]!;
  // Mostly they agree, and nothing needs to be collected.
  if (facts.every(({ year, tmdbId }) => year === first.year && tmdbId === first.tmdbId)) return [rows];
  const [byId, byYear] = [new Map<string, Namesake>(), new Map<number | null, Namesake>()];
  const keyOf = keysOfIds(kind, facts);
  rows.forEach((row, i) => {
    const { year, tmdbId } = facts[i]!;
    const key = keyOf(facts[i]!);
    const title = (tmdbId === null ? byYear.get(year) : byId.get(key)) ?? { years: new Set(), rows: [] };
    title.years.add(year);
    title.rows.push(row);
    if (tmdbId === null) byYear.set(year, title);
    else byId.set(key, title);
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

/** Providers give remakes and editions the id of the original, so an id with several years has a key for each. */
function keysOfIds(kind: TitleKind, facts: readonly TitleFacts[]) {
  const years = new Map<number, number[]>();
  for (const { tmdbId, year } of facts)
    if (tmdbId !== null && year !== null) years.set(tmdbId, [...(years.get(tmdbId) ?? []), year]);
  const firstYears = new Map(
    [...years].map(([tmdbId, all]) => [tmdbId, pairYears(all, kind === 'series' ? all : [])]),
  );
  return ({ tmdbId, year }: TitleFacts) => {
    const firstOf = firstYears.get(tmdbId ?? 0);
    const isOne = !firstOf || new Set(firstOf.values()).size === 1;
    return isOne ? `${tmdbId}` : `${tmdbId} ${firstOf.get(year)}`;
  };
}

/** Titles of the same year, or else those whose year could be the same. */
function fittingTitles(titles: readonly Namesake[], year: number | null) {
  const sameYear = titles.filter(({ years }) => years.has(year));
  if (sameYear.length > 0) return sameYear;
  return year === null ? titles : titles.filter(({ years }) => years.size === 1 && years.has(null));
}
