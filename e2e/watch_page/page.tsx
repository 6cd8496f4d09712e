import '@fontsource/inter/400.css';
import '@fontsource/inter/600.css';
import '../../src/app/base.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { RootWidget } from '../../src/app/root_widget.tsx';
import { createServices } from '../../src/app/services.ts';
import { startUp } from '../../src/app/start_up.ts';
import { openPlayer, type PlayerLaunch } from '../../src/features/player/index.ts';
import { connectPlatform } from '../../src/platform/bridge.ts';
import type { MediaPlayer } from '../../src/platform/platform.ts';
import { connectBrowserBackButton } from '../../src/ui/kit/navigation/browser_back_button.ts';

/** A home page with nothing on it, from which tests open players in the whole application. */
const platform = await connectPlatform();
const players: MediaPlayer[] = [];
const { services } = await createServices({
  ...platform,
  async createPlayer(...given) {
    const player = await platform.createPlayer(...given);
    players.push(player);
    return player;
  },
});
await startUp(services);
connectBrowserBackButton(services.navigator);
const { settings } = await services.platform.device.launch();

const tools = {
  services,
  /** All that were ever made, the closed ones too. */
  players,
  /** A film of ten minutes. */
  clip: new URL('/clips/hd/600.mkv', settings.KORVELLO_DEMO_ADDRESS).href,
  /** What the player told of its progress, in seconds. */
  progress: [] as [position: number, duration: number][],
  open(launch: Partial<PlayerLaunch>) {
    void openPlayer(services, {
      ...{ streamUrl: '', title: 'A film', isLive: false },
      onProgress: (position, duration) =>
        void tools.progress.push([Math.round(position / 1000), Math.round(duration / 1000)]),
      ...launch,
    });
  },
};
declare global {
  var watch: typeof tools;
}
globalThis.watch = tools;

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <RootWidget services={services}>
      <p>Home</p>
    </RootWidget>
  </StrictMode>,
);
