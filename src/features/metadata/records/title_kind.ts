import type * as Api from '#api/index.ts';
import { textOf } from '#core/read_values.ts';
import type { PlaylistItem, TitleKind } from '#core/titles.ts';

/** Films and series are numbered apart at TMDB, so a title needs both members. */
export interface TmdbTitle {
  readonly kind: TitleKind;
  readonly tmdbId: number;
}

/** "tv", "series", "show" and "episode", in any case, mean a series. Everything else is a film. */
export const titleKindOf = (value: unknown): TitleKind =>
  /^(tv|series|show|episode)$/i.test(String(value)) ? 'series' : 'movie';

/** The title in a playlist, as the backend names it. An id without its playlist means nothing. */
export function readPlaylistItem(
  row: Api.Unread<Pick<Api.TitleCard, 'playlistId' | 'streamId'>>,
): PlaylistItem | undefined {
  const [playlistId, id] = [textOf(row.playlistId), textOf(row.streamId)];
  return playlistId && id ? { playlistId, id } : undefined;
}

/** The kind as TMDB and the backend spell it in paths and queries. */
export const tmdbKind = (kind: TitleKind): 'tv' | 'movie' => (kind === 'series' ? 'tv' : 'movie');

/** Identifies a title in maps and sets: "tv:1399". */
export const contentKey = (kind: TitleKind, tmdbId: number) => `${tmdbKind(kind)}:${tmdbId}`;

const LOOKUP_PREFIX = 'tmdb_lookup_';

/** The explorer's item id for a title that is known by its TMDB id. */
export const tmdbLookupId = (tmdbId: number) => `${LOOKUP_PREFIX}${tmdbId}`;

export function tmdbIdOfLookup(itemId: string) {
  const digits = itemId.startsWith(LOOKUP_PREFIX) ? itemId.slice(LOOKUP_PREFIX.length) : '';
  return /^[1-9]\d*$/.test(digits) ? Number(digits) : null;
}
