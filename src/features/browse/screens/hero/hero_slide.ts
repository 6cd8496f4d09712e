/*
 * Converts film and series records into one slide shape, so that the carousels need not know which
 * of the two they show. Both builders start from the known title and replace or add fields after
 * it, with null for text that is absent, which the carousels then leave out. A film draws most of
 * its facts from a detail that may arrive later, so it can be built without one; a series takes
 * them from its own record.
 */
import type { TFunction } from 'i18next';
import { yearOf } from '#core/read_values.ts';
import type { KnownTitle } from '#core/titles.ts';
import type { FilmDetail } from '#features/catalogue';
import { normalisedRating, runtimeLabel } from '#features/catalogue';
import { primaryQualityLabel } from '#features/posters';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { catalogueItemKey } from '../../hub_data/hub.ts';

/** What the three hero carousels show of a film or a series. */
export interface HeroSlide extends KnownTitle {
  /**
   * Identifies the slide as a React key and as a clock round, so it must be unique within a list
   * and stay the same when details arrive.
   */
  readonly key: string;
  readonly logoUrl: string | null;
  readonly overview: string | null;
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

/**
 * Skips blank parts: ' , Drama / Crime' split at commas and slashes gives 'Drama'. Text with no
 * usable part gives null.
 */
const firstGenre = (text: string | null | undefined, separator: RegExp) =>
  text
    ?.split(separator)
    .map((part) => part.trim())
    .find(Boolean) ?? null;

/**
 * The spread comes first so that the fields below win. The year is the first run of four digits in
 * the release date, such as 2019 in '2019-05-01'. For the rating, take a film with 4.2 on a scale
 * of 5: a detail that also says 4.2 is ignored and the normalised 8.4 is shown, while a detail
 * with 7.9 is used directly.
 */
export const filmSlide = (
  t: TFunction,
  film: Film,
  title: KnownTitle,
  detail: FilmDetail | undefined,
  scale: 5 | 10,
): HeroSlide => ({
  ...title,
  key: catalogueItemKey(film),
  backdropUrl: detail?.backdropUrl || title.backdropUrl,
  logoUrl: detail?.logoUrl || null,
  overview: detail?.plot?.trim() || null,
  year: yearOf(detail?.releaseDate?.match(/\d{4}/)?.[0]),
  runtime: (detail && runtimeLabel(t, detail)) || null,
  genre: firstGenre(detail?.genre, /[,/]/),
  quality: primaryQualityLabel(film),
  // A detail without TMDB data repeats the provider's rating, on the provider's scale.
  rating:
    detail?.rating && detail.rating !== film.rating ? detail.rating : normalisedRating(film.rating, scale),
});

/**
 * A running time of '0' counts as unknown. The wording of the running time is passed in, so no
 * translate function is needed here.
 */
export const seriesSlide = (
  series: Series,
  title: KnownTitle,
  scale: 5 | 10,
  perEpisode: (minutes: string) => string,
): HeroSlide => ({
  ...title,
  key: catalogueItemKey(series),
  logoUrl: null,
  overview: series.plot?.trim() || null,
  year: yearOf(series.releaseDate?.match(/\d{4}/)?.[0]),
  runtime: series.episodeRunTime && series.episodeRunTime !== '0' ? perEpisode(series.episodeRunTime) : null,
  genre: firstGenre(series.genre, /,/),
  quality: primaryQualityLabel(series),
  rating: normalisedRating(series.rating, scale),
});
