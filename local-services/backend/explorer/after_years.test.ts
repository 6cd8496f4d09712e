/*
 * Checks that a profile with thousands of stored entries gets its first home with few film data
 * requests, and that its history stays whole. The helper writes straight into the store under the
 * profile's keys, and the test then goes through the calls of a client. Both must share one store,
 * or the services would not see these entries.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';
import { castOf, film, series } from '../../world.ts';

const DAY_MS = 86_400_000;

/** What a profile has after ten years of two episodes a day. */
async function openOldHousehold() {
  const store = new MemoryStore();
  const services = await startServices({ store });
  onTestFinished(() => services.close());
  const { call, userId } = await openTestAccount(services, 'ada@example.org');
  const playlistId = await addTestPlaylist(call, demoPlaylist(services.settings.KORVELLO_DEMO_ADDRESS));
  const put = (name: string, value: unknown) => store.put(`user/${userId}/profile/${userId}/${name}`, value);
  const numbers = (count: number) => Array.from({ length: count }, (_, at) => at + 1);
  for (const at of numbers(8000)) {
    // Spreads 8000 episodes over 200 series, 40 for each. Entry 4321 belongs to series 122, season
    // 3, episode 2, and was watched 2160.5 days ago, so higher numbers are older.
    const { tmdbId, names } = series(1 + (at % 200));
    await put(`progress/${playlistId}/episode/${at}`, {
      ...{ playlist_id: playlistId, stream_id: at, media_type: 'episode', title: names.en, tmdb_id: tmdbId },
      ...{
        series_id: 1 + (at % 200),
        season_number: 1 + Math.floor(at / 2000),
        episode_number: 1 + (at % 10),
      },
      ...{ position_ms: 2_400_000, duration_ms: 2_400_000 },
      updated_at: new Date(Date.now() - at * 0.5 * DAY_MS).toISOString(),
    });
  }
  const createdAt = new Date(Date.now() - 900 * DAY_MS).toISOString();
  const arrived = (id: string, days: number) => ({
    ...{ id, tmdbId: 1, mediaType: 'movie', title: 'B', createdAt },
    found: { at: new Date(Date.now() - days * DAY_MS).toISOString(), streamId: '1' },
  });
  const open = numbers(200).map((at) => ({
    ...{ id: `${at}`, tmdbId: film(at).tmdbId, mediaType: 'movie', title: 'A', createdAt },
  }));
  // One reminder was found 29 days ago and one 31 days ago. The calendar must show only the first,
  // although the test asks for 60 past days. The 200 open ones have no found entry.
  await put('reminders', [arrived('lately', 29), arrived('long ago', 31), ...open]);
  const rows = (tmdbIds: number[]) =>
    tmdbIds.map((tmdbId, at) => ({ id: `${at}`, tmdbId, name: 'A', title: 'A' }));
  await put('favorite_series', rows(numbers(40).map((at) => series(at).tmdbId)));
  await put('favorite_movies', rows(numbers(40).map((at) => film(at).tmdbId)));
  await put('favorite_stars', rows(numbers(40).map((at) => castOf(film(at))[0]!.person.tmdbId)));
  return { services, call };
}

it('asks few questions for the first home of a household after years, and forgets no episode', async () => {
  const { services, call } = await openOldHousehold();
  let asked = 0;
  // Counts the requests to paths with /3/ and hardly delays them, as the wait ends at once.
  services.weather.on('/3/', { wait: async () => void asked++ });
  const { data: feed } = await call('GET /explorer/all');
  expect(feed.heroes).toHaveLength(5);
  // Eight at a time, each of 200 ms, take 3 seconds. The whole calendar needs 230 more.
  expect(asked).toBeLessThan(120);
  // Stream 9000 is not among the stored 1 to 8000, so the list must grow to 8001 instead of
  // replacing an entry. The oldest, 8000, comes last.
  const next = { streamId: 9000, mediaType: 'episode', title: 'New', positionMs: 60_000, durationMs: 90_000 };
  await call('PUT /watch-progress', next);
  const { items } = (await call('GET /watch-progress')).data;
  expect(items).toHaveLength(8001);
  expect(items.at(-1)).toMatchObject({ stream_id: 8000, position_ms: 2_400_000 });
  const { events } = (await call('GET /calendar?includePastDays=60&limit=500')).data;
  const ids = events.map(({ id }: { id: string }) => id);
  expect([ids.includes('lately'), ids.includes('long ago')]).toEqual([true, false]);
});
