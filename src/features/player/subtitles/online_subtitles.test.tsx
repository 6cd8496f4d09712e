import { fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { film, series } from '#local-services/world.ts';
import type { Track } from '#platform/contract.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import type { EpisodeLaunch, PlayerLaunch } from '../page/player_launch.ts';
import { openTestPage, ScriptedPlayers } from '../testing/test_page.ts';
import { SubtitleSearch } from './subtitle_search.ts';
import { SubtitlesAccountPage } from './subtitles_account_page.tsx';

const FILM = film(3);
const FILE = '1\n00:00:01,000 --> 00:00:02,000\nHello\n';
const AUDIO = { id: '1', kind: 'audio', language: 'eng', title: null } as Track;

/** A player page on scripted players, with the real services behind its subtitles. */
async function watch(launch: Partial<PlayerLaunch>) {
  const app = await renderSignedIn();
  const { onlineSubtitles, profiles, texts, platform } = app.services;
  await onlineSubtitles.saveAccount('demo', 'demo');
  // The embedded services cannot find their clip files under jsdom.
  app.weather.on('/subtitles/files/', { status: 200, body: FILE });
  const players = new ScriptedPlayers();
  const services = {
    onlineSubtitles,
    profiles,
    texts,
    platform: { ...platform, createPlayer: players.createPlayer },
  };
  const { page } = await openTestPage({ launch, players, services });
  const opened = () => {
    players.tell({ kind: 'tracks', tracks: [] }, { kind: 'tracks', tracks: [AUDIO] });
    players.tellPlaying();
  };
  opened();
  const added = () => players.asked.filter((call) => call.startsWith('sub-add support/'));
  const search = new SubtitleSearch(page);
  onTestFinished(search.follow());
  await vi.waitFor(() => expect(search.view.isLoading).toBe(false));
  return { ...app, page, opened, added, search };
}

const SERIES: Partial<EpisodeLaunch> = {
  kind: 'episode',
  seriesId: '2',
  trackChoiceKeys: ['series:2'],
  tmdbId: series(2).tmdbId,
  seasonEpisodes: [1, 2].map(
    (episodeNum) => ({ id: `${episodeNum}`, season: 1, episodeNum, title: '' }) as EpisodeItem,
  ),
  resolveEpisodeUrl: async () => 'http://tv.example/2',
};

it('never puts the subtitles of one episode on the next, which starts under the open search', async () => {
  const { page, opened, added, search, services } = await watch(SERIES);
  const [ofFirst] = search.view.results;
  void page.parts.episodes.playNext();
  await vi.waitFor(() => expect(page.address).toBe('http://tv.example/2'));
  opened();
  expect(await page.parts.externalSubtitles.pick(ofFirst!, '7:1:1')).toBe(false);
  expect(added()).toEqual([]);
  expect(await services.onlineSubtitles.cachedForContent(page.parts.externalSubtitles.content)).toEqual([]);

  await vi.waitFor(() => expect(search.view.isLoading).toBe(false));
  expect(await search.download(search.view.results[0]!)).toBe(true);
  expect(added()).toEqual([expect.stringContaining('S01E02')]);
});

it('offers no files of the last episode when the search for the next one fails', async () => {
  const { page, search, weather } = await watch(SERIES);
  expect(search.view.results).not.toEqual([]);
  weather.on('/subtitles/search', { status: 503 });
  await search.search('Another name');
  expect(search.view.results).not.toEqual([]);
  void page.parts.episodes.playNext();
  await vi.waitFor(() => expect(search.view).toMatchObject({ results: [], error: expect.any(String) }));
});

it("adds the file again after a reopening, and fetches the next episode's by itself", async () => {
  const { page, opened, added, search } = await watch(SERIES);
  await search.download(search.view.results[0]!);
  page.openStream(page.address);
  opened();
  await vi.waitFor(() => expect(added()).toHaveLength(2));

  void page.parts.episodes.playNext();
  await vi.waitFor(() => expect(page.address).toBe('http://tv.example/2'));
  opened();
  await vi.waitFor(() => expect(added()).toHaveLength(3));
  expect(added().map((call) => /S01E\d+/.exec(call)?.[0])).toEqual(['S01E01', 'S01E01', 'S01E02']);
});

it('fetches the file of a resumed episode once its late list says which one plays', async () => {
  let arrive = (_: EpisodeItem[]) => {};
  const { page, opened, added, services } = await watch({
    ...SERIES,
    seasonEpisodes: undefined,
    targetEpisodeNumber: 1,
    lateSeriesEpisodes: () => new Promise((resolve) => (arrive = resolve)),
  } as Partial<EpisodeLaunch>);
  services.profiles.recordTrackChoice('series:2', { subEnabled: true, extSubLang: 'en' });
  arrive([...SERIES.seasonEpisodes!]);
  await vi.waitFor(() => expect(added()).toHaveLength(1));

  void page.parts.episodes.playNext();
  await vi.waitFor(() => expect(page.address).toBe('http://tv.example/2'));
  opened();
  await vi.waitFor(() => expect(added()).toHaveLength(2));
  expect(added().map((call) => /S01E\d+/.exec(call)?.[0])).toEqual(['S01E01', 'S01E02']);
});

it('falls back to the title, and drops a download that ends after the viewer turned subtitles off', async () => {
  const { page, search, added, services } = await watch({
    title: `${FILM.names.en} (${FILM.year}) FHD`,
    trackChoiceKeys: ['movie:3'],
    tmdbId: 5,
  });
  expect(search.view).toMatchObject({ isByName: true, results: [{ language: 'en' }, { language: 'en' }] });
  const download = search.download(search.view.results[0]!);
  page.parts.tracks.chooseSubtitle(null);
  expect(await download).toBe(false);
  expect(added()).toEqual([]);
  expect(services.profiles.trackChoiceFor('movie:3')).toMatchObject({ subEnabled: false });
});

it('says when a file is no subtitles, keeps nothing of it, and takes it once the server is repaired', async () => {
  const { search, added, weather } = await watch({ tmdbId: FILM.tmdbId });
  const [result] = search.view.results;
  weather.clear();
  weather.on('/subtitles/files/', { status: 200, body: '<html>Moved</html>' });
  expect(await search.download(result!)).toBe(false);
  expect(search.view.error).toBe('The subtitles could not be downloaded.');
  weather.clear();
  weather.on('/subtitles/files/', { status: 200, body: FILE });
  expect(await search.download(result!)).toBe(true);
  expect(added()).toHaveLength(1);
});

it('says when the quota is back, and keeps the results when a search fails', async () => {
  const { search, call, weather } = await watch({ tmdbId: FILM.tmdbId });
  // The clock stands still, so that midnight cannot renew the quota.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  onTestFinished(() => now.mockRestore());
  for (let count = 0; count < 20; count++) await call('POST /subtitles/download', { fileId: 1 });
  expect(await search.download(search.view.results[0]!)).toBe(false);
  expect(search.view.error).toMatch(/Try again at \d\d:\d\d/);
  weather.on('/subtitles/search', { status: 503 });
  await search.search('Another title');
  expect(search.view).toMatchObject({ error: 'The search failed.', results: { length: 2 } });
});

it('offers no invented subtitles for a playlist that is not the demo', async () => {
  const { call, services } = await renderSignedIn();
  const { playlists, offers } = services;
  const { page } = await openTestPage({ services: { playlists, offers } });
  expect(page.hasOnlineSubtitles).toBe(true);
  const search = async () => (await call(`GET /subtitles/search?tmdbId=${FILM.tmdbId}`)).data.results;
  expect(await search()).toHaveLength(4);
  await addTestPlaylist(call, demoPlaylist('http://127.0.0.1:9', { name: 'Other' }));
  expect(await search()).toEqual([]);
  await playlists.loadPlaylists({ force: true });
  expect(page.hasOnlineSubtitles).toBe(false);
});

it('links and unlinks the account in the settings, and stays linked when unlinking fails', async () => {
  const { weather } = await renderSignedIn(<SubtitlesAccountPage />);
  fireEvent.change(await screen.findByLabelText('User name'), { target: { value: ' demo ' } });
  fireEvent.change(screen.getByLabelText('Password'), { target: { value: 'demo' } });
  fireEvent.click(screen.getByRole('button', { name: 'Link account' }));
  await screen.findByText('Linked as demo');
  weather.on('/subtitles/account', { status: 503, times: 1 });
  fireEvent.click(screen.getByRole('button', { name: 'Unlink' }));
  await screen.findByRole('alert');
  fireEvent.click(screen.getByRole('button', { name: 'Unlink' }));
  await screen.findByLabelText('User name');
});

it('forgets remembered tracks on the backend too, and reports a failure as one', async () => {
  const { services, call, weather } = await renderSignedIn();
  const { profiles } = services;
  const stored = async () => JSON.stringify((await call('GET /profiles')).data);
  for (const key of ['movie:1', 'series:2'])
    profiles.recordTrackChoice(key, { subEnabled: true, subLang: 'fr' });
  await profiles.persistTrackPreferences();
  weather.on('/profiles/', { status: 503 });
  expect(await profiles.resetRememberedTracks()).toBeNull();
  expect(await stored()).toContain('movie:1');
  weather.clear();
  expect(await profiles.resetRememberedTracks()).toBe(2);
  expect(profiles.trackChoiceFor('movie:1')).toBeNull();
  expect(await stored()).not.toMatch(/movie:1|series:2/);
});
