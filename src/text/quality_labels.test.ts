import { expect, it } from 'vitest';
import {
  byRankDescending,
  liveQualityRank,
  liveVariantOf,
  plainQualityLabel,
  qualityLabelOf,
  qualityRank,
  titleVariantOf,
} from './quality_labels.ts';

it.each([
  // name, label of a title, label of a channel
  ['Avatar (2009) (FHD) HDR', 'FHD HDR', 'FHD'],
  ['Avatar (2009)', null, null],
  ['Avatar (vostfr  fr) 4K 3D', 'VOSTFR FR 4K 3D', '4K'],
  ['Avatar IMAX 4K', 'IMAX 4K', '4K'],
  ['Avatar Dolby Vision 3D 1080', 'DOLBY VISION 3D FHD', null],
  ['Avatar FHD+', 'FHD+', 'FHD+'],
  ['Avatar full hd', 'FHD', 'FHD'],
  ['Avatar 720p', 'HD', 'HD'],
  ['Avatar LQ', 'SD', 'SD'],
  ['', null, null],
])('labels "%s"', (name, title, channel) => {
  expect([qualityLabelOf(name), plainQualityLabel(name)]).toEqual([title, channel]);
});

it.each([
  ['FHD+', 4],
  ['HDR', 2.5],
  ['HD HDR', 2],
  ['4K 3D', 0.9],
  ['IMAX 4K', 5],
  ['Dolby Vision 4K', 0.95],
  ['1080p', 3],
  ['VOSTFR', 1],
  ['', 1],
])('ranks "%s" %d', (label, rank) => expect(qualityRank(label)).toBe(rank));

it('plays the best stream first and a backup after its equals', () => {
  const names = ['A', 'A HD', 'A FHD Backup', 'A FHD', 'A 4K'];
  const sorted = (variantOf: typeof titleVariantOf) =>
    names.map((name) => ({ name, ...variantOf(name) })).sort(byRankDescending);
  expect(sorted(titleVariantOf).map(({ name }) => name)).toEqual(
    names.toReversed().toSpliced(1, 2, 'A FHD', 'A FHD Backup'),
  );
  expect(sorted(liveVariantOf).map(({ rank }) => rank)).toEqual([5, 3, 2.5, 2, 1]);
  expect(titleVariantOf('')).toEqual({ quality: 'SD', qualityKnown: false, isBackup: false, rank: 1 });
});

it('takes a stored rank of 0 from the label', () => {
  expect(liveQualityRank({ quality: 'FHD', rank: 0 })).toBe(3);
  expect(liveQualityRank({ quality: 'FHD', rank: 2.5 })).toBe(2.5);
});
