/*
 * Drives the prefetcher with fake timers and a source that knows films but no series, and records
 * what is requested and preloaded.
 */
import { expect, it, vi } from 'vitest';
import { ArtworkPrefetcher } from './artwork_prefetcher.ts';

it('waits for the pointer to rest, starts at once on a press, and repeats only what found nothing', async () => {
  vi.useFakeTimers();
  const requests: string[] = [];
  const preload = vi.fn();
  const prefetcher = new ArtworkPrefetcher(
    {
      async heroArtwork(tmdbId, kind) {
        requests.push(`${kind} ${tmdbId}`);
        return kind === 'movie' ? { name: null, backdropUrl: 'wide', logoUrl: null, year: null } : null;
      },
    },
    preload,
  );
  prefetcher.prefetchTitleArt(1, 'movie');
  prefetcher.prefetchTitleArt(2, 'movie');
  // One millisecond short of the delay. The repeated call for title 2 must not restart its timer,
  // or the request would not come at 350.
  await vi.advanceTimersByTimeAsync(349);
  prefetcher.prefetchTitleArt(2, 'movie');
  expect(requests).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(preload.mock.calls).toEqual([['wide', 'backdrop']]);

  // Film 2 is already remembered and brings no new request. The series finds nothing, so its
  // second press asks again.
  for (const kind of ['movie', 'series', 'series'] as const) {
    prefetcher.prefetchTitleArt(2, kind, true);
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(requests).toEqual(['movie 2', 'series 2', 'series 2']);
});
