import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { openSurface } from '#host/testing/surface.ts';
import { type Provider, startProvider } from './index.ts';
import { readClock } from './testing.ts';

/** Ten minutes of a channel play in real time, though faster than they last. */
const LONG = { timeout: 300_000 };

type Host = Awaited<ReturnType<typeof createTestPlatform>>;
type PlayerEvent = Parameters<Parameters<Host['createPlayer']>[0]>[0];
let host: Host;
let provider: Provider;
beforeAll(async () => {
  host = await createTestPlatform();
  provider = await startProvider({ pace: 110 });
});
afterAll(async () => {
  await provider.close();
  await host.dispose();
});

async function play(
  address: string,
  options = {},
  opening: { startSeconds?: number; isPaused?: boolean } = {},
) {
  const events: PlayerEvent[] = [];
  const player = host.createPlayer((event) => events.push(event), { ao: 'null', ...options });
  await player.open({ address, ...opening });
  const positions = () => events.flatMap((event) => (event.kind === 'position' ? [event.seconds] : []));
  return { player, events, positions };
}

/** The time in the first picture that comes. */
async function clockOf(player: ReturnType<Host['createPlayer']>) {
  const surface = await openSurface(player);
  const { value: picture } = await surface.frames.next();
  surface.close();
  if (!picture) throw new Error('no picture');
  const { width, height, pixels } = picture;
  return readClock({ width, height }, (x, y) => pixels[(y * width + x) * 4]!);
}

it(
  'sends a channel for ten minutes without a gap, though its clip starts again and again',
  LONG,
  async () => {
    const { player, events, positions } = await play(`${provider.address}/live/demo/demo/3.ts`, {
      speed: '100',
      // Nobody looks at the pictures, and decoding all of them takes ten times the work.
      framedrop: 'decoder+vo',
    });
    await vi.waitFor(() => expect(positions().at(-1)).toBeGreaterThan(600), 240_000);
    const steps = positions().flatMap((seconds, at) => (at ? seconds - positions()[at - 1]! : []));
    expect(Math.min(...steps)).toBeGreaterThan(0);
    expect(events).not.toContainEqual(expect.objectContaining({ kind: 'error' }));
    expect(events).not.toContainEqual({ kind: 'completed', value: true });
    await player.close();
  },
);

it('jumps to any place in a film that comes as mp4, which lasts as long as it says', async () => {
  // The host makes the pictures of larger films smaller, which moves the clock.
  const film = [...provider.catalogue.films()].find(
    ({ container, quality, title }) => container === 'mp4' && quality === 'HD' && title.runtimeMinutes > 61,
  )!;
  const address = `${provider.address}/movie/demo/demo/${provider.catalogue.filmId(film)}.mp4`;
  const { player, events } = await play(address, {}, { startSeconds: 3605, isPaused: true });
  expect(await clockOf(player)).toMatch(/^01:00:0[3-5]$/);
  const lengths = events.flatMap((event) => (event.kind === 'duration' ? [event.seconds] : []));
  expect(lengths.at(-1)! / 60).toBeCloseTo(film.title.runtimeMinutes, 1);
  await player.close();
});

it('shows the minute of the past that was asked for', async () => {
  const yesterday = provider.clock.text(Date.now() / 1000 - 86_400).slice(0, 10);
  const { player, positions } = await play(
    `${provider.address}/timeshift/demo/demo/30/${yesterday}:14-35/2.ts`,
    {},
    { isPaused: true },
  );
  await vi.waitFor(() => expect(positions().length).toBeGreaterThan(0));
  expect(await clockOf(player)).toMatch(/^14:35:0[0-2]$/);
  await player.close();
});

it('plays a channel whose HLS parts have no ending, and asks for each of them once', LONG, async () => {
  provider.troubles.hidesEndings = true;
  const calls = vi.spyOn(provider.weather, 'strike');
  const { player, events, positions } = await play(`${provider.address}/live/demo/demo/3.m3u8`);
  await vi.waitFor(() => expect(positions().at(-1)! - positions()[0]!).toBeGreaterThan(40), 240_000);
  const paths = calls.mock.calls.map(([, path]) => path);
  const parts = paths.filter((path) => path.startsWith('/hls/'));
  const playlists = paths.filter((path) => path.endsWith('.m3u8'));
  expect(parts).toEqual([...new Set(parts)]);
  // One for each part of four seconds, and two for the opening.
  expect(playlists.length).toBeLessThan(parts.length + 4);
  expect(events).not.toContainEqual(expect.objectContaining({ kind: 'error' }));
  await player.close();
});
