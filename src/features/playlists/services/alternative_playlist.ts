import type { TitleKind } from '#core/titles.ts';
import { mayHaveTitles, type Playlist } from './playlist.ts';

/** What the active playlist lacks: films, series, or anything that has a page of its own. */
export type LiveOnlyContentKind = TitleKind | 'matchable';

const countOf = ({ movieCount, seriesCount }: Playlist, kind: LiveOnlyContentKind) =>
  (kind === 'series' ? 0 : movieCount) + (kind === 'movie' ? 0 : seriesCount);

/**
 * Finds the other playlist with most of that content. The counts of servers and portals may not be known yet.
 */
export function findAlternativePlaylist(
  playlists: readonly Playlist[],
  activeId: string | undefined,
  kind: LiveOnlyContentKind,
): Playlist | null {
  const others = playlists.filter(
    (playlist) =>
      playlist.id !== activeId &&
      mayHaveTitles(playlist) &&
      (playlist.type !== 'm3u' || countOf(playlist, kind) > 0),
  );
  return others.sort((one, other) => countOf(other, kind) - countOf(one, kind))[0] ?? null;
}
