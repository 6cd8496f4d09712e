/*
 * Runs the selection on small made-up lists and compares the stream ids, or the whole result, in
 * order. The helpers fill in what a test does not care about, so each test names only the fields
 * that decide its outcome.
 */
import { expect, it } from 'vitest';
import {
  selectWantedChannels,
  type WantedChannelCandidate,
  type WantedChannelQuery,
} from './wanted_channels.ts';

/**
 * The blanks around the label show whether the selected name is trimmed.
 */
const version = (streamId: number, quality: string, isBackup = false) => ({
  streamId,
  quality,
  label: ` v${streamId} `,
  isBackup,
});
const candidate = (streamId: number, name: string, more: Partial<WantedChannelCandidate> = {}) => ({
  streamId,
  name,
  category: null,
  epgChannelId: null,
  versions: [],
  ...more,
});
const select = (query: Partial<WantedChannelQuery>) =>
  selectWantedChannels({
    candidates: [],
    preferNames: [],
    categoryPatterns: [],
    namePatterns: [],
    limit: 80,
    country: 'fr',
    ...query,
  });

it('prefers the names asked for, in the country of the viewer', () => {
  const candidates = [
    candidate(1, 'ES| beIN SPORTS 1'),
    candidate(2, 'FR| beIN SPORTS 1'),
    candidate(3, 'FR| beIN SPORTS 1 HD'),
    candidate(4, 'Sport 9', { category: 'Kids' }),
    candidate(5, 'Other', { category: 'Sports' }),
    candidate(6, 'Sport 8', { category: 'SPÓRTS' }),
  ];
  // The pattern "(" never compiles and must not disturb the others. Stream 3 is not expected, as
  // it is the same channel as 2. "SPÓRTS" fits "^sports" only once its accent is folded.
  const query = {
    candidates,
    preferNames: ['bein sports 1'],
    categoryPatterns: ['^sports', '('],
    namePatterns: ['Sport \\d'],
  };
  // Both fitting patterns come before one of them.
  expect(select(query).map(({ streamId }) => streamId)).toEqual([2, 1, 6, 4, 5]);
  expect(select({ ...query, limit: 2 }).map(({ streamId }) => streamId)).toEqual([2, 1]);
  expect(select({ ...query, limit: 0 })).toEqual([]);
});

it('takes the Full HD stream that is no backup', () => {
  // Being a backup outweighs quality, so 11 loses, and "fhd" in small letters still beats 4K.
  const versions = [version(10, '4K'), version(11, 'FHD', true), version(12, 'fhd'), version(13, 'HD')];
  const candidates = [candidate(1, 'Arcadia', { versions, epgChannelId: ' ' })];
  expect(select({ candidates, preferNames: ['arcadia'] })).toEqual([
    { streamId: 12, name: 'v12', category: null, epgChannelId: null },
  ]);
});
