import type * as Api from '#api/index.ts';
import {
  type ArtworkUrls,
  type BackendTitle,
  backendTitleToJson,
  parseBackendTitle,
} from '#features/metadata';

/** A favourite, or what is offered as one. */
export type FavouriteItem = BackendTitle | FavouriteActor;
export type FavouriteKind = FavouriteItem['kind'];

/** Its members are called like those of a title, because the same tiles show both. */
export interface FavouriteActor
  extends Pick<BackendTitle, 'id' | 'tmdbId' | 'title' | 'posterUrl' | 'overview'> {
  readonly kind: 'actor';
}

/** Favourites are stored in the same form. */
type TitleRow = Api.Unread<Api.TitleCard>;

/** It was saved under the name that it was shown with, which may be the playlist's. */
export function readFavouriteTitle(row: TitleRow, urls: ArtworkUrls): BackendTitle {
  const title = parseBackendTitle(row, urls);
  return { ...title, listedName: title.title };
}

export function readFavouriteActor(row: TitleRow, urls: ArtworkUrls): FavouriteActor {
  const { id, tmdbId, title, posterUrl, overview } = parseBackendTitle(row, urls);
  return { kind: 'actor', id, tmdbId, title, posterUrl, overview };
}

/** Reads back what `writeFavourite` has written. */
export const readFavourite = (row: TitleRow, urls: ArtworkUrls): FavouriteItem =>
  row.type === 'ACTOR' ? readFavouriteActor(row, urls) : readFavouriteTitle(row, urls);

/** The stored form, which the readers read back. */
export function writeFavourite(item: FavouriteItem) {
  if (item.kind !== 'actor') return backendTitleToJson(item);
  const { posterUrl, kind: _, ...actor } = item;
  return { ...actor, type: 'ACTOR', imageUrl: posterUrl };
}
