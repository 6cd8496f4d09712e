import { FirstRows } from './first_rows.ts';

export interface TitleFacts {
  /** `yearTextOf` the name. */
  year: string | null;
  tmdbId: number | null;
}

/**
 * Groups rows into versions of one film or series by the `movieGroupingKey` or `stripVariantTags` of their names. Rows
 * with equal keys are split by TMDB id and year. A row without an id joins the title of its name and year that has one,
 * if there is exactly one.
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
      for (const title of splitByFacts(rows, rows.map(factsOf), first !== this.#firstNameless))
        titles[title[0]!] = title;
    });
    return titles.filter((title) => title !== null);
  }
}

function splitByFacts(rows: number[], facts: readonly TitleFacts[], mayJoin: boolean) {
  const first = facts[0]!;
  // Mostly they agree, and nothing needs to be collected.
  if (facts.every(({ year, tmdbId }) => year === first.year && tmdbId === first.tmdbId)) return [rows];
  const idsOfYear = new Map<string | null, Set<number>>();
  for (const { year, tmdbId } of facts)
    if (tmdbId !== null) idsOfYear.set(year, (idsOfYear.get(year) ?? new Set()).add(tmdbId));
  const titles = new Map<string | number | null, number[]>();
  rows.forEach((row, i) => {
    const { year, tmdbId } = facts[i]!;
    const ids = idsOfYear.get(year);
    const title = tmdbId ?? (mayJoin && ids?.size === 1 ? [...ids][0]! : year);
    const known = titles.get(title);
    if (known) known.push(row);
    else titles.set(title, [row]);
  });
  return titles.values();
}
