import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { fireEvent, screen, within } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { type DownloadFault, serveDownload } from '#host/testing/download_server.ts';
import { offlineLaunch } from '../play_download.ts';
import { DownloadButton } from './download_button.tsx';
import { DownloadedBadge } from './downloaded_badge.tsx';

async function open(faults: DownloadFault[], { isTelevision = false, beforeRequest = async () => {} } = {}) {
  const server = await serveDownload(Buffer.alloc(300_000), faults);
  onTestFinished(() => server.close());
  const request = {
    kind: 'movie',
    contentId: 7,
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
      <DownloadButton kind="movie" vodId={7} variant="desktopPill" buildRequest={buildRequest} />
      <DownloadedBadge streamId={7} />
    </>,
    { launch: { isTelevision } },
  );
}
const press = async (name: string | RegExp) => fireEvent.click(await screen.findByRole('button', { name }));

it('asks once for the terms, says why a download failed, retries it, and deletes from the sheet', async () => {
  const { services } = await open([{ status: 403 }]);
  const toast = vi.spyOn(services.toasts, 'show');
  await press('Download');
  await press('I accept');
  await vi.waitFor(
    () => expect(toast).toHaveBeenCalledWith('The provider refused the download.', expect.anything()),
    10_000,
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
    seriesId: 5,
    seasonNumber: 2,
    episodeNumber: 3,
    title: 'An episode',
    streamUrl: server.address,
    containerExtension: 'mp4',
  });
  const target = await vi.waitUntil(() => downloads.resolveOfflinePlayback(8, 'episode'));
  expect(offlineLaunch(services, target)).toMatchObject({
    playlistId: playlists.activePlaylist!.id,
    tmdbId: 1396,
    seriesId: '5',
    episode: { season: 2, episodeNum: 3 },
  });
});

it('offers nothing on a television', async () => {
  await open([], { isTelevision: true });
  expect(screen.queryByRole('button')).toBeNull();
});
