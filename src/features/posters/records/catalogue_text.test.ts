/*
 * Checks the rounding of counts and the reading of quality labels.
 */
import { expect, it } from 'vitest';
import { compactCount, qualityBadgeText } from './catalogue_text.ts';

// The decimals are chosen before rounding, so 9960 still gets one and becomes 10.0k.
it.each([
  [999, '999'],
  [1000, '1.0k'],
  [9960, '10.0k'],
  [15_600, '16k'],
])('shortens %i to %s', (count, text) => {
  expect(compactCount(count)).toBe(text);
});

it.each([
  ['uhd hdr', '4K HDR'],
  ['Full HD 3D', 'FHD 3D'],
  ['720p', 'HD'],
  ['HDR', 'HDR'],
  ['SD', ''],
])('labels the quality "%s" as "%s"', (label, text) => {
  expect(qualityBadgeText(label)).toBe(text);
});
