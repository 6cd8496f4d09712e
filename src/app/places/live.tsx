import { DemoChannelsBanner } from '#features/explorer';
import { LiveTvScreen, openChannelLink, TvLiveScreen } from '#features/live';
import { useScreen } from '#kit/screen_context.ts';
import type { Places } from '../places.ts';
import { useServices } from '../services.ts';
import playlists from './playlists.tsx';

export default {
  tabs: { liveTv: { Page: LiveTvPage, warmUp: ({ liveView }) => liveView.loadMissing() } },
  links: { 'content/live': { open: openChannelLink } },
  tvTabs: { liveTv: { Page: TvLivePage } },
} satisfies Places;

function LiveTvPage({ isActive }: { isActive: boolean }) {
  const services = useServices();
  const screen = useScreen();
  const addSource = () => void playlists.header.playlists.open(screen, services);
  return (
    <LiveTvScreen
      isActive={isActive}
      onAddSource={addSource}
      demoChannels={<DemoChannelsBanner onAddSource={addSource} />}
    />
  );
}

function TvLivePage({ isActive }: { isActive: boolean }) {
  const services = useServices();
  const screen = useScreen();
  const pickSourceFromLiveScreen = () => {
    if (!services.playlistSwitcher.isSwitching) void playlists.header.playlists.open(screen, services);
  };
  return <TvLiveScreen isActive={isActive} onAddSource={pickSourceFromLiveScreen} />;
}
