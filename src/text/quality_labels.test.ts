/*
 * Checks the rank that a quality label gets, and the order in which versions of one title sort by
 * it.
 */
import { expect, it } from 'vitest';
import { byTitleRank, namedVersionOf, qualityRank } from './quality_labels.ts';
import { readTitleName } from './title_names.ts';

// 3D is tested before 4K, so "3D 4K" gives 0.9 and not 5.
it.each([
  ['FHD+', 4],
  ['HDR', 2.5],
  ['HD HDR', 2],
  ['3D 4K', 0.9],
  ['IMAX 4K', 5],
  ['DOLBY VISION 4K', 0.95],
  ['1080p', 3],
  ['CAM', 1],
  ['', 1],
])('ranks "%s" %d', (label, rank) => expect(qualityRank(label)).toBe(rank));

it('plays the best version first and a backup after its equals', () => {
  const names = ['Arena', 'Arena HD', 'Arena FHD Backup', 'Arena FHD', 'Arena 4K'];
  // A backup loses 0.5, so FHD falls from 3 to 2.5, still above HD with 2.
  const sorted = names.map((name) => ({ name, ...namedVersionOf(readTitleName(name)) })).sort(byTitleRank);
  expect(sorted.map(({ name }) => name)).toEqual([
    'Arena 4K',
    'Arena FHD',
    'Arena FHD Backup',
    'Arena HD',
    'Arena',
  ]);
  expect(namedVersionOf(readTitleName('Arena'))).toEqual({
    quality: 'SD',
    isBackup: false,
    qualityKnown: false,
  });
});
