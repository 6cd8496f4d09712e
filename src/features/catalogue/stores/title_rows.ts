import type { Film, Series } from '#provider/catalogue/records.ts';

type Title = Film | Series;

export const ROW_LENGTH = 20;

const COUNTRY_TAG =
  /(\(|[|\s])(AR|EG|SA|TR|IN|KR|JP|CN|TH|PH|PK|BD|IQ|SY|LB|MA|TN|DZ|KW|QA|AE|BH|OM|YE|JO|PS|LY|SD)(\)|\||\s|$)/i;
/** Arabic, Devanagari, Thai, kana, Chinese and Hangul. */
const OTHER_SCRIPT =
  /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF\u0900-\u097F\u0E00-\u0E7F\u3040-\u30FF\u4E00-\u9FFF\uAC00-\uD7AF]/;

/** False when the name has a non-Latin script or the country tag of a market that uses one. */
export const isLatinName = (name: string) => !COUNTRY_TAG.test(name) && !OTHER_SCRIPT.test(name);

export const hasArtwork = (title: Title) =>
  Boolean(title.backdropUrl || ('logo' in title ? title.logo : title.cover));

/**
 * Returns a row of the highest-scoring titles, best first, skipping those scored null. `isFit` may be slow: it is only
 * called for titles that would enter the row.
 */
export function highestOf<T, Score extends string | number>(
  titles: readonly T[],
  scoreOf: (title: T) => Score | null,
  isFit: (title: T) => boolean,
  most = ROW_LENGTH,
): readonly T[] {
  const row: { title: T; score: Score }[] = [];
  for (const title of titles) {
    const score = scoreOf(title);
    const last = row[most - 1];
    if (score === null || (last && score <= last.score) || !isFit(title)) continue;
    const after = row.findIndex((other) => other.score < score);
    row.splice(after < 0 ? row.length : after, 0, { title, score });
    row.length = Math.min(row.length, most);
  }
  return row.map(({ title }) => title);
}

/** Returns the first matching titles in catalogue order. */
export function firstOf<T>(
  titles: readonly T[],
  isFit: (title: T) => boolean,
  limit: number | null = ROW_LENGTH,
) {
  const row: T[] = [];
  for (const title of titles) {
    if (row.length === limit) break;
    if (isFit(title)) row.push(title);
  }
  return row;
}

/** A pseudo-random score that shuffles titles but keeps their order across refreshes. */
export const mixedBy = (seed: number) => (id: number) => {
  const mixed = Math.imul(id ^ seed, 0x9e3779b1);
  return Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b) >>> 0;
};

/** Weights ratings as if each version were a vote, because a single top rating proves little. */
export function topRatedOf<T extends Title>(
  titles: readonly T[],
  isFit: (title: T) => boolean,
): readonly T[] {
  const rated = titles.filter((title) => (title.rating ?? 0) > 0 && (title.tmdbId ?? 0) > 0 && isFit(title));
  if (rated.length === 0) return [];
  let highest = 0;
  let sum = 0;
  for (const { rating } of rated) {
    highest = Math.max(highest, rating!);
    sum += rating!;
  }
  const mean = sum / rated.length;
  const threshold = Math.max(mean, 0.6 * (highest > 5 ? 10 : 5));
  const scoreOf = ({ rating, versions: { length: votes } }: T) =>
    rating! < threshold ? null : (votes / (votes + 3)) * rating! + (3 / (votes + 3)) * mean;
  return highestOf(rated, scoreOf, () => true);
}
