import type * as Api from '#api/index.ts';
import { textOf, wholeNumberOf } from '#core/read_values.ts';
import type { PlaylistItem } from '#core/titles.ts';

/** One version of a title in a playlist. */
export interface PlaylistVersion extends PlaylistItem {
  readonly quality: string;
  readonly name: string;
  readonly qualityScore: number;
  readonly playlistName: string;
}

/** A row without a playlist belongs to the active one. */
export const parsePlaylistVersion = (
  row: Api.Unread<Api.TitleVersion>,
  activePlaylistId: string | null,
): PlaylistVersion => ({
  id: textOf(row.streamId) ?? '',
  quality: textOf(row.quality) ?? 'SD',
  name: textOf(row.name) ?? '',
  qualityScore: wholeNumberOf(row.qualityScore) ?? 0,
  playlistId: textOf(row.playlistId) ?? activePlaylistId ?? '',
  playlistName: textOf(row.sourcePlaylist ?? row.playlistName) ?? 'Playlist',
});

const RANKS: [pattern: RegExp, rank: number][] = [
  [/4k|uhd|2160/i, 4],
  [/1080|fhd|blu-?ray/i, 3],
  [/720|hd/i, 2],
  [/480|sd/i, 1],
];
export const playlistVersionRank = ({ quality }: Pick<PlaylistVersion, 'quality'>) =>
  RANKS.find(([pattern]) => pattern.test(quality))?.[1] ?? 0;

/** Returns a copy with the preferred version first. */
export const sortPlaylistVersions = (versions: readonly PlaylistVersion[]) =>
  [...versions].sort(
    (a, b) => playlistVersionRank(b) - playlistVersionRank(a) || b.qualityScore - a.qualityScore,
  );
