/*
 * Checks the record readers against small hand-made rows, using the shared test context in which
 * texts are their own keys. The table at the top reads each row, writes the title out and reads it
 * again, so reader and writer are tested as a pair. The later tests cover whole lists: playlist
 * fallbacks, entries left out, duplicates, genre labels and the order of versions.
 */
import { expect, it } from 'vitest';
import { testContext } from '../testing.ts';
import { backendTitleToJson, parseBackendTitle, parseBackendTitles } from './backend_title.ts';
import { genreLabels } from './genres.ts';
import { parseHomeFeed } from './home_feed.ts';
import { parseMediaItem } from './media_item.ts';
import { parsePlaylistVersion, sortPlaylistVersions } from './playlist_version.ts';

const urls = testContext.artworkUrls;

// Each pair holds a raw row and the fields expected from it. Some rows set two sources against
// each other: "/x.jpg" loses to the poster path, and a boolean false beats the status "AVAILABLE".
it.each([
  [{ type: 'tv' }, { kind: 'series' }],
  [
    { type: 'Documentary', tmdbId: 0 },
    { kind: 'movie', tmdbId: null },
  ],
  [
    { name: 'A', first_air_date: '2019-05-02', tmdbId: '603' },
    { title: 'A', year: 2019, tmdbId: 603, kind: 'movie' },
  ],
  [{ imageUrl: '/x.jpg', poster_path: '/p.jpg' }, { posterUrl: 'https://img.example/t/p/w500/p.jpg' }],
  [
    { useCustomImage: true, customImagePath: 'c.jpg', posterPath: '/p.jpg' },
    { posterUrl: 'https://hosted.example/storage/v1/object/public/recommendations/c.jpg' },
  ],
  [{ backdropPath: '/b.jpg' }, { backdropUrl: 'https://img.example/t/p/original/b.jpg' }],
  [{ streamId: 7, playlistId: 'home' }, { item: { playlistId: 'home', id: '7' } }],
  [{ isAvailableInPlaylist: false, verificationStatus: 'AVAILABLE' }, { isAvailableInPlaylist: false }],
  [{ availabilityStatus: 'available', estimatedArrival: '2030-01-02' }, { isAvailableInPlaylist: true }],
  [{ availabilityStatus: 'NOTCHECKED' }, { isAvailableInPlaylist: null }],
])('reads the title %j, also from its stored form', (row, expected) => {
  const title = parseBackendTitle(row, urls);
  expect(title).toMatchObject(expected);
  // Compares the whole title, not just the fields in `expected`, so a value that the stored form
  // loses or changes fails here even if the row's expectation does not name it.
  expect(parseBackendTitle(backendTitleToJson(title), urls)).toEqual(title);
});

// The row has no playlist and its first entry an empty one, so both take "home", while the last
// entry keeps "attic". Numeric stream ids come out as text.
it('takes a stream that comes without its playlist for one of the active playlist', () => {
  const row = {
    streamId: 7,
    availablePlaylists: [
      { streamId: 8, playlistId: '' },
      { streamId: 9, playlistId: 'attic' },
    ],
  };
  const { item, availablePlaylists } = parseMediaItem(row, testContext, 'home');
  expect([item, ...availablePlaylists.map((each) => each.item)]).toEqual([
    { playlistId: 'home', id: '7' },
    { playlistId: 'home', id: '8' },
    { playlistId: 'attic', id: '9' },
  ]);
});

// The mixed case of "Person" shows that case does not matter. Five rows leave two, in their
// original order.
it('leaves people and channels out of lists of titles', () => {
  const rows = ['MOVIE', 'Person', 'ACTOR', 'channel', 'SERIES'].map((type) => ({ type }));
  expect(parseBackendTitles(rows, urls).map(({ kind }) => kind)).toEqual(['movie', 'series']);
});

// Of the lists, just "b" survives: the first has no id, 7 is not an object, and "a" has a text for
// its items. The four entries of "b" shrink to two, because null and the repeated film go. The
// series with the same id 1 stays, since the keys "movie:1" and "tv:1" differ.
it('leaves unreadable entries out of the feed and keeps the rest', () => {
  const one = { title: 'One', tmdbId: 1 };
  const feed = parseHomeFeed(
    {
      hero: { title: 'Hero', type: 'Series', descriptionFr: 'fr', descriptionEn: 'en' },
      lists: [
        { title: 'No id' },
        7,
        { id: 'a', title: 'A', items: 'none' },
        { id: 'b', title: 'B', items: [one, null, one, { ...one, type: 'SERIES' }] },
      ],
      forYou: { items: [{ type: 'TV', reason: { code: ' ' } }] },
      tonight: { items: [{ id: 'match' }, 3] },
    },
    testContext,
  );
  expect(feed).toMatchObject({
    heroes: [{ title: 'Hero', kind: 'series', overview: 'fr', isAvailableInPlaylist: null }],
    // Each title once
    lists: [{ id: 'b', showRanking: true, items: [{ kind: 'movie' }, { kind: 'series' }] }],
    forYou: [{ kind: 'series', title: 'contentMessages.unknownTitle', reason: null }],
    tonight: [{ id: 'match' }],
  });
});

// 878 and " Science Fiction " share one label, which appears once. An id may come as text, an
// unknown name passes through unchanged, and the unknown id 123 disappears.
it('labels genres given as ids or as names', () => {
  const labels = genreLabels(testContext.texts.t, [
    878,
    ' Science Fiction ',
    '10759',
    'terror',
    'Animé',
    123,
  ]);
  expect(labels).toEqual(['genre.sciFi', 'genre.action', 'genre.horror', 'Animé']);
});

// "HD" and "720p" both rank 2, so the score decides: "9" is read as 9 and beats the default 0. The
// empty row becomes "SD", with rank 1.
it('sorts versions by quality, then by score', () => {
  const rows = [
    { quality: 'HD' },
    { quality: '720p', qualityScore: '9' },
    { quality: '4K HDR' },
    {},
    { quality: '1080p' },
  ];
  const sorted = sortPlaylistVersions(rows.map((row) => parsePlaylistVersion(row, null)));
  expect(sorted.map(({ quality }) => quality)).toEqual(['4K HDR', '1080p', '720p', 'HD', 'SD']);
});
