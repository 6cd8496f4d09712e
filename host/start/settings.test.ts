/*
 * Checks how the start gathers its settings and completes them. First the settings are read from a
 * temporary folder and a passed-in environment, then addresses are judged, then gaps are filled
 * from a set of embedded values. The steps are tested apart, each with its own input, so nothing
 * depends on their order. The only connections tried go to a local port where no server is
 * expected.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { describeWrongAddresses, fillSettings, readSettings } from './settings.ts';

it('reads the environment before the file, and neither has to be there', () => {
  const own = mkdtempSync(join(tmpdir(), 'korvello-settings-'));
  expect(readSettings(own, {})).toEqual({ given: {}, environment: undefined });
  const file =
    '# ours\nKORVELLO_API_URL="https://file.example"\nKORVELLO_TMDB_KEY=abc\nOTHER=1\nENVIRONMENT=qa';
  writeFileSync(join(own, 'settings.env'), file);
  // The empty KORVELLO_TMDB_KEY counts as unset, so the file's abc wins. OTHER is dropped because
  // SETTINGS does not list it, while ENVIRONMENT is returned separately.
  expect(readSettings(own, { KORVELLO_API_URL: 'https://variable.example', KORVELLO_TMDB_KEY: '' })).toEqual({
    given: { KORVELLO_API_URL: 'https://variable.example', KORVELLO_TMDB_KEY: 'abc' },
    environment: 'qa',
  });
  rmSync(own, { recursive: true });
});

it('names the addresses that cannot be right, and needed ones that nobody answers', async () => {
  const given = {
    KORVELLO_API_URL: 'backend.example',
    KORVELLO_ACCOUNTS_URL: 'http://127.0.0.1:2/',
    KORVELLO_SITE_URL: 'http://127.0.0.1:2/',
    KORVELLO_TMDB_KEY: 'abc',
  };
  // KORVELLO_SITE_URL has the same dead address but is not in NEEDED, so it is never fetched. The
  // key is skipped because its name does not end in _URL.
  expect(await describeWrongAddresses(given)).toEqual([
    expect.stringMatching(/^KORVELLO_API_URL is no address/),
    expect.stringMatching(/^KORVELLO_ACCOUNTS_URL does not answer: 127.0.0.1:2, .*ECONNREFUSED/),
  ]);
});

const embedded = {
  KORVELLO_API_URL: 'http://127.0.0.1:1',
  KORVELLO_TMDB_URL: 'http://127.0.0.1:1',
  KORVELLO_TMDB_KEY: 'embedded',
  KORVELLO_PROBE_URL: 'http://127.0.0.1:1/probe',
};
/**
 * Kept apart from the other embedded values because the cases with a hosted backend must come out
 * without it.
 */
const pictures = { KORVELLO_SPORTS_IMAGES_URL: 'http://127.0.0.1:1' };
it.each([
  ['nothing is set', {}, { ...embedded, ...pictures }],
  [
    'a backend is set',
    { KORVELLO_API_URL: 'https://backend.example' },
    {
      KORVELLO_API_URL: 'https://backend.example',
      KORVELLO_TMDB_IMAGES_URL: 'https://image.tmdb.org',
      KORVELLO_PROBE_URL: 'http://127.0.0.1:1/probe',
    },
  ],
  [
    'a hosted backend runs on this machine',
    { KORVELLO_API_URL: 'http://127.0.0.1:2' },
    {
      KORVELLO_API_URL: 'http://127.0.0.1:2',
      KORVELLO_TMDB_IMAGES_URL: 'https://image.tmdb.org',
      KORVELLO_PROBE_URL: 'http://127.0.0.1:1/probe',
    },
  ],
  [
    'a key for the film database is set',
    { KORVELLO_TMDB_KEY: 'abc' },
    {
      KORVELLO_API_URL: 'http://127.0.0.1:1',
      KORVELLO_TMDB_URL: 'https://api.themoviedb.org',
      KORVELLO_TMDB_IMAGES_URL: 'https://image.tmdb.org',
      KORVELLO_TMDB_KEY: 'abc',
      KORVELLO_TRAILER_EMBED_URL: 'https://www.youtube.com/embed',
      KORVELLO_PROBE_URL: 'http://127.0.0.1:1/probe',
      ...pictures,
    },
  ],
])('uses embedded services for the rest when %s', (_case, given, expected) => {
  expect(fillSettings(given, { ...embedded, ...pictures })).toEqual(expected);
});
