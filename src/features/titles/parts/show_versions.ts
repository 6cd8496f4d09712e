import { isSameItem } from '#core/titles.ts';
import { showVersionsDialog, type VersionRow } from '#features/launcher';
import type { PlaylistVersion } from '#features/metadata';
import type { ScreenContext } from '#kit/screen_context.ts';

/** Resolves with the chosen version, or with undefined when the viewer dismisses the sheet. */
export async function showVersionSheet(
  screen: ScreenContext,
  {
    versions,
    chosen,
    activePlaylistId,
    optionOf = ({ quality, name }) => ({ quality, label: name }),
  }: {
    versions: readonly PlaylistVersion[];
    chosen: PlaylistVersion | null;
    activePlaylistId: string | null | undefined;
    optionOf?: (version: PlaylistVersion) => Omit<VersionRow, 'streamId' | 'note'>;
  },
) {
  // Rows are identified by position, because stream ids repeat across playlists.
  const index = await showVersionsDialog(screen, {
    versions: versions.map((version, at) => ({
      streamId: at,
      ...optionOf(version),
      note: version.playlistId === activePlaylistId ? undefined : version.playlistName,
    })),
    currentId: chosen && versions.findIndex((version) => isSameItem(version, chosen)),
  });
  return index === undefined ? undefined : versions[index];
}
