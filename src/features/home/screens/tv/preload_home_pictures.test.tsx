import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { preloadHomePictures } from './preload_home_pictures.ts';

it('preloads the pictures of the first eight to continue watching, if they have one, and then the logos', async () => {
  const { services, call, playlistId } = await renderSignedIn();
  const { watchProgress, liveTv, images } = services;
  for (let streamId = 1; streamId <= 10; streamId++)
    await call('PUT /watch-progress', {
      streamId,
      playlistId,
      mediaType: 'movie',
      title: `Film ${streamId}`,
      posterUrl: streamId === 5 ? undefined : `http://tv.example/${streamId}.jpg`,
      positionMs: 100_000,
      durationMs: 600_000,
    });
  const channel = liveTv.channels.find(({ logo }) => logo)!;
  await liveTv.toggleLiveFavourite(channel);
  await vi.waitFor(async () => {
    await watchProgress.loadContinueWatching({ force: true });
    expect(watchProgress.continueWatchingItems).toHaveLength(10);
  });
  const load = vi.spyOn(images, 'load').mockResolvedValue(null);
  await preloadHomePictures(services);
  expect(load.mock.calls.map(([address]) => address)).toEqual([
    ...Array(7).fill(expect.stringContaining('tv.example')),
    channel.logo,
  ]);
});
