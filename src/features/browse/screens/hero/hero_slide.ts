import type { TFunction } from 'i18next';
import { yearOf } from '#core/read_values.ts';
import type { TitleKind } from '#core/titles.ts';
import type { FilmDetail } from '#features/catalogue';
import { normalisedRating, runtimeLabel } from '#features/catalogue';
import { primaryQualityLabel } from '#features/posters';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { catalogueItemKey } from '../../hub_data/hub.ts';

/** What the three hero carousels show of a film or a series. */
export interface HeroSlide {
  readonly key: string;
  readonly kind: TitleKind;
  readonly tmdbId: number | null;
  readonly title: string;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly logoUrl: string | null;
  readonly overview: string | null;
  readonly year: number | null;
  readonly runtime: string | null;
  readonly genre: string | null;
  readonly quality: string | null;
  readonly rating: number | null;
}

export interface HeroProps {
  slides: readonly HeroSlide[];
  onSelect: (index: number) => void;
  onPlay: (index: number) => void;
  /** False while the hero's tab is hidden. */
  autoPlay: boolean;
}

const firstGenre = (text: string | null | undefined, separator: RegExp) =>
  text
    ?.split(separator)
    .map((part) => part.trim())
    .find(Boolean) ?? null;

export const movieSlide = (
  t: TFunction,
  movie: Film,
  title: string,
  detail: FilmDetail | undefined,
  scale: 5 | 10,
): HeroSlide => ({
  key: catalogueItemKey(movie),
  kind: 'movie',
  tmdbId: movie.tmdbId,
  title,
  posterUrl: movie.logo || null,
  backdropUrl: detail?.backdropUrl || movie.backdropUrl || null,
  logoUrl: detail?.logoUrl || null,
  overview: detail?.plot?.trim() || null,
  year: yearOf(detail?.releaseDate?.match(/\d{4}/)?.[0]),
  runtime: (detail && runtimeLabel(t, detail)) || null,
  genre: firstGenre(detail?.genre, /[,/]/),
  quality: primaryQualityLabel(movie),
  // A detail without TMDB data repeats the provider's rating, on the provider's scale.
  rating:
    detail?.rating && detail.rating !== movie.rating ? detail.rating : normalisedRating(movie.rating, scale),
});

export const seriesSlide = (
  series: Series,
  title: string,
  scale: 5 | 10,
  perEpisode: (minutes: string) => string,
): HeroSlide => ({
  key: catalogueItemKey(series),
  kind: 'series',
  tmdbId: series.tmdbId,
  title,
  posterUrl: series.cover || null,
  backdropUrl: series.backdropUrl || null,
  logoUrl: null,
  overview: series.plot?.trim() || null,
  year: yearOf(series.releaseDate?.match(/\d{4}/)?.[0]),
  runtime: series.episodeRunTime && series.episodeRunTime !== '0' ? perEpisode(series.episodeRunTime) : null,
  genre: firstGenre(series.genre, /,/),
  quality: primaryQualityLabel(series),
  rating: normalisedRating(series.rating, scale),
});
