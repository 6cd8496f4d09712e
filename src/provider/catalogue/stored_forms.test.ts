/*
 * Runs provider rows, stored JSON and backend answers through the readers and writers of catalogue
 * lists. Titles fresh from `groupRows` go out and come back to show that nothing is lost, while
 * objects written by hand stand for the forms that earlier versions and the backend produce. The
 * last cases cover whole answers and the records made for titles that are gone.
 */
import { expect, it } from 'vitest';
import { PackedReader } from '#core/storage/packed_items.ts';
import { decodeCatalogueAnswer } from './backend_lists.ts';
import { groupRows } from './group_rows.ts';
import { placeholderFilm, placeholderSeries } from './placeholders.ts';
import { filmFromJson, liveChannelFromJson, seriesFromJson, storedForms } from './stored_forms.ts';

const name = 'Arena HD';

it('reads back what was stored', () => {
  const versions = [name, 'Arena'];
  const [film] = groupRows(
    'movie',
    versions.map((each, at) => ({ stream_id: at, name: each, tmdb: 5, rating: 3.5, category_id: at })),
  );
  const [series] = groupRows(
    'series',
    versions.map((each, at) => ({ series_id: at, name: each, cover: 'a.jpg', category_id: at })),
  );
  const [channel] = groupRows('channel', [{ stream_id: 1, name, epg_channel_id: 'x' }]);
  // Passing through JSON text drops fields that are undefined, as a file would. `toEqual` treats
  // such a field like a missing one, so the comparison still holds.
  const stored = <Item>(form: { toJson(item: Item): object }, item: Item | undefined) =>
    JSON.parse(JSON.stringify(form.toJson(item!)));
  expect(filmFromJson(stored(storedForms.movie, film))).toEqual(film);
  expect(seriesFromJson(stored(storedForms.series, series))).toEqual(series);
  expect(liveChannelFromJson(stored(storedForms.channel, channel))).toEqual(channel);
  // `toEqual` ignores the order of keys, so the order in which a channel is written is checked on
  // its own here.
  expect(Object.keys(stored(storedForms.channel, channel))).toEqual(
    'streamId name displayName logo categoryId categoryIds epgChannelId added isAdult resolutions otherStreamIds formerNames'.split(
      ' ',
    ),
  );
});

it('reads lists whose fields have their earlier names, in the order in which these were stored', () => {
  const listed = {
    id: 7,
    name: 'Arena',
    posterUrl: 'a',
    backdropUrl: 'b',
    rating: 6,
    addedAt: '1600',
    tmdbId: 5,
  };
  // The texts are joined without a separator, and only `lengths` tells where to cut them. Their
  // order has to match `own.texts` of the form: for a film the fourth, "1600", is `addedAt`. Among
  // the numbers, 7, 6 and 5 are the id, the rating and `tmdbId`, in the order of `own.numbers`.
  const pieceOf = (idName: string, texts: readonly string[]) => {
    const pattern = { [idName]: 0, rawNames: [''], resolutions: [] };
    return {
      patterns: [pattern],
      versionPatterns: [{ ...pattern, resolutions: [{ [idName]: 0, quality: 'HD' }] }],
      numbers: [0, 1, 7, 6, 5, 0, 7],
      texts: texts.join(''),
      lengths: texts.map((text) => text.length),
    };
  };
  const film = pieceOf('streamId', ['Arena', 'a', 'b', '1600', 'Arena HD', 'Arena HD']);
  expect(new PackedReader(storedForms.movie).read(film)).toMatchObject([
    { ...listed, kind: 'movie', rawNames: ['Arena HD'], versions: [{ id: 7, quality: 'HD' }] },
  ]);
  const texts = [
    'Arena',
    'a',
    'b',
    'At sea.',
    'Ana',
    'Bo',
    'Drama',
    '2020',
    '1600',
    '50',
    'Arena HD',
    'Arena HD',
  ];
  expect(new PackedReader(storedForms.series).read(pieceOf('seriesId', texts))).toMatchObject([
    {
      ...listed,
      kind: 'series',
      director: 'Bo',
      releaseDate: '2020',
      episodeRunTime: '50',
      versions: [{ id: 7 }],
    },
  ]);
});

it.each([
  ['12', 12],
  [7.0, 7],
  [0, 0],
  [-3, undefined],
  ['abc', undefined],
  ['12abc', undefined],
  [null, undefined],
])('reads the id %j as %s', (seriesId, id) => {
  // A refused id makes the whole record null, which `?.id` turns into undefined. 0 has to survive
  // as an id.
  expect(seriesFromJson({ seriesId })?.id).toBe(id);
});

it('reads what older versions and the backend leave out or write differently', () => {
  expect(seriesFromJson({ seriesId: 1, rating: '7.5', categoryIds: ['8', '9'] })).toMatchObject({
    name: '',
    rating: 7.5,
    categoryId: '8',
    rawNames: [],
  });
  // Of these three only the last becomes a version: 5 is no object and the second has no id. The
  // last names neither quality nor container, so it gets "SD" and "mp4".
  const resolutions = [5, { quality: 'HD' }, { streamId: '3', qualityUnknown: true }];
  expect(
    filmFromJson({ streamId: 1, displayName: 'Arena', rating: '7.5', isAdult: 1, resolutions }),
  ).toMatchObject({
    name: 'Arena',
    rating: null,
    isAdult: false,
    versions: [{ id: 3, quality: 'SD', containerExtension: 'mp4', qualityKnown: false }],
  });
});

it.each([
  ['Arena', false],
  ['FR - Arena SD', true],
  ['Arena.480p', true],
])(
  'knows of the "SD" that an earlier version stored for "%s" whether it was read: %s',
  (rawName, isKnown) => {
    // Both id names are given so that the film reader and the series reader accept the same
    // object.
    const resolutions = [{ seriesId: 1, streamId: 1, quality: 'SD' }];
    const stored = { seriesId: 1, streamId: 1, rawNames: [rawName], resolutions };
    for (const read of [filmFromJson, seriesFromJson])
      expect(read(stored)?.versions[0]?.qualityKnown).toBe(isKnown);
  },
);

it('takes a list of the backend without what is no item', () => {
  const answer = (data: unknown, success = true) => JSON.stringify({ success, data });
  // The text, the null and the object without an id are left out. The one whose `resolutions` is
  // no list stays, but without versions.
  const movies = [{ streamId: 1, name }, 'text', null, { name }, { streamId: 2, name, resolutions: 'none' }];
  expect(decodeCatalogueAnswer('movie', answer({ movies }))?.map(({ id }) => id)).toEqual([1, 2]);
  for (const text of [answer({ movies }, false), answer(null), answer({ movies }), '<html>'])
    expect(decodeCatalogueAnswer('series', text)).toBeNull();
});

it('makes records without versions of titles that were watched and are gone', () => {
  const watched = { title: name, posterUrl: 'p.jpg', backdropUrl: 'b.jpg', tmdbId: 5 };
  const both = { name, backdropUrl: 'b.jpg', tmdbId: 5, versions: [] };
  expect(placeholderFilm(7, watched)).toMatchObject({ ...both, id: 7, posterUrl: 'p.jpg' });
  expect(placeholderSeries(7, watched)).toMatchObject({ ...both, id: 7, posterUrl: 'p.jpg' });
});
