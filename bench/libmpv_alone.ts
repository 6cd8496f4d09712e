import { setTimeout as wait } from 'node:timers/promises';
import * as libmpv from '#host/player/libmpv.ts';
import { takeEvents } from '#host/player/libmpv_events.ts';
import { engineOptions } from '../src/features/player/engine/engine_options.ts';

export const SIZE = { width: 1280, height: 720 };

/** Reads all events. libmpv waits before it plays a file, and before it leaves one, until its hook is answered. */
export function answerHooks(player: libmpv.Handle) {
  for (const event of takeEvents(player)) if (event.name === 'hook') libmpv.continueHook(player, event.id);
}

/** Resolves when the file that is being opened has a frame. */
export async function waitForFrame(player: libmpv.Handle, renderer: libmpv.Handle) {
  while (!libmpv.hasNewFrame(renderer)) {
    answerHooks(player);
    await wait(1);
  }
}

/** libmpv with a picture in memory, shown to nobody. */
export function startAlone({ isLive = true } = {}) {
  const player = libmpv.createPlayer({
    vo: 'libmpv',
    ao: 'null',
    idle: 'yes',
    ytdl: 'no',
    ...Object.fromEntries(engineOptions({ isLive, device: { isTvDevice: false, performanceTier: 'high' } })),
  });
  const renderer = libmpv.createRenderer(player);
  const frame = libmpv.renderParameters({
    size: [SIZE.width, SIZE.height],
    format: 'rgba',
    stride: BigInt(SIZE.width * 4),
    pixels: Buffer.alloc(SIZE.width * SIZE.height * 4),
    waitForTime: [0],
  });
  return {
    async open(address: string, startSeconds = 0) {
      libmpv.command(player, 0, ['set', 'start', startSeconds ? String(startSeconds) : 'none']);
      answerHooks(player);
      libmpv.hasNewFrame(renderer);
      libmpv.command(player, 0, ['loadfile', address]);
      await waitForFrame(player, renderer);
      await libmpv.render(renderer, frame);
    },
    stop: () => libmpv.command(player, 0, ['stop']),
    async close() {
      await libmpv.freeRenderer(renderer);
      await libmpv.freePlayer(player);
    },
  };
}
