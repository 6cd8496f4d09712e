import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { EpisodeLaunch, VodLaunch } from '#features/player';
import { addTestPlaylist } from '#local-services/testing.ts';
import { renderSignedIn } from './testing/render_signed_in.tsx';
import { startSmallProvider } from './testing/small_provider.ts';

const button = (name: string | RegExp) => screen.findByRole('button', { name });

it('plays a series from its first episode on, however the provider lists it', async () => {
  const rows = [
    [73, 'FR - Lost (2004) - S01E03'],
    [72, 'Lost S01E02 Tabula Rasa FHD'],
    [71, 'Lost.S01E01.MULTi.720p'],
    [74, 'Lost S01E01 FHD'],
  ].map(([id, title]) => ({ id: `${id}`, episode_num: 0, season: 1, title, container_extension: 'mkv' }));
  const provider = await startSmallProvider({
    series: [{ id: 7, name: 'FR - Lost (2004)', seasons: [1], episodes: [rows] }],
  });
  const { services, call } = await renderSignedIn(<div />);
  const playlistId = await addTestPlaylist(call, provider.playlist);
  await services.playlists.loadPlaylists({ force: true });
  await services.playlistSwitcher.switchPlaylist(playlistId, { force: true });
  await vi.waitFor(() => expect(services.series.canTellMissing).toBe(true));
  const launched: VodLaunch[] = [];
  let close = () => {};
  vi.spyOn(services.nativePlayer, 'launchVod').mockImplementation((launch) => {
    launched.push(launch);
    return new Promise((resolve) => {
      close = () => resolve(0);
    });
  });

  const item = { playlistId, id: '7' };
  act(() => void services.titleLinks.open('title', { kind: 'series', title: 'Lost', item }));
  for (const name of ['Episode 1', 'Tabula Rasa', 'Episode 3']) await screen.findByText(name);
  fireEvent.click(await button('Start watching'));
  await vi.waitFor(() => expect(launched).toHaveLength(1));
  const launch = launched[0] as EpisodeLaunch;
  expect(launch.streamUrl).toMatch(/\/74\.mkv$/);
  expect(launch.subtitle).toBe('S1 E1');
  expect(launch.episodeIndex).toBe(0);
  expect(launch.seasonEpisodes!.map(({ id, episodeNum }) => [id, episodeNum])).toEqual([
    ['74', 1],
    ['72', 2],
    ['73', 3],
  ]);
  await act(async () => {
    launch.onProgress!(4 * 60_000, 100 * 60_000);
    close();
  });
  await button(/^Resume S1E1/);
});
