import { expect, it, vi } from 'vitest';
import { durationMinutesFromText, episodesOf } from '#features/catalogue';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import { seriesDetailFromJson } from '#provider/catalogue/series_detail.ts';
import type { ProviderClient } from '#provider/provider_client.ts';
import { PendingAutoplay } from '../pending_autoplay.ts';
import { VersionLabels } from '../versions/version_labels.ts';
import { upcomingEpisodesFrom } from './episode_lists.ts';

const [film] = groupRows(
  'movie',
  ['4K', 'FHD', 'HD', 'SD BACKUP'].map((quality, i) => ({
    stream_id: i + 1,
    name: `Arena ${quality}`,
    tmdb: 5,
  })),
);
const season = (number: number) => [1, 2].map((episodeNum) => ({ id: `${number}${episodeNum}`, episodeNum }));
const detail = seriesDetailFromJson({ episodes: { 0: season(0), 1: season(1), 2: season(2) } });

it.each([
  ['01:52:40', 113],
  ['52:31', 53],
  ['1h 30m', 90],
  ['95', 95],
  ['600', null],
  ['1H 30M', null],
  ['1:xx', null],
  ['', null],
])('reads the duration "%s" as %s minutes', (text, minutes) => {
  expect(durationMinutesFromText(text)).toBe(minutes);
});

it('queues the following episodes from 85 % on, and specials only after a special', () => {
  const queuedAt = (positionMs: number, season: number) =>
    upcomingEpisodesFrom(episodesOf(detail), { season, episodeNum: 2 }, { positionMs, durationMs: 100 })?.map(
      ({ id }) => id,
    );
  expect([queuedAt(84, 1), queuedAt(85, 1), queuedAt(85, 0)]).toEqual([undefined, [12, 21, 22], [2]]);
});

it('measures at most six versions whose label has no quality, each once', async () => {
  const stored = new Map<string, string>();
  const measured = {
    measuredQualityOf: (key: string) => stored.get(key) ?? null,
    setMeasuredQuality: stored.set.bind(stored),
  };
  const filmDetail = vi.fn(async (streamId: number) => ({ streamId, videoWidth: 1920 }) as never);
  const labels = new VersionLabels(measured as never, {
    client: { filmDetail } as unknown as ProviderClient,
  });
  const versions = ['Film 1080p', ...Array(7).fill('SD')].map((label, i) => ({ label, streamId: i + 1 }));
  const measure = () => labels.measureFilmVersionQualities(versions, () => true);
  await measure();
  expect(filmDetail.mock.calls.flat()).toEqual([2, 3, 4, 5, 6, 7]);
  expect([await measure(), await measure()]).toEqual([true, false]);
  expect(labels.measuredFilmQuality(2)).toBe('FHD');
});

it.each([
  [{ contentId: 2 }, 30_000, true],
  [{ contentId: 99, tmdbId: 5 }, 0, true],
  [{ contentId: 1 }, 30_001, false],
  [{ contentId: 1, tmdbId: 6 }, 0, false],
  [{ contentId: 1, kind: 'series' as const }, 0, false],
])('hands the autoplay intent %o to the film after %s ms: %s', (intent, ageMs, isHanded) => {
  vi.useFakeTimers();
  const autoplay = new PendingAutoplay();
  autoplay.armPendingAutoplay({ kind: 'movie', ...intent });
  vi.advanceTimersByTime(ageMs);
  expect(autoplay.consumeRecentLaunch(film!) !== null).toBe(isHanded);
});
