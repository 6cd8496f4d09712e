import type { IdSource } from '#features/metadata';
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import { parseYearLoose } from '#text/title_years.ts';
import { tmdbIdsConflict } from '../matching/title_match.ts';
import type { PartialDetail } from './whole_detail.ts';

/** A detail that says where its TMDB id comes from. Without a source, it is the id by which it was requested. */
export type IdentifiedDetail<Detail> = Detail & PartialDetail & { readonly idSource?: IdSource };

/** Marks a TMDB id that the provider names. `requestedId` is the one that the backend only repeats. */
export const withIdSource = <Detail extends Pick<FilmDetail, 'tmdbId'>>(
  detail: Detail | null,
  requestedId: number | null = null,
): IdentifiedDetail<Detail> | null =>
  detail?.tmdbId && detail.tmdbId !== requestedId ? { ...detail, idSource: 'details' } : detail;

/** False when the backend described another film, because its id had only been found by the name. */
export function isSameFilm(local: FilmDetail, fresh: FilmDetail, foundId: number | null | undefined) {
  if (tmdbIdsConflict(local.tmdbId, fresh.tmdbId)) return false;
  if (!foundId || fresh.tmdbId !== foundId) return true;
  const [own, other] = [local, fresh].map(({ releaseDate }) => parseYearLoose(releaseDate));
  return !own || !other || Math.abs(own - other) <= 1;
}
