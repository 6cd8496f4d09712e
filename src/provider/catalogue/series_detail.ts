import type * as Api from '#api/index.ts';
import { addTo } from '#core/add_to.ts';
import {
  isObject,
  objectsOf,
  positiveIntOf,
  type Row,
  realOf,
  textOf,
  wholeNumberOf,
} from '#core/read_values.ts';
import { seasonEpisodeEntries } from '#text/season_rows.ts';
import { type MediaCredits, mediaCreditsFromJson, type XrayGender, xrayGenderOf } from './media_credits.ts';
import { durationOf } from './row_facts.ts';
import { seasonEpisodes } from './season_episodes.ts';
import type { TitleDescription } from './title_description.ts';

/** What the page of a series shows beyond its row in the catalogue. */
export interface SeriesDetail extends TitleDescription {
  readonly seasons: readonly SeasonSummary[];
  /** Some providers list no seasons: the numbers here are the ones that count. */
  readonly episodesBySeason: ReadonlyMap<number, readonly EpisodeItem[]>;
  /** The provider files all seasons as one, so the numbers are those that the episodes name. */
  readonly areSeasonsNamed?: boolean;
  readonly name: string | null;
  readonly cover: string | null;
  readonly backdropUrl: string | null;
  readonly tmdbCast: readonly CreditPerson[] | null;
  readonly rating: number | null;
  readonly tmdbId: number | null;
  readonly logoUrl: string | null;
  readonly trailerUrl: string | null;
  readonly xray: MediaCredits | null;
}
export interface SeasonSummary {
  readonly seasonNumber: number;
  readonly name: string | null;
  readonly episodeCount: number;
}
export interface EpisodeItem {
  /** The id of the episode's stream. */
  readonly id: string;
  readonly episodeNum: number;
  /** Empty when the provider only names series and number. */
  readonly title: string;
  readonly containerExtension: string;
  readonly season: number;
  readonly plot: string | null;
  readonly duration: string | null;
  readonly releaseDate: string | null;
  readonly rating: number | null;
  readonly movieImage: string | null;
  readonly videoWidth: number | null;
  readonly videoHeight: number | null;
}
export interface CreditPerson {
  readonly id: number;
  readonly name: string;
  readonly character: string | null;
  readonly profileUrl: string | null;
  readonly gender: XrayGender | null;
}

export const sortedSeasonNumbers = ({ episodesBySeason }: Pick<SeriesDetail, 'episodesBySeason'>) =>
  [...episodesBySeason.keys()].sort((a, b) => a - b);

/** Specials are listed as season 0, which is none. */
export const countSeasons = (numbers: Iterable<number>) => [...numbers].filter((season) => season > 0).length;

/** What the provider calls its specials. The other seasons go by their number. */
export const specialsNameOf = ({ seasons }: Pick<SeriesDetail, 'seasons'>) =>
  seasons.find(({ seasonNumber }) => seasonNumber === 0)?.name || null;

/** Reads the backend's response. */
export const seriesDetailFromJson = (object: Api.Unread<Api.SeriesDetail>): SeriesDetail => ({
  seasons: objectsOf(object.seasons).map((season: Api.Unread<Api.Season>) => ({
    seasonNumber: wholeNumberOf(season.seasonNumber) ?? 0,
    name: textOf(season.name),
    episodeCount: wholeNumberOf(season.episodeCount) ?? 0,
  })),
  episodesBySeason: episodesBySeason(object.episodes, textOf(object.name) ?? '', episodeFromJson),
  name: textOf(object.name),
  cover: textOf(object.cover),
  plot: textOf(object.plot),
  backdropUrl: textOf(object.backdropUrl),
  cast: textOf(object.cast),
  tmdbCast: Array.isArray(object.tmdbCast) ? objectsOf(object.tmdbCast).map(readCreditPerson) : null,
  director: textOf(object.director),
  genre: textOf(object.genre),
  releaseDate: textOf(object.releaseDate),
  rating: typeof object.rating === 'number' ? object.rating : null,
  tmdbId: positiveIntOf(object.tmdbId),
  logoUrl: textOf(object.logoUrl),
  trailerUrl: textOf(object.trailerUrl),
  xray: isObject(object.xray) ? mediaCreditsFromJson(object.xray) : null,
  durationSecs: wholeNumberOf(object.durationSecs),
});

export const readCreditPerson = (object: Api.Unread<Api.Credit>): CreditPerson => ({
  id: wholeNumberOf(object.id) ?? 0,
  name: textOf(object.name) ?? '',
  character: textOf(object.character),
  profileUrl: textOf(object.profileUrl),
  gender: xrayGenderOf(object.gender),
});

const episodeFromJson = (object: Api.Unread<Api.Episode>) => ({
  episodeNum: wholeNumberOf(object.episodeNum) ?? 0,
  title: textOf(object.title) ?? '',
  containerExtension: textOf(object.containerExtension) || 'mp4',
  plot: textOf(object.plot),
  duration: durationOf(object.duration),
  releaseDate: textOf(object.releaseDate),
  rating: realOf(object.rating),
  movieImage: textOf(object.movieImage),
  videoWidth: wholeNumberOf(object.videoWidth),
  videoHeight: wholeNumberOf(object.videoHeight),
});

/**
 * Episodes by the season under which they are listed, which overrules the one that they name. One without an
 * id cannot be played and is left out.
 */
export function episodesBySeason(
  episodes: unknown,
  seriesName: string,
  read: (object: Row) => Omit<EpisodeItem, 'id' | 'season'>,
) {
  const seasons = new Map<number, EpisodeItem[]>();
  for (const [season, object] of seasonEpisodeEntries(episodes)) {
    const id = textOf(object.id);
    if (!id) continue;
    addTo(seasons, season, { id, season, ...read(object) });
  }
  for (const [season, list] of seasons) seasons.set(season, seasonEpisodes(list, seriesName));
  return seasons;
}
