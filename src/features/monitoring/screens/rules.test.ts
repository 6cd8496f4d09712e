import { expect, it } from 'vitest';
import { BackendRefusal } from '#core/net/response_envelope.ts';
import { Failure } from '#platform/contract.ts';
import { readPlaylistHealth } from '../records/health.ts';
import { readLibraryAnalytics } from '../records/library_analytics.ts';
import { readServerInfo } from '../records/server.ts';
import { contentSpeedErrorKey } from './blocks/content_speed_rules.ts';
import { isAccountActive } from './formats.ts';
import { dominantQuality, languageShares, qualityShares } from './library/library_rules.ts';
import { countryFlagAndName } from './server_country.ts';
import { stabilityLabel } from './status_rules.ts';

it.each([
  ['Paris, France', '🇫🇷', 'France'],
  ['Frankfurt, Germany', '🇩🇪', 'Germany'],
  ['Royaume-Uni', '🇬🇧', 'United Kingdom'],
  ['Amsterdam, NL', '🇳🇱', 'Netherlands'],
  ['Los Angeles, CA, United States', '🇺🇸', 'United States'],
  ['Madrid', '🌍', 'Madrid'],
  ['Rio de Janeiro', '🌍', 'Rio de Janeiro'],
])('finds the country of "%s"', (location, flag, name) => {
  expect(countryFlagAndName(location, 'en')).toEqual({ flag, name });
});

it('does not take an inactive account for an active one', () => {
  const isActive = (authStatus: string) => isAccountActive(readServerInfo({ authStatus }));
  expect(['Active', 'inactive', 'Expired'].map(isActive)).toEqual([true, false, false]);
});

it.each([
  [98, 0, 'monitoring.scoreExceptional'],
  [98, 1, 'monitoring.scoreExcellent'],
  [95, 0, 'monitoring.scoreVeryGood'],
  [79.99, 0, 'monitoring.scorePoor'],
])('rates a stability of %d with %d incidents', (score, totalIncidents, label) => {
  expect(
    stabilityLabel(readPlaylistHealth({ stability: { score }, totalIncidents, measuredAt: '2026-01-01' })),
  ).toBe(label);
});

it.each([
  [new BackendRefusal(502, 'PROVIDER_REFUSES_SERVER', null, null), 'needsCatalog'],
  [new BackendRefusal(404, 'NO_RECENT_MOVIES', null, null), 'noRecentMovies'],
  [new BackendRefusal(400, 'RATE_LIMITED', null, null), 'rateLimited'],
  [new BackendRefusal(500, 'CANNOT_GENERATE', 'Could not generate the rate', null), 'analysisError'],
  [new Failure('timeout'), 'serverUnavailable'],
])('chooses the content speed message by the code of "%s"', (failure, key) => {
  expect(contentSpeedErrorKey(failure)).toBe(`contentSpeed.${key}`);
});

it('breaks ties between qualities, and leaves unknown languages out of the shares', () => {
  expect(dominantQuality({ k4: 10, fhd: 5, hd: 10, sd: 0 })).toBe('hd');
  const share = (count: number) => ({ count, percentage: count });
  expect(languageShares({ en: share(10), other: share(60), fr: share(30) })).toMatchObject([
    { code: 'fr', share: 75 },
    { code: 'en', share: 25 },
  ]);
});

it('does not call a list 4K because the few entries that state a quality are', () => {
  const analytics = readLibraryAnalytics({
    summary: { total: 300, breakdown: { channels: 100, movies: 200 } },
    qualityByType: { channels: { fhd: 60, hd: 60 }, movies: { k4: 10 } },
  });
  const sharesOf = (kind: 'channels' | 'movies' | 'series') =>
    qualityShares(analytics, kind).map(({ share }) => share);
  expect(sharesOf('movies')).toEqual([5, 0, 0, 0]);
  expect(sharesOf('channels')).toEqual([0, 50, 50, 0]);
  expect(sharesOf('series')).toEqual([0, 0, 0, 0]);
});
