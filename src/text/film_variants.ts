import { type MatchCandidate, pickBestTitleMatch, type WantedTitle } from './best_title_match.ts';
import { languageRank } from './language_rank.ts';
import { parseTitleYear } from './title_years.ts';

/** The fields of a catalogue film that describe its versions. */
interface FilmWithVariants {
  streamId: number;
  name: string;
  displayName?: string | null;
  tmdbId?: number | null;
  containerExtension?: string | null;
  rawName?: string | null;
  /** One for each of `resolutions`. */
  rawNames: readonly string[];
  resolutions: readonly { streamId: number; isBackup: boolean; containerExtension?: string | null }[];
}

/** One playable version of a film. */
export interface MovieQualityVariant extends MatchCandidate {
  streamId: number;
  containerExtension: string | null;
}

/** Lists every version of each film. Films without stored version names are left out. */
export const expandMovieVariants = (movies: readonly FilmWithVariants[]): MovieQualityVariant[] =>
  movies.flatMap((movie) => {
    if (movie.rawNames.length !== movie.resolutions.length) return [];
    const title = movie.displayName ?? movie.name;
    return movie.resolutions.map((variant, i) => {
      // A backup is played through the film's main stream.
      const { streamId, containerExtension = null } = variant.isBackup ? movie : variant;
      const rawName = variant.isBackup ? (movie.rawName ?? title) : movie.rawNames[i]!;
      return { streamId, rawName, title, tmdbId: movie.tmdbId ?? null, containerExtension };
    });
  });

/** `titleKeys` belong to the films with the wanted TMDB id. More than one means that the provider mixed up titles. */
export function pickBestMovieVariant<Variant extends MatchCandidate>(
  variants: readonly Variant[],
  titleKeys: ReadonlySet<string>,
  wanted: WantedTitle,
  uiLanguage: string,
) {
  if (titleKeys.size > 1) {
    const match = pickBestTitleMatch(variants, wanted, uiLanguage);
    if (match) return match;
    if (new Set(variants.map(({ rawName }) => parseTitleYear(rawName))).size !== 1) return null;
  }
  return pickBestLanguageVariant(variants, uiLanguage);
}

export function pickBestLanguageVariant<Variant extends MatchCandidate>(
  variants: readonly Variant[],
  uiLanguage: string,
) {
  const ranks = variants.map(({ rawName }) => languageRank(rawName, uiLanguage));
  return variants[ranks.indexOf(Math.min(...ranks))] ?? null;
}
