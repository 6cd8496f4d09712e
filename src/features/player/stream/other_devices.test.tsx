import { beforeEach, expect, it, vi } from 'vitest';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerLaunch } from '../page/player_launch.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage } from '../testing/test_page.ts';

beforeEach(() => {
  vi.useFakeTimers();
});

const watchFilm = (...answers: unknown[]) => watch({}, answers);

/** Opens the page with a backend that gives these responses. */
async function watch(launch: Partial<PlayerLaunch>, answers: unknown[] = []) {
  const calls: string[] = [];
  const call =
    (method: string) =>
    async (path: string, body: unknown): Promise<unknown> => {
      calls.push(`${method} ${path.replace('/player/stream-sentrel', '')}`.trim());
      bodies.push(body);
      return { status: 200, json: () => ({ success: true, data: answers.shift() }) };
    };
  const bodies: unknown[] = [];
  const navigator = new AppNavigator();
  const opened = await openTestPage({
    launch,
    services: {
      navigator,
      http: {
        post: call('POST'),
        put: call('PUT'),
        delete: call('DELETE'),
      },
      playlists: { activePlaylist: { id: 'home' }, accountOf: () => undefined },
      liveTv: { recordRecentChannel() {} },
      liveQuality: { isLiveAutoQualityActive: () => false },
    } as unknown as Partial<PlayerServices>,
  });
  await vi.advanceTimersByTimeAsync(0);
  return { ...opened, navigator, calls, bodies };
}
const conflict = { conflict: true, activeDevice: { deviceName: 'Living room' } };

it('says that it watches, every minute, until the film is closed', async () => {
  const { page, calls, bodies } = await watchFilm();
  expect(bodies).toEqual([
    {
      playlistId: 'home',
      streamType: 'movie',
      streamName: 'A film',
      streamId: null,
      categoryId: null,
      force: false,
    },
  ]);
  await vi.advanceTimersByTimeAsync(120_000);
  page.dispose();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(calls).toEqual(['POST', 'PUT /ping', 'PUT /ping', 'DELETE']);
});

it('counts as watching only while a series streams, and not while it plays downloaded episodes', async () => {
  const isDownload = (address: string) => address.startsWith('support/');
  const { page, players, calls } = await watch({
    kind: 'episode',
    seriesId: '1',
    streamUrl: 'support/downloads/1.mp4',
    isDownload,
  });
  for (const address of ['http://tv.example/2', 'support/downloads/3.mp4']) {
    players.tellPlaying();
    await vi.advanceTimersByTimeAsync(60_000);
    calls.push(address);
    page.openStream(address);
  }
  players.tellPlaying();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(calls).toEqual(['http://tv.example/2', 'POST', 'PUT /ping', 'support/downloads/3.mp4', 'DELETE']);
});

it('names a channel as the list does, and not as the viewer calls it', async () => {
  const channel = { streamId: 1, name: 'FR: Arena One', displayName: 'Football', versions: [] as unknown };
  const { bodies } = await watch({ kind: 'channel', liveChannel: channel as LiveChannel });
  expect(bodies).toMatchObject([{ streamName: 'FR: Arena One', streamId: 1 }]);
});

it('watches no channel while another page lies above it', async () => {
  const { page, players, calls } = await watch({ kind: 'channel' });
  players.tellPlaying();
  page.parts.otherPages.follow(true);
  await vi.advanceTimersByTimeAsync(120_000);
  expect(calls).toEqual(['POST', 'DELETE']);
  page.parts.otherPages.follow(false);
  players.tellPlaying();
  expect(calls.slice(2)).toEqual(['POST']);
});

it.each([
  ['watches anyway', true, ['POST', 'POST', 'PUT /ping', 'DELETE'], false],
  ['cancels', false, ['POST', 'POST'], true],
  ['taps beside the question', undefined, ['POST', 'POST'], true],
])('when another device plays and the viewer %s', async (_case, answer, expected, isClosed) => {
  const { page, navigator, calls, close } = await watchFilm(conflict, conflict);
  expect(navigator.canPop).toBe(true);
  navigator.pop(answer);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(close).toHaveBeenCalledTimes(isClosed ? 1 : 0);
  page.dispose();
  expect(calls).toEqual(expected);
});

it.each([
  ['has just left', [conflict, { conflict: false }]],
  ['is only spoken of', [{ conflict: 'true' }]],
])('asks nothing when the other device %s', async (_case, answers) => {
  const { navigator } = await watchFilm(...answers);
  expect(navigator.canPop).toBe(false);
});
