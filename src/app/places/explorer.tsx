import { ExplorerScreen, TvHomeScreen } from '#features/explorer';
import { useScreen } from '#kit/screen_context.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';
import playlists from './playlists.tsx';

export default {
  tabs: { explorer: { Page: ExplorerPage, reachesUnderHeader: true } },
  tvTabs: { home: { Page: TvHomeScreen } },
} satisfies Places;

function ExplorerPage({ isActive }: { isActive: boolean }) {
  const services = useServices();
  const screen = useScreen();
  const addSource = () => void playlists.header.playlists.open(screen, services);
  return <ExplorerScreen isActive={isActive} onAddSource={addSource} />;
}
