import { FirstRows } from './first_rows.ts';

export interface TitleFacts {
  /** `yearTextOf` the name. */
  year: string | null;
  tmdbId: number | null;
}

/**
 * Finds out which rows are versions of one film or series, from the `movieGroupingKey` or `stripVariantTags` of their
 * names. Where those are equal, TMDB id and year tell titles apart; a row without id joins the only title of its name and
 * year that has one.
 */
export class TitleRows {
  readonly #firstRows: FirstRows;
  /** For each row: itself while it is alone with its key, all rows of the key if it is their first, else null. */
  readonly #namesakes: (number | number[] | null)[] = [];
  #firstNameless: number | null = null;

  /** `keyOf` tells the key of an earlier row once more. */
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
   * The places of each title's rows, in the order of their first ones. Most have one only, and lists for all of them
   * would take longer than to find them.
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
