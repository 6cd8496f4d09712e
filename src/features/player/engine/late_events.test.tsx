import { beforeEach, expect, it, vi } from 'vitest';
import type { HostFunctions, PlayerEvent } from '#platform/contract.ts';
import { PageEvents } from '#platform/page_events.ts';
import { createPlatform, type Surroundings } from '#platform/platform.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage } from '../testing/test_page.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval', 'performance'] });
});

const EPISODES = [1, 2].map((episodeNum) => ({ id: `${episodeNum}`, season: 1, episodeNum }) as EpisodeItem);

/** A first episode that plays at 300 s. `tell` sends the events of the first or the second one. */
async function watchSeries() {
  const events = new PageEvents();
  const host: Partial<HostFunctions> = {
    preferencesRead: async () => [],
    playerCreate: async () => ({ frames: ':1/' }),
    playerOpen: async () => {},
    playerSet: async () => {},
    playerClose: async () => {},
  };
  const { createPlayer } = await createPlatform(host as HostFunctions, events, {} as Surroundings);
  const told: string[] = [];
  const { page } = await openTestPage({
    launch: {
      kind: 'episode',
      streamUrl: 'first',
      seriesId: '7',
      seasonEpisodes: EPISODES,
      resolveEpisodeUrl: async () => 'second',
      onEpisodeChanged: ({ id }) => void told.push(`episode ${id}`),
      onProgress: (positionMs) => void told.push(`at ${positionMs / 1000}`),
    },
    services: { platform: { createPlayer } } as Partial<PlayerServices>,
  });
  const [player] = events.players.keys();
  const tell = (opening: number, ...given: PlayerEvent[]) => {
    for (const event of given) events.playerEvent(player!, event, opening);
  };
  const tellPlaying = (opening: number, from: number) => {
    tell(
      opening,
      { kind: 'size', width: 1280, height: 720 },
      { kind: 'buffering', value: false },
      { kind: 'playing', value: true },
      { kind: 'duration', seconds: 600 },
    );
    for (let step = 0; step < 10; step++) tell(opening, { kind: 'position', seconds: from + step });
  };
  tellPlaying(1, 291);
  void page.parts.episodes.playNext();
  await vi.advanceTimersByTimeAsync(0);
  return { page, told, tell, tellPlaying };
}

it('saves the next episode at its own place, whatever the last one still tells', async () => {
  const { page, told, tell, tellPlaying } = await watchSeries();
  tellPlaying(1, 300);
  tell(1, { kind: 'completed', value: true }, { kind: 'error', message: 'connection lost' });
  expect(page.view).toMatchObject({ errorMessage: null, isVideoReady: false, episode: EPISODES[1] });
  tellPlaying(2, 0);
  page.exitPlayer();
  expect(told).toEqual(['at 300', 'episode 2', 'at 9']);
});

it('gives up an episode that sends nothing after the last one', async () => {
  const { page, tellPlaying } = await watchSeries();
  tellPlaying(1, 300);
  await vi.advanceTimersByTimeAsync(31_000);
  expect(page.view.errorMessage).not.toBeNull();
});
