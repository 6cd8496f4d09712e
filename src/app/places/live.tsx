import { LiveTvScreen } from '../../features/live/index.ts';
import { useScreen } from '../../ui/kit/screen_context.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';
import playlists from './playlists.tsx';

export default {
  tabs: { liveTv: { Page: LiveTvPage, warmUp: ({ liveView }) => liveView.loadMissing() } },
} satisfies Places;

function LiveTvPage({ isActive }: { isActive: boolean }) {
  const services = useServices();
  const screen = useScreen();
  const addSource = () => void playlists.header.playlists.open(screen, services);
  return <LiveTvScreen isActive={isActive} onAddSource={addSource} />;
}
