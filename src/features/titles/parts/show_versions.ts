import { isSameItem } from '#core/titles.ts';
import { showVersionsDialog, type VersionRow } from '#features/launcher';
import type { StreamSource } from '#features/metadata';
import type { ScreenContext } from '#kit/screen_context.ts';

/** Resolves with the chosen source, or with undefined when the viewer dismisses the sheet. */
export async function showVersionSheet(
  screen: ScreenContext,
  {
    sources,
    chosen,
    activePlaylistId,
    optionOf = ({ quality, name }) => ({ quality, label: name }),
  }: {
    sources: readonly StreamSource[];
    chosen: StreamSource | null;
    activePlaylistId: string | null | undefined;
    optionOf?: (source: StreamSource) => Omit<VersionRow, 'streamId' | 'note'>;
  },
) {
  // Rows are identified by position, because stream ids repeat across playlists.
  const index = await showVersionsDialog(screen, {
    versions: sources.map((source, at) => ({
      streamId: at,
      ...optionOf(source),
      note: source.playlistId === activePlaylistId ? undefined : source.playlistName,
    })),
    currentId: chosen && sources.findIndex((source) => isSameItem(source, chosen)),
  });
  return index === undefined ? undefined : sources[index];
}
