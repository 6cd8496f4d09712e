import { expect, it } from 'vitest';
import { subtitleFpsFor } from './external_subtitles.ts';
import { isSubtitleFile } from './subtitle_file.ts';
import { formatDownloadCount, subtitleContentKey, subtitleSearchTitle } from './subtitle_results.ts';
import { defaultSubtitleLanguage } from './subtitle_search.ts';

it.each([
  ['The Crossing (2010) [FHD] MULTI', 'The Crossing 2010'],
  ['FR | Low Tide - 4K', 'Low Tide'],
  ['En route 1999 VOSTFR', 'En route 1999'],
  ['[4K]', '[4K]'],
])('searches for "%s" as "%s"', (title, query) => expect(subtitleSearchTitle(title)).toBe(query));

it.each([
  [999, '999'],
  [1500, '2 k'],
  [1_000_000, '1 M'],
  [2_345_678, '2,3 M'],
  [9_960_000, '10 M'],
])('writes %i downloads as "%s"', (count, text) => expect(formatDownloadCount(count)).toBe(text));

it.each([
  [{ tmdbId: 7, season: 1, episode: 2, title: 'Tide' }, 'tmdb:7:1:2'],
  [{ title: ' Tide ' }, 'q:tide:-:-'],
  [{ title: ' ' }, null],
])('files %j under %s', (content, key) => expect(subtitleContentKey(content)).toBe(key));

it.each([
  ['pt-BR', 'pt-br'],
  ['pt-PT', 'pt-pt'],
  ['pt', 'pt-pt'],
  ['en-GB', 'en'],
  ['ja', 'fr'],
])('starts the search of a viewer in %s on %s', (locale, language) =>
  expect(defaultSubtitleLanguage(locale)).toBe(language),
);

it.each([
  ['1\r\n00:00:01,000 --> 00:00:02,000\r\nHello', true],
  ['{25}{50}Hello', true],
  ['[Script Info]\nTitle: Tide', true],
  ['<!doctype html><html><!-- 1 --></html>', false],
  ['PK\x03\x04 tide.srt', false],
  ['', false],
])('takes %j for subtitles: %s', (text, expected) => {
  expect(isSubtitleFile(new TextEncoder().encode(text))).toBe(expected);
  expect(isSubtitleFile(new Uint8Array(Buffer.from(text, 'utf16le')))).toBe(expected);
});

it.each([
  [25, 23.976, '25.000'],
  [24, 23.976, '0'],
  [30, 23.976, '0'],
  [25, null, '0'],
])('times a file for %s fps on a video of %s with sub-fps %s', (file, video, value) =>
  expect(subtitleFpsFor(file, video)).toBe(value),
);
