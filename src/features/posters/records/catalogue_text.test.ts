import { expect, it } from 'vitest';
import { cleanCategoryTitle, compactCount, qualityBadgeText } from './catalogue_text.ts';

it.each([
  ['|| ACTION & AVENTURE !!', 'Action & aventure'],
  ['FILMS  4K HDR', 'Films 4K HDR'],
  ['IMAX EXPERIENCE', 'IMAX experience'],
  ['FILMS 2160P', 'Films 2160p'],
  [' Séries Comédie ', 'Séries Comédie'],
  ['| |', '| |'],
])('cleans the category "%s"', (name, title) => {
  expect(cleanCategoryTitle(name)).toBe(title);
});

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
