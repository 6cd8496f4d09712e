import { StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { type PictureRectangle, VideoSurface } from '#features/player';
import { connectPlatform } from '#platform/bridge.ts';
import type { PictureFit, PlayerEvent } from '#platform/contract.ts';
import type { MediaPlayer } from '#platform/platform.ts';

export interface Shown {
  player: MediaPlayer;
  width: number;
  height: number;
  fit?: PictureFit;
  renderScale?: number;
}

const platform = await connectPlatform();
const root = createRoot(document.getElementById('root')!);

const tools = {
  /** The picture's rectangle on each surface, in order. */
  pictures: [] as (PictureRectangle | null)[],
  onPicture: () => {},
  createPlayer(onEvent: (event: PlayerEvent) => void = () => {}) {
    return platform.createPlayer(onEvent, { ao: 'null' });
  },
  show(surfaces: Shown[]) {
    const boxes = surfaces.map(({ width, height, ...props }, at) => (
      <div key={at} style={{ width, height }}>
        <VideoSurface
          {...props}
          onPicture={(rectangle) => {
            tools.pictures[at] = rectangle;
            tools.onPicture();
          }}
        />
      </div>
    ));
    flushSync(() => root.render(<StrictMode>{boxes}</StrictMode>));
  },
};
declare global {
  var players: typeof tools;
  /** For tests that need only one. */
  var player: MediaPlayer;
}
globalThis.players = tools;
