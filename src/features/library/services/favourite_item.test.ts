/*
 * Checks that stored favourites are read into the right kind and survive being written and read
 * again.
 */
import { expect, it } from 'vitest';
import { ArtworkUrls } from '#features/metadata';
import { readFavouriteActor, readFavouriteTitle, writeFavourite } from './favourite_item.ts';

const urls = new ArtworkUrls({ tmdbImagesUrl: 'https://img.example', supabaseUrl: '' });

it.each([
  [readFavouriteTitle, { type: 'DOCUMENTARY' }, { kind: 'movie', listedName: 'Reef' }],
  [readFavouriteTitle, { type: 'SERIES' }, { kind: 'series', listedName: 'Reef' }],
  [readFavouriteActor, { type: 'ACTOR' }, { kind: 'actor', overview: 'Artist' }],
])('reads a stored favourite with %o, and writes it in the same form', (read, row, expected) => {
  // `overview` is given in every case, but only the actor's is compared with a literal.
  const stored = { ...row, id: '9', tmdbId: 9, title: 'Reef', overview: 'Artist', posterPath: '/p.jpg' };
  const item = read(stored, urls);
  expect(item).toMatchObject({ ...expected, tmdbId: 9, posterUrl: 'https://img.example/t/p/w500/p.jpg' });
  // Compares the items, not the stored rows, because the written field names may differ from those
  // read first.
  expect(read(writeFavourite(item), urls)).toEqual(item);
});
