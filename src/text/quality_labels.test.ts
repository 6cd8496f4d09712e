import { expect, it } from 'vitest';
import {
  byLiveRank,
  byTitleRank,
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

it.each([
  ['titles', titleVariantOf, byTitleRank],
  ['channels', liveVariantOf, byLiveRank],
])('plays the best stream of %s first and a backup after its equals', (_, variantOf, byRank) => {
  const names = ['A', 'A HD', 'A FHD Backup', 'A FHD', 'A 4K'];
  const sorted = names.map((name) => ({ name, ...variantOf(name) })).sort(byRank);
  expect(sorted.map(({ name }) => name)).toEqual(['A 4K', 'A FHD', 'A FHD Backup', 'A HD', 'A']);
  expect(variantOf('')).toEqual({ quality: 'SD', isBackup: false, qualityKnown: false });
});

it('takes a stored rank of 0 from the label', () => {
  expect(liveQualityRank({ quality: 'FHD', rank: 0 })).toBe(3);
  expect(liveQualityRank({ quality: 'FHD', rank: 2.5 })).toBe(2.5);
});
