import { ExplorerScreen, TvHomeScreen } from '#features/explorer';
import type { Places } from '../places.ts';
import { useChoosePlaylist } from './playlists.tsx';

export default {
  tabs: { explorer: { Page: ExplorerPage, reachesUnderHeader: true } },
  tvTabs: { home: { Page: TvHomeScreen } },
} satisfies Places;

function ExplorerPage({ isActive }: { isActive: boolean }) {
  return <ExplorerScreen isActive={isActive} onAddPlaylist={useChoosePlaylist()} />;
}
