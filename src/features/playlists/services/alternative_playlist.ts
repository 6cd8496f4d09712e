import { isLiveOnly, type Playlist } from './playlist.ts';

/** What the active playlist lacks: films, series, or anything that has a page of its own. */
export type LiveOnlyContentKind = 'movies' | 'series' | 'matchable';

const countOf = ({ movieCount, seriesCount }: Playlist, kind: LiveOnlyContentKind) =>
  (kind === 'series' ? 0 : movieCount) + (kind === 'movies' ? 0 : seriesCount);

/** The other playlist that has most of it. Of servers and portals the counts may not be known yet. */
export function findAlternativePlaylist(
  playlists: readonly Playlist[],
  activeId: string | undefined,
  kind: LiveOnlyContentKind,
): Playlist | null {
  const others = playlists.filter(
    (playlist) =>
      playlist.id !== activeId &&
      !isLiveOnly(playlist) &&
      (playlist.type !== 'm3u' || countOf(playlist, kind) > 0),
  );
  return others.sort((one, other) => countOf(other, kind) - countOf(one, kind))[0] ?? null;
}
