import { serveFilm } from '#host/testing/film_server.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

interface Seen {
  seconds: number;
  audio: string;
}
let film: Awaited<ReturnType<typeof serveFilm>>;
test.beforeAll(async () => {
  await buildPage('e2e/support/player_page');
  film = await serveFilm('e2e/support/clips/two_languages.mkv'); // 320×180
});
test.afterAll(() => film.close());
test.beforeEach(async ({ page }) => {
  await page.goto('/player_page/index.html');
  await page.waitForFunction(() => 'players' in globalThis);
});

test('a served film moves on the canvas, jumps and changes its language', async ({ page }) => {
  await page.evaluate(async (address) => {
    const seen = { seconds: 0, audio: '' };
    Object.assign(globalThis, { seen });
    globalThis.player = players.createPlayer((event) => {
      if (event.kind === 'position') seen.seconds = event.seconds;
      if (event.kind === 'track') seen.audio = event.audio ?? '';
    });
    players.show([{ player, width: 320, height: 180 }]);
    await player.open({ address });
  }, `${film.origin}/film`);
  const seen = () => page.evaluate(() => (globalThis as never as { seen: Seen }).seen);
  const picture = () => page.locator('canvas').screenshot();

  await page.waitForFunction(() => players.pictures[0]);
  await expect.poll(async () => (await seen()).seconds).toBeGreaterThan(0.3);
  const first = await picture();
  await expect.poll(async () => first.equals(await picture())).toBe(false);

  await page.evaluate(() => player.seek(15));
  await expect.poll(async () => (await seen()).seconds).toBeGreaterThanOrEqual(15);
  expect((await seen()).audio).toBe('1');
  await page.evaluate(() => player.selectTrack('audio', '2'));
  await expect.poll(async () => (await seen()).audio).toBe('2');
});

test('a paused picture follows the size and the fit of its surface', async ({ page }) => {
  await page.evaluate(async (address) => {
    globalThis.player = players.createPlayer();
    players.show([{ player, width: 360, height: 360 }]);
    await player.open({ address, startSeconds: 10, isPaused: true });
  }, `${film.origin}/film`);
  /** Applies the style, and returns the picture's position and the size of the frames sent for it. */
  const shown = (style: { width: number; height: number; fit?: 'cover' | 'fill'; renderScale?: number }) =>
    page.evaluate(async (given) => {
      players.show([{ player, ...given }]);
      const { width, height } = await createImageBitmap(document.querySelector('canvas')!);
      return { ...players.pictures[0], sent: `${width}×${height}` };
    }, style);

  const scale = await page.evaluate(() => devicePixelRatio);
  const [width, height] = [160 / scale, 90 / scale];
  const cases = [
    [
      { width: 360, height: 360 },
      { left: 0, top: 78.75, width: 360, height: 202.5, sent: '320×180' },
    ],
    [
      { width: 360, height: 360, fit: 'cover' },
      { left: -140, top: 0, width: 640, height: 360 },
    ],
    [
      { width: 360, height: 360, fit: 'fill' },
      { left: 0, top: 0, width: 360, height: 360 },
    ],
    [
      { width, height },
      { left: 0, top: 0, width, height, sent: '160×90' },
    ],
    [
      { width, height, renderScale: 0.5 },
      { left: 0, top: 0, width, height, sent: '80×45' },
    ],
  ] as const;
  for (const [style, expected] of cases) await expect.poll(() => shown(style)).toMatchObject(expected);
});

test('more players than a browser opens connections show their pictures side by side', async ({ page }) => {
  await page.evaluate(async (address) => {
    const made = Array.from({ length: 8 }, () => players.createPlayer());
    players.show(made.map((player) => ({ player, width: 160, height: 90 })));
    await Promise.all(made.map((player) => player.open({ address })));
  }, `${film.origin}/film`);
  await expect.poll(() => page.evaluate(() => players.pictures.filter(Boolean).length)).toBe(8);
  await page.screenshot({ path: test.info().outputPath('eight.png') });
});

test('the surface is black between films and shows the last one on a new mount', async ({ page }) => {
  const seen = await page.evaluate(async (address) => {
    const player = players.createPlayer();
    const pictures: boolean[] = [];
    const nextPicture = () =>
      new Promise<void>((resolve) => {
        players.onPicture = () => {
          pictures.push(players.pictures[0] !== null);
          if (players.pictures[0]) resolve();
        };
      });
    const box = { player, width: 320, height: 180 };
    players.show([box]);
    for (let n = 0; n < 10; n++) {
      const next = nextPicture();
      await player.open({ address });
      await next;
    }
    const again = nextPicture();
    players.show([]);
    players.show([box]);
    await again;
    return pictures;
  }, `${film.origin}/film`);
  expect(seen).toEqual([...Array.from({ length: 19 }, (_, at) => at % 2 === 0), true]);
});
