import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { fireEvent, screen, within } from '@testing-library/react';
import type { ReactElement } from 'react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { type DownloadFault, serveDownload } from '#host/testing/download_server.ts';
import { offlineLaunch, playDownload } from '../play_download.ts';
import { DownloadButton } from './download_button.tsx';
import { DownloadedBadge } from './downloaded_badge.tsx';

const FILM = { kind: 'movie', tmdbId: 5, name: 'A film', ids: [7] } as const;

async function open(faults: DownloadFault[], { isTelevision = false, beforeRequest = async () => {} } = {}) {
  const server = await serveDownload(Buffer.alloc(300_000), faults);
  onTestFinished(() => server.close());
  const request = {
    kind: 'movie',
    contentId: 7,
    tmdbId: 5,
    title: 'A film',
    streamUrl: server.address,
    containerExtension: 'mp4',
  } as const;
  const buildRequest = async () => {
    await beforeRequest();
    return request;
  };
  return renderSignedIn(
    <>
      <DownloadButton wanted={FILM} variant="desktopPill" buildRequest={buildRequest} onPlay={() => {}} />
      <DownloadedBadge film={{ kind: 'movie', name: '', tmdbId: 5, ids: [] }} />
    </>,
    { launch: { isTelevision } },
  );
}
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

/** `play` returns what the player gets for the downloaded film. */
async function openDownloaded() {
  const { services } = await open([]);
  await press('Download');
  await press('I accept');
  await screen.findByRole('button', { name: 'Downloaded' });
  const push = vi.spyOn(services.navigator, 'push').mockResolvedValue(undefined);
  const play = async () => {
    const [entry] = services.downloads.downloadEntriesForUser();
    await playDownload(services, services.texts.t, entry!.id);
    return (push.mock.lastCall![0] as ReactElement<ReturnType<typeof offlineLaunch>>).props;
  };
  return { services, play };
}

it('asks once for the terms, says why a download failed, retries it, and deletes from the sheet', async () => {
  const { services } = await open([{ status: 403 }]);
  const toast = vi.spyOn(services.toasts, 'show');
  await press('Download');
  await press('I accept');
  await vi.waitFor(() =>
    expect(toast).toHaveBeenCalledWith('The provider refused the download.', expect.anything()),
  );
  await press(/Retry|Try again/);
  await screen.findByRole('img', { name: 'Downloaded' });
  await press('Downloaded');
  await screen.findByText(/293 kB/);
  await screen.findByText(/Expires in 30 days/);
  await press('Delete download');
  await press('Download');
  await screen.findByRole('button', { name: 'Downloaded' });
});

it('shows a running download on the downloads page, and leaves no file at sign-out', async () => {
  const { services, platform } = await open([{ stallAfter: 102_400 }]);
  await press('Download');
  await press('I accept');
  await press('Downloading');
  await within(await screen.findByRole('region', { name: 'In progress' })).findByText('100 kB / 293 kB');
  await services.auth.signOut();
  expect(readdirSync(join(platform.folders.support, 'downloads'))).toEqual([]);
});

it('drops a download whose address arrives after a change of profile', async () => {
  let letGo = () => {};
  const beforeRequest = vi.fn(() => new Promise<void>((resolve) => (letGo = resolve)));
  const { services } = await open([], { beforeRequest });
  const enqueue = vi.spyOn(services.downloads, 'enqueueDownload');
  await press('Download');
  await press('I accept');
  const button = await screen.findByRole('button', { name: 'Download' });
  await vi.waitFor(() => expect(beforeRequest).toHaveBeenCalled());
  services.http.currentProfileId = 'kid';
  letGo();
  await vi.waitFor(() => expect(button).toHaveProperty('disabled', false));
  expect(enqueue).not.toHaveBeenCalled();
});

it('tells the player which episode a downloaded file holds', async () => {
  const server = await serveDownload(Buffer.alloc(9));
  onTestFinished(() => server.close());
  const { services } = await open([]);
  const { downloads, playlists } = services;
  await downloads.enqueueDownload({
    kind: 'episode',
    contentId: 8,
    tmdbId: 1396,
    seriesId: 99_005,
    seasonNumber: 2,
    episodeNumber: 3,
    title: 'An episode',
    streamUrl: server.address,
    containerExtension: 'mp4',
  });
  const wanted = { kind: 'episode', name: '', tmdbId: 1396, ids: [8] } as const;
  const target = await vi.waitUntil(() => downloads.resolveOfflinePlayback(wanted));
  expect(offlineLaunch(services, target, null)).toMatchObject({
    playlistId: playlists.activePlaylist!.id,
    tmdbId: 1396,
    seriesId: '99005',
    episode: { season: 2, episodeNum: 3 },
  });
});

it('counts on the page of a film how far it was watched under "Downloads"', async () => {
  const { services, play } = await openDownloaded();
  const { watchProgress } = services;
  const minutes = (count: number) => count * 60_000;
  (await play()).onProgress(minutes(40), minutes(100));
  expect(watchProgress.continueWatchingItems).toMatchObject([{ streamId: 7, title: 'A film', tmdbId: 5 }]);
  const second = await play();
  expect(second.startPositionMs).toBe(minutes(40));
  second.onProgress(minutes(95), minutes(100));
  expect(watchProgress.continueWatchingItems).toEqual([]);
  const third = await play();
  expect(third.startPositionMs).toBe(0);
  // It goes on in the small window while somebody else takes over.
  const { viewer } = watchProgress;
  const save = vi.spyOn(watchProgress, 'saveProgress');
  vi.spyOn(watchProgress, 'viewer', 'get').mockReturnValue({ userId: 'another', profileId: 'another' });
  third.onProgress(minutes(50), minutes(100));
  expect(save.mock.lastCall?.[1]).toEqual(viewer);
});

it('begins where the viewer was, and at 0 once they have cleared that', async () => {
  const { services, play } = await openDownloaded();
  const { playlists, watchProgress, clearViewingHistory } = services;
  const startMinute = async () => (await play()).startPositionMs / 60_000;
  const watch = async () => {
    (await play()).onProgress(40 * 60_000, 100 * 60_000);
    await vi.waitFor(() => expect(watchProgress.continueWatchingItems).toHaveLength(1));
  };
  await watch();
  expect(await startMinute()).toBe(40);
  await vi.waitFor(async () => {
    await watchProgress.loadContinueWatching({ force: true });
    expect(await watchProgress.removeCard(watchProgress.continueWatchingItems[0]!)).toBe(true);
  });
  expect(await startMinute()).toBe(0);

  await watch();
  const active = vi.spyOn(playlists, 'activePlaylist', 'get');
  active.mockReturnValue({ ...playlists.playlists[0]!, id: 'other' });
  vi.spyOn(watchProgress, 'items', 'get').mockReturnValueOnce([]);
  expect(await startMinute()).toBe(40);
  active.mockRestore();
  vi.spyOn(watchProgress, 'loaded', 'get').mockReturnValueOnce(false);
  vi.spyOn(watchProgress, 'items', 'get').mockReturnValueOnce([]);
  expect(await startMinute()).toBe(40);

  expect(await clearViewingHistory()).toBe(true);
  active.mockReturnValue({ ...playlists.playlists[0]!, id: 'other' });
  expect(await startMinute()).toBe(0);
});

it('offers nothing on a television', async () => {
  await open([], { isTelevision: true });
  expect(screen.queryByRole('button')).toBeNull();
});
