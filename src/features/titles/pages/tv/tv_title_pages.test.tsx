/*
 * Runs the television's title pages inside the signed-in app against a small provider with two
 * versions of one film and of one series. openTelevision loads the playlist and replaces the
 * native player with promises that the test settles. Each test then opens a title, presses buttons
 * by their names and calls watch, which plays the viewer's part and returns what was launched. The
 * saved progress carries over from one watch to the next, so the order of the presses within a
 * test matters.
 */
import { act, fireEvent, screen, within } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { startSmallProvider } from '#app/testing/small_provider.ts';
import { MINUTE_MS } from '#core/days.ts';
import type { TitleLink } from '#features/catalogue';
import type { VodLaunch } from '#features/player';
import { addTestPlaylist } from '#local-services/testing.ts';
import { film } from '#local-services/world.ts';
import { openContentLink } from '../../opener/open_title_links.ts';

const until = <Result,>(check: () => Result) => vi.waitFor(check);
const button = (name: string | RegExp) => screen.findByRole('button', { name });
const press = async (name: string | RegExp) => fireEvent.click(await button(name));

/**
 * Both share a TMDB id, which makes them versions of one film.
 */
const FILMS = [
  { id: 1, name: 'Arena (1998) 4K', tmdb: 900_001 },
  { id: 2, name: 'Arena (1998) HD', tmdb: 900_001 },
];
/**
 * Season 3 exists only in series 20. The file names in the tests join series, season and episode:
 * 2032 is series 20, season 3, episode 2.
 */
const SERIES = [
  { id: 10, name: 'Coast HD', tmdb: 900_003, seasons: [1, 2] },
  { id: 20, name: 'Coast 4K', tmdb: 900_003, seasons: [1, 2, 3] },
];

async function openTelevision() {
  const provider = await startSmallProvider({ films: FILMS, series: SERIES });
  const { services, call } = await renderSignedIn(null, {
    launch: { isTelevision: true },
    embedded: { hasFilmData: () => true },
  });
  const playlistId = await addTestPlaylist(call, provider.playlist);
  await services.playlists.loadPlaylists({ force: true });
  await services.playlistSwitcher.switchPlaylist(playlistId, { force: true });
  await Promise.all([services.films.loadItems(), services.series.loadItems()]);
  // Waits for the loaded flags as well, since the tests look up series right away.
  await until(() => expect([services.films.isLoaded, services.series.isLoaded]).toEqual([true, true]));
  await services.watchProgress.loadContinueWatching();
  // Lets quick successive presses through, so the guard is not what makes two presses start a film
  // once.
  services.pressGuard.accept = () => true;

  const players: { launch: VodLaunch; close(): void }[] = [];
  // The launch stays pending until close is called, as if the player were open all that time.
  vi.spyOn(services.nativePlayer, 'launchVod').mockImplementation(
    (launch) => new Promise((resolve) => players.push({ launch, close: () => resolve(0) })),
  );
  // Only observes. The real play still runs, and its promises are collected for watch to wait for.
  const launches = vi.spyOn(services.launcher, 'play');
  /**
   * Waits for the player, watches up to the given minute of 50 and closes it. Returns the
   * file and the starting minute.
   */
  async function watch(minute?: number) {
    // Exactly one player has to be open. A second launch for the same press would fail here.
    await until(() => expect(players).toHaveLength(1));
    const { launch, close } = players.pop()!;
    await act(async () => {
      if (minute) launch.onProgress!(minute * MINUTE_MS, 50 * MINUTE_MS);
      close();
      // Waits until the launcher has finished its work after the player closed, so the next press
      // sees the new progress.
      await Promise.all(launches.mock.results.map(({ value }) => value));
    });
    expect(players).toEqual([]);
    return [launch.streamUrl.split('/').at(-1), (launch.startPositionMs ?? 0) / MINUTE_MS];
  }
  const open = (link: TitleLink) => act(() => void services.titleLinks.open('title', link));
  const item = (id: number) => ({ playlistId, id: `${id}` });
  return { services, item, watch, open };
}

it('plays the chosen version of a film once for two presses, then resumes or restarts it', async () => {
  const { open, item, watch } = await openTelevision();
  open({ kind: 'movie', item: item(1), title: 'Arena' });
  await press('HD');
  const main = await button('Watch');
  fireEvent.click(main);
  fireEvent.click(main);
  expect(await watch(12)).toEqual(['2.mkv', 0]);
  await press('Resume at 12 min');
  // No minute is given, so no progress is reported and the position stays at 12.
  expect(await watch()).toEqual(['2.mkv', 12]);
  await press('From the start');
  expect(await watch()).toEqual(['2.mkv', 0]);
});

// Season 3 gives item 2032, which series 20 has. Season 4 gives 2042, which neither version has,
// so the page falls back to the first episode of the chosen version. 40 minutes are left because
// 10 of 50 were seen.
it.each([
  ['that only the other version has', 3, 'Resume S3 E2 · 40 min left', ['2032.mkv', 10]],
  ['that no version has any more', 4, 'Watch S1 E1', ['1011.mkv', 0]],
])('names what the main button plays after an episode %s', async (_, seasonNumber, label, played) => {
  const { services, item, open, watch } = await openTelevision();
  // Chooses the version without season 3, so the page has to reach into the other one.
  services.versionChoices.saveVersion(services.series.byId(10)!, 10);
  const episode = { item: item(2002 + seasonNumber * 10), seriesId: 20, seasonNumber, episodeNumber: 2 };
  const position = { positionMs: 10 * MINUTE_MS, durationMs: 50 * MINUTE_MS };
  await services.watchProgress.saveProgress(
    {
      ...episode,
      ...position,
      mediaType: 'episode',
      title: 'Coast',
      tmdbId: 900_003,
    },
    services.watchProgress.viewer,
  );
  open({ kind: 'series', item: item(10), title: 'Coast' });
  await button(/^Season 3/);
  await press(label);
  expect(await watch()).toEqual(played);
});

it('plays a season from the version that has it, and starts a seen episode at its beginning', async () => {
  const { services, item, open, watch } = await openTelevision();
  // A virtual list draws nothing without a height.
  const height = vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(442);
  onTestFinished(() => height.mockRestore());
  services.versionChoices.saveVersion(services.series.byId(10)!, 10);
  open({ kind: 'series', item: item(10), title: 'Coast' });
  await button(/Part 1.*Next up/);
  await press(/^Season 3 · 2\s*4K/);
  await press(/Part 1/);
  // Watching 50 of 50 minutes completes the episode, which is why the next start is at 0 and not
  // at the end.
  expect(await watch(50)).toEqual(['2031.mkv', 0]);
  await within(await button(/Part 1/)).findByRole('img', { name: 'Watched' });
  await press(/Part 1/);
  expect(await watch()).toEqual(['2031.mkv', 0]);
});

it('sets a reminder for a title that the playlist lacks, once its details have been loaded', async () => {
  const { services, open } = await openTelevision();
  const { tmdbId, names } = film(10_000);
  // Only the first request comes back empty. The retry reaches the real method.
  vi.spyOn(services.explorerService, 'fetchTmdbItemDetail').mockResolvedValueOnce(null);
  open({ kind: 'movie', tmdbId, title: names.en });
  await button('Try again');
  expect(screen.queryByRole('button', { name: 'Remind me' })).toBeNull();
  expect(screen.queryByText('Cast and similar titles')).toBeNull();
  await press('Try again');
  await press('Remind me');
  await button('Reminder on');
  expect(await services.calendar.reminders.fetchStatus({ kind: 'movie', tmdbId })).toBe(true);
  await screen.findByRole('region', { name: 'Cast' });
  screen.getByText('We will tell you when it arrives');
  // The hint about the rails belongs to the buttons, so one of them needs the focus before it can
  // appear.
  act(() => screen.getByRole('button', { name: 'Reminder on' }).focus());
  await screen.findByText('Cast and similar titles');
});

it('goes on after the episode seen last when a Watch Next entry is opened', async () => {
  const { services, item, watch } = await openTelevision();
  const save = (episodeNumber: number, minutes: number) =>
    services.watchProgress.saveProgress(
      {
        item: item(1010 + episodeNumber),
        mediaType: 'episode',
        title: 'Coast',
        tmdbId: 900_003,
        seriesId: 10,
        seasonNumber: 1,
        episodeNumber,
        positionMs: minutes * MINUTE_MS,
        durationMs: 50 * MINUTE_MS,
      },
      services.watchProgress.viewer,
    );
  await save(1, 20);
  // 49 of 50 minutes count as seen, so playback goes on with season 2, episode 1. The link names
  // series 10, but no version is saved here, and the expected file is that of series 20.
  await save(2, 49);
  await act(() => openContentLink(new URL('korvello://content/series/10?resume=1'), services, 0));
  expect(await watch()).toEqual(['2021.mkv', 0]);
});
