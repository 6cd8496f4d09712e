import { beforeEach, expect, it, vi } from 'vitest';
import type { Row } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import { testContext } from '../testing.ts';
import { TmdbHttpError } from '../tmdb/tmdb_api.ts';
import { OriginalTitleResolver } from './original_title_resolver.ts';
import { TitleArtwork } from './title_artwork.ts';
import { chooseTitleLogo } from './title_logo.ts';

beforeEach(() => void vi.useFakeTimers());

const { artworkUrls } = testContext;
const logo = (file_path: string, iso_639_1: string | null, vote_count = 0) => ({
  file_path,
  iso_639_1,
  vote_count,
});

it.each([
  ['a translated title', 'La Maison', [logo('/es.png', 'es'), logo('/fr.png', 'fr')], '/fr.png'],
  ['an untranslated title', 'LA-CASA', [logo('/fr.png', 'fr'), logo('/es.png', 'es')], '/es.png'],
  [
    'equal languages',
    'La Casa',
    [logo('/a.jpg', 'es', 9), logo('/b.png', 'es'), logo('/c.png', 'es', 1)],
    '/c.png',
  ],
  ['nothing usable', 'La Casa', [logo('/a.SVG', 'es'), logo('/ru.png', 'ru')], null],
])('chooses the logo for %s', (_, title, logos, expected) => {
  expect(chooseTitleLogo(logos, 'fr', { title, original_title: 'La casa', original_language: 'es' })).toBe(
    expected,
  );
});

it('keeps artwork across a restart, per kind and language, and retries failed lookups', async () => {
  const disk = new Map<string, Uint8Array>();
  const get = vi.fn(
    async (path: string): Promise<Row> => (path === '/tv/1' ? {} : { backdrop_path: '/b.jpg' }),
  );
  const start = (language = 'fr-FR') =>
    new TitleArtwork({
      api: { get },
      artworkUrls,
      language: () => language,
      files: {
        read: async (path) => disk.get(path) ?? new TextEncoder().encode('{"damaged'),
        write: async (path, bytes) => void disk.set(path, bytes),
      },
    });
  const first = start();
  get.mockRejectedValueOnce(new Failure('timeout'));
  expect(await first.heroArtwork(1, 'movie')).toBeNull();
  const [hero] = await Promise.all([first.heroArtwork(1, 'movie'), first.heroArtwork(1, 'series')]);
  await vi.runAllTimersAsync();

  get.mockClear();
  expect(await start().heroArtwork(1, 'movie')).toEqual({
    ...hero,
    backdropUrl: 'https://img.example/t/p/w1280/b.jpg',
  });
  expect(get).not.toHaveBeenCalled();
  await start('en-US').heroArtwork(1, 'movie');
  expect(get).toHaveBeenCalledOnce();
});

it('resolves each title once, tries again after being offline, and remembers across a restart', async () => {
  const disk = new Map<string, Uint8Array>();
  let isOffline = true;
  const get = vi.fn(async (path: string): Promise<Row> => {
    if (path === '/movie/404') throw new TmdbHttpError(404);
    if (path === '/movie/2') return {};
    if (isOffline) throw new Failure('unreachable');
    return { original_name: 'Original' };
  });
  const start = () =>
    new OriginalTitleResolver({
      api: { get, hasFilmData: true, dispose() {} },
      files: {
        read: async (path) => disk.get(path) ?? new Uint8Array(),
        write: async (path, bytes) => void disk.set(path, bytes),
      },
    });
  const resolver = start();
  await resolver.load();
  await vi.runAllTimersAsync();
  const listener = vi.fn();
  resolver.subscribe(listener);
  const titles = [
    { tmdbId: 1, kind: 'series' },
    { tmdbId: 2, kind: 'movie' },
    { tmdbId: 404, kind: 'movie' },
  ] as const;
  resolver.enqueueTitles([...titles, ...titles]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(listener).toHaveBeenCalledTimes(2);
  expect(resolver.isResolverSettled(1, 'series')).toBe(true);

  isOffline = false;
  resolver.enqueueTitles(titles);
  await vi.runAllTimersAsync();
  expect(get.mock.calls.map(([path]) => path)).toEqual(['/tv/1', '/movie/2', '/movie/404', '/tv/1']);
  const later = start();
  await later.load();
  expect(later.originalTitleFor(1, 'series')).toBe('Original');
});
