import { yearOf } from './name_words.ts';
import { readTitleName } from './title_names.ts';

const firstYear = (text: string, ...patterns: readonly RegExp[]) => {
  for (const pattern of patterns) {
    const match = pattern.exec(text);
    if (match) return Number(match[1]);
  }
  return null;
};

/** The first brackets of a name, behind plain Latin letters, when only a year stands in them. */
const FIRST_IN_BRACKETS = /^[^([{*&\u0250-\uffff]{0,300}\((\d{4})\)/;

/**
 * The year that a provider's name states apart from its title: none in "Blade Runner
 * 2049", 2021 in "Dune 2021".
 */
export function parseTitleYear(text: string | null | undefined) {
  if (!text) return null;
  // Most names say it there, and reading a whole name takes thirty times as long.
  return yearOf(FIRST_IN_BRACKETS.exec(text)?.[1]) ?? readTitleName(text).year;
}

/**
 * Lists name the year of a festival or that of the cinemas. Of two such years, the first stands for both.
 * Returns it for each year. The `exact` ones only stand for themselves, and for a year beside them that can mean no
 * other.
 */
export function pairYears(
  years: Iterable<number>,
  exact: readonly number[] = [],
): ReadonlyMap<number | null, number> {
  const firstOf = new Map<number | null, number>(exact.map((year) => [year, year]));
  let first = Number.NEGATIVE_INFINITY;
  for (const year of [...new Set(years)].sort((a, b) => a - b)) {
    if (firstOf.has(year)) continue;
    const beside = [year - 1, year + 1].filter((other) => exact.includes(other));
    if (beside.length === 0 && year - first > 1) first = year;
    firstOf.set(year, beside.length === 0 ? first : beside.length === 1 ? beside[0]! : year);
  }
  return firstOf;
}

/** Any year in a text, one in brackets or behind a bar first. */
export const parseYearLoose = (text: string | null | undefined) =>
  firstYear(
    text ?? '',
    /(?:\(|\|\s*)((?:19|20)[0-9]{2})(?![0-9])/,
    /(?:^|[^0-9])((?:19|20)[0-9]{2})(?![0-9])/,
  );
