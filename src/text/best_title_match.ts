import { languageRank } from './language_rank.ts';
import { foldedTitleKey } from './title_keys.ts';
import { parseTitleYear } from './title_years.ts';

export interface MatchCandidate {
  /** As the provider writes it, with year and language. */
  rawName: string;
  title: string;
  tmdbId: number | null;
}
export interface WantedTitle {
  title: string;
  tmdbId: number | null;
}

/**
 * Returns the candidate with the wanted title that best suits the language. Returns none when the candidates have
 * different years, because a remake would be as likely as the wanted film.
 */
export function pickBestTitleMatch<Candidate extends MatchCandidate>(
  candidates: readonly Candidate[],
  wanted: WantedTitle,
  uiLanguage: string,
): Candidate | null {
  const key = foldedTitleKey(wanted.title);
  if (!key) return null;
  const wantedYear = parseTitleYear(wanted.title);
  const years: number[] = [];
  let best: { candidate: Candidate; rank: number } | null = null;
  for (const candidate of candidates) {
    const { rawName, title, tmdbId } = candidate;
    if (isId(wanted.tmdbId) && isId(tmdbId) && tmdbId !== wanted.tmdbId) continue;
    if (foldedTitleKey(rawName) !== key && foldedTitleKey(title) !== key) continue;
    const year = parseTitleYear(rawName);
    if (year !== null) {
      if (wantedYear !== null && Math.abs(year - wantedYear) >= 2) continue;
      years.push(year);
    }
    const rank = languageRank(rawName, uiLanguage);
    if (!best || rank < best.rank) best = { candidate, rank };
  }
  return Math.max(...years) - Math.min(...years) > 1 ? null : (best?.candidate ?? null);
}

const isId = (tmdbId: number | null) => tmdbId !== null && tmdbId >= 1;
