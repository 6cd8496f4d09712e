import type * as Api from '#api/index.ts';
import {
  isObject,
  objectsOf,
  positiveIntOf,
  type Row,
  realOf,
  rowOf,
  textOf,
  wholeNumberOf,
} from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import { readTmdbId } from '#text/row_values.ts';
import { type MediaCredits, mediaCreditsFromJson } from './media_credits.ts';
import type { Film } from './records.ts';
import { describedOf, durationOf, firstTextOf } from './row_facts.ts';
import { type CreditPerson, readCreditPerson } from './series_detail.ts';
import { readId } from './stored_forms.ts';
import type { TitleDescription } from './title_description.ts';

/** What a detail page and the player know of a film. */
export interface FilmDetail extends TitleDescription {
  readonly streamId: number;
  readonly name: string;
  /** In the provider's own format. */
  readonly duration: string | null;
  readonly rating: number | null;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly tmdbId: number | null;
  readonly logoUrl: string | null;
  readonly containerExtension: string | null;
  readonly added: string | null;
  readonly categoryId: string | null;
  readonly tmdbCast: readonly CreditPerson[] | null;
  readonly trailerUrl: string | null;
  readonly xray: MediaCredits | null;
  readonly videoWidth: number | null;
  readonly videoHeight: number | null;
}

/** Parses a "get_vod_info" response. Some servers leave the stream id out of it. */
export function filmDetailFromXtreamInfo(answer: Row, requestedId: number): FilmDetail {
  const [info, film] = [answer.info, answer.movie_data].map(rowOf) as [Row, Row];
  const video = rowOf(info.video);
  return {
    streamId: wholeNumberOf(film.stream_id) ?? requestedId,
    name: providerText(film.name) ?? providerText(info.name) ?? '',
    plot: factOf(info.plot) ?? factOf(info.description),
    cast: factOf(info.cast),
    director: factOf(info.director),
    genre: factOf(info.genre),
    releaseDate: factOf(info.releasedate) ?? factOf(info.release_date),
    duration: durationOf(info.duration),
    durationSecs: wholeNumberOf(info.duration_secs),
    rating: realOf(info.rating),
    posterUrl: providerText(info.movie_image) ?? providerText(info.cover_big),
    backdropUrl: Array.isArray(info.backdrop_path)
      ? firstTextOf(info.backdrop_path)
      : providerText(info.backdrop_path),
    tmdbId: readTmdbId(info),
    containerExtension: providerText(film.container_extension),
    added: providerText(film.added),
    categoryId: providerText(film.category_id),
    logoUrl: null,
    tmdbCast: null,
    trailerUrl: null,
    xray: null,
    videoWidth: wholeNumberOf(video.width),
    videoHeight: wholeNumberOf(video.height),
  };
}

/** Parses the backend's response. Throws when it has no stream id. */
export function filmDetailFromJson(object: Api.Unread<Api.FilmDetail>): FilmDetail {
  const streamId = readId(object.streamId);
  if (streamId === null) throw new Failure('format', 'VodMovieDetail: missing/invalid streamId');
  return {
    streamId,
    name: textOf(object.name) ?? '',
    plot: textOf(object.plot),
    cast: textOf(object.cast),
    director: textOf(object.director),
    genre: textOf(object.genre),
    releaseDate: textOf(object.releaseDate),
    duration: durationOf(object.duration),
    durationSecs: wholeNumberOf(object.durationSecs),
    rating: typeof object.rating === 'number' ? object.rating : null,
    posterUrl: textOf(object.posterUrl),
    backdropUrl: textOf(object.backdropUrl),
    tmdbId: positiveIntOf(object.tmdbId),
    logoUrl: textOf(object.logoUrl),
    containerExtension: textOf(object.containerExtension),
    added: textOf(object.added),
    categoryId: textOf(object.categoryId),
    tmdbCast: Array.isArray(object.tmdbCast) ? objectsOf(object.tmdbCast).map(readCreditPerson) : null,
    trailerUrl: textOf(object.trailerUrl),
    xray: isObject(object.xray) ? mediaCreditsFromJson(object.xray) : null,
    videoWidth: null,
    videoHeight: null,
  };
}

/** What the catalogue says of a film, for playlists that have no detail request. */
export function filmDetailFromCatalogue(film: Film, streamId: number): FilmDetail {
  const version = film.versions.find((one) => one.id === streamId);
  return {
    streamId,
    name: film.displayName ?? film.name,
    posterUrl: film.posterUrl,
    backdropUrl: film.backdropUrl,
    tmdbId: film.tmdbId,
    added: film.addedAt,
    categoryId: film.categoryId,
    containerExtension: version?.containerExtension ?? film.containerExtension,
    plot: null,
    cast: null,
    director: null,
    genre: null,
    releaseDate: null,
    duration: null,
    durationSecs: null,
    rating: null,
    logoUrl: null,
    tmdbCast: null,
    trailerUrl: null,
    xray: null,
    videoWidth: null,
    videoHeight: null,
  };
}

/** Some servers send lists of names where others send a text. */
const providerText = (value: unknown) =>
  Array.isArray(value) ? value.map(textOf).filter(Boolean).join(', ') || null : textOf(value) || null;

const factOf = (value: unknown) => describedOf(providerText(value));
