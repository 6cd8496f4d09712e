/*
 * Feeds rows as a provider might send them through `groupRows` and checks which rows become one
 * item, in what order, under what name and with which facts. The helpers for films, series and
 * channels number their rows from 1, so an id in an expectation is the position of the row in the
 * test unless the row sets its own. Most expectations list versions with the best first, which is
 * why their ids often run backwards.
 */
import { describe, expect, it } from 'vitest';
import { shownTitle } from '#text/title_names.ts';
import { groupRows } from './group_rows.ts';
import type { Film, LiveChannel, Series } from './records.ts';

type Row = Record<string, unknown>;
/**
 * The row is spread after the default id, so a case can replace `stream_id`, even by null.
 */
const films = (...rows: Row[]) =>
  groupRows(
    'movie',
    rows.map((row, i) => ({ stream_id: i + 1, ...row })),
  );
const series = (...rows: Row[]) =>
  groupRows(
    'series',
    rows.map((row, i) => ({ series_id: i + 1, ...row })),
  );
const channels = (...rows: Row[]) =>
  groupRows(
    'channel',
    rows.map((row, i) => ({ stream_id: i + 1, ...row })),
  );

describe('films', () => {
  // Each inner array is one film with its version ids: [[2, 1]] is a single film led by the second
  // row, [[1], [2]] are two films. A TMDB id counts the same as number or text and from either
  // field. A row without one joins the only film that has one, but stays alone when both 5 and 7
  // would fit. In the last case "12abc" is read as 12, while "abc", null and -4 lose their rows.
  it.each<[what: string, rows: Row[], versions: number[][]]>([
    ['qualities, the best first', [{ name: 'Arena FHD' }, { name: 'Arena 4K' }], [[2, 1]]],
    [
      'a backup behind its equals',
      [{ name: 'Arena HD BKP' }, { name: 'Arena HD' }, { name: 'Arena' }],
      [[2, 1, 3]],
    ],
    [
      'what stands between bars and is no known tag',
      [{ name: '|DE| Arena 4K' }, { name: '|FR| Arena HD' }, { name: 'Arena | Part 2 HD |' }],
      [[1], [2], [3]],
    ],
    [
      'years',
      [{ name: 'Arena (1954)' }, { name: 'Arena (1998)' }, { name: 'Arena (1954) HD' }],
      [[3, 1], [2]],
    ],
    [
      'TMDB ids',
      [
        { name: 'Arena', tmdb: 5 },
        { name: 'Arena', tmdb: '7' },
        { name: 'Arena HD', tmdb_id: 5 },
      ],
      [[3, 1], [2]],
    ],
    [
      'a row that joins the only film with an id',
      [{ name: 'Arena (2019)' }, { name: 'Arena (2019) 4K', tmdb: 5 }],
      [[2, 1]],
    ],
    [
      'a row that could be either',
      [{ name: 'Arena' }, { name: 'Arena', tmdb: 5 }, { name: 'Arena', tmdb: 7 }],
      [[1], [2], [3]],
    ],
    [
      'a stream in two categories',
      [
        { name: 'Arena', stream_id: 3 },
        { name: 'Arena', stream_id: '3' },
      ],
      [[3]],
    ],
    [
      'ids of any kind',
      [
        { name: 'a', stream_id: 'abc' },
        { name: 'b', stream_id: '12abc' },
        { name: 'c', stream_id: null },
        { name: 'd', stream_id: -4 },
      ],
      [[12]],
    ],
  ])('tells %s', (_, rows, versions) => {
    // `toEqual` also compares order, so this checks both the order of films and that of versions
    // within a film.
    expect(films(...rows).map(({ versions }) => versions.map(({ id }) => id))).toEqual(versions);
  });

  it('shows the year or the country of those that are called alike', () => {
    const names = (...rows: string[]) => films(...rows.map((name) => ({ name }))).map(({ name }) => name);
    // Both films called Dune need their year. Arena has no namesake, so its 1998 is not shown.
    expect(names('Dune (1984)', 'FR - Dune 2021', 'Arena (1998)')).toEqual([
      'Dune\u00a0(1984)',
      'Dune\u00a0(2021)',
      'Arena',
    ]);
    // Two films come back under the same name: 2021 stands on both sides and could not tell them
    // apart, so it is left out.
    expect(names('Dune (2021)', 'DE - Dune (2021)')).toEqual(['Dune', 'Dune']);
    // Only the first of the two has a year, but both have a country, so the country is what tells
    // them apart.
    expect(names('The Office (2005) (US)', 'The Office (UK)', 'Ghosts (US)')).toEqual([
      'The Office\u00a0(US)',
      'The Office\u00a0(UK)',
      'Ghosts',
    ]);
    // A name that already carries its suffix after a no-break space must come through `shownTitle`
    // unchanged.
    for (const name of ['Dune\u00a0(1984)', 'The Office\u00a0(US)']) expect(shownTitle(name)).toBe(name);
  });

  it('takes from each row what the film needs', () => {
    // Each row lacks something that the other has: the poster is only in the first, the backdrop,
    // file extension and TMDB id only in the second.
    const rows = [
      {
        name: '|FR| Arena HD',
        category_id: 3,
        stream_icon: 'hd.jpg',
        rating: '7.5',
        added: '1700',
        is_adult: 'True',
      },
      {
        name: 'Arena 4K',
        category_id: '9',
        stream_icon: '',
        backdrop_path: ['back.jpg'],
        container_extension: 'mkv',
        rating_5based: 3.5,
        added: '1600',
        tmdb: '603',
      },
    ];
    // The 4K row leads and gives the id and raw name, but its empty icon leaves the poster to the
    // HD row. Categories follow the order of the rows instead, so "3" comes before "9". The HD row
    // names no file extension, and its version gets "mp4".
    const film = {
      kind: 'movie',
      id: 2,
      name: 'Arena',
      displayName: null,
      posterUrl: 'hd.jpg',
      backdropUrl: 'back.jpg',
      categoryId: '3',
      categoryIds: ['3', '9'],
      rating: 7.5,
      addedAt: '1700',
      isAdult: true,
      containerExtension: 'mkv',
      tmdbId: 603,
      rawName: 'Arena 4K',
      rawNames: ['Arena 4K', '|FR| Arena HD'],
      versions: [
        {
          id: 2,
          quality: '4K',
          label: '',
          rank: 0,
          isBackup: false,
          containerExtension: 'mkv',
          qualityKnown: true,
          categoryIds: ['9'],
        },
        {
          id: 1,
          quality: 'HD',
          label: '',
          rank: 0,
          isBackup: false,
          containerExtension: 'mp4',
          qualityKnown: true,
          categoryIds: ['3'],
        },
      ],
    };
    expect(films(...rows)).toEqual([film]);
    // The light film differs from the full one in four cleared fields only; versions and
    // categories must survive.
    expect(
      groupRows(
        'movie',
        rows.map((row, i) => ({ ...row, stream_id: i + 1 })),
        { isLight: true },
      ),
    ).toEqual([{ ...film, backdropUrl: null, addedAt: null, rawName: null, rawNames: [] }]);
    // Plain values are stored as absent ones: a single category leaves `categoryIds` empty, and
    // the extension "mp4" and the rating "0" become null. A name without a quality counts as SD,
    // with `qualityKnown` telling that this was not read from it.
    const [plain] = films({ name: 'Arena', category_id: 3, container_extension: 'mp4', rating: '0' });
    expect(plain).toMatchObject({ categoryIds: [], containerExtension: null, rating: null });
    expect(plain?.versions).toMatchObject([{ quality: 'SD', qualityKnown: false }]);
  });
});

describe('series', () => {
  it('tells those of one name apart', () => {
    // Rows 2 and 3 share the year 2003 and only one has a TMDB id, so they join with FHD in front,
    // while 1978 stays apart. Names that consist of nothing but a quality must not fall together
    // as one title.
    const found = series(
      { name: 'Galactica (1978)' },
      { name: 'Galactica (2003) HD' },
      { name: 'Galactica (2003) FHD', tmdb: 1972 },
      { name: '4K' },
      { name: 'HD' },
    );
    expect(found.map(({ versions }) => versions.map(({ id }) => id))).toEqual([[1], [3, 2], [4], [5]]);
  });

  it('fills what the best version does not tell', () => {
    const rows = [
      {
        series_id: 1,
        name: 'Harbour HD',
        cover: 'hd.jpg',
        plot: 'A port.',
        category_id: 4,
        rating: '6',
        releaseDate: '2020-01-02',
      },
      {
        series_id: 2,
        name: 'Harbour FHD',
        cover: '',
        cast: 'Ana',
        category_id: 5,
        backdrop_path: [],
        tmdb: '77',
      },
    ];
    // The FHD row leads although it came second, yet category 4 stays first because categories
    // keep the order of the rows. An empty `backdrop_path` gives null, and the TMDB id "77"
    // becomes a number.
    expect(groupRows('series', rows)).toMatchObject([
      {
        id: 2,
        name: 'Harbour',
        posterUrl: 'hd.jpg',
        plot: 'A port.',
        cast: 'Ana',
        backdropUrl: null,
        rating: 6,
        categoryId: '4',
        categoryIds: ['4', '5'],
        tmdbId: 77,
        rawNames: ['Harbour FHD', 'Harbour HD'],
      },
    ]);
    // The release date stays in the light form, unlike plot and cast.
    expect(groupRows('series', rows, { isLight: true })).toMatchObject([
      { plot: null, cast: null, rawNames: [], releaseDate: '2020-01-02' },
    ]);
  });
});

it.each(['movie', 'series', 'channel'] as const)('finds a %s in every category of its rows', (kind) => {
  const id = kind === 'series' ? 'series_id' : 'stream_id';
  // The first and third rows have the same id, so they are one version that is listed twice. Their
  // categories and those of row 2 add up in order of appearance: 3 and 9, then 9 again, then 5.
  const [title] = groupRows(kind, [
    { [id]: 1, name: 'Arena HD', category_id: '3', category_ids: [3, 9] },
    { [id]: 2, name: 'Arena 4K', category_id: '9' },
    { [id]: 1, name: 'Arena HD', category_id: '5' },
  ]);
  expect(title).toMatchObject({ categoryId: '3', categoryIds: ['3', '9', '5'] });
  // The 4K version comes first and is only in 9. The version with id 1 is in 3, 9 and 5, which is
  // the whole list of the title, so it carries no list of its own.
  if (kind !== 'channel')
    expect((title as Film | Series).versions.map(({ categoryIds }) => categoryIds)).toEqual([
      ['9'],
      undefined, // all of them
    ]);
});

describe('channel', () => {
  // An expected text is the channel name followed by its stream ids, the best first. In the first
  // case stream 2 has no guide id but shares category 2 with stream 3, so it joins "Nova.bg" and
  // not "Nova.hr". Guide ids that differ only in case or after the "@" still match. "RAI 2 (D)"
  // joins "RAI 2" through their common guide, whereas "RAI 3 (D)" has another guide and keeps its
  // letter.
  it.each<[string, [name: string, guideId?: string, category?: number][], string[]]>([
    [
      'one name in two countries, where a stream without a guide id follows its category',
      [
        ['Nova TV', 'Nova.hr', 1],
        ['Nova TV HD', '', 2],
        ['Nova TV', 'Nova.bg', 2],
      ],
      ['Nova TV 1', 'Nova TV 2,3'],
    ],
    [
      'feeds of one guide id',
      [
        ['Nova HD', 'Nova.hr@HD', 1],
        ['Nova', 'nova.hr@SD', 2],
      ],
      ['Nova 1,2'],
    ],
    [
      'two guide ids in one category',
      [
        ['Nova HD', 'novahd', 1],
        ['Nova', 'nova', 1],
      ],
      ['Nova 1,2'],
    ],
    [
      'languages in brackets',
      [['Star 1 (Tamil HD)'], ['Star 1 (Hindi)'], ['Star 1 (tamil) (576i)']],
      ['Star 1 (Tamil) 1,3', 'Star 1 (Hindi) 2'],
    ],
    [
      'a letter in brackets, with and without the same guide',
      [
        ['RAI 2 HD', 'rai2.it'],
        ['RAI 2 (D) FHD', 'Rai2.it'],
        ['RAI 3 HD', 'rai3.it'],
        ['RAI 3 (D) HD', 'other.it'],
        ['RAI 4 (D) HD', 'rai4.it'],
      ],
      ['RAI 2 2,1', 'RAI 3 3', 'RAI 3 (D) 4', 'RAI 4 (D) 5'],
    ],
    ['a delayed channel', [['Sky One'], ['Sky One (+1) HD']], ['Sky One 1', 'Sky One (+1) 2']],
    [
      'brackets that describe the stream',
      [['Arena (1080p)'], ['Arena HD (H.265 Backup)'], ['Arena (2)'], ['Arena (ᴴᴰ)']],
      ['Arena 1,4,3'],
    ],
  ])('tells channels from qualities: %s', (_, rows, expected) => {
    const found = channels(
      ...rows.map(([name, guideId, category]) => ({ name, epg_channel_id: guideId, category_id: category })),
    );
    // An array inside a template literal is joined by commas, which gives "Nova TV 2,3".
    expect(found.map(({ name, versions }) => `${name} ${versions.map(({ streamId }) => streamId)}`)).toEqual(
      expected,
    );
  });

  it('keeps one stream for each quality, and a backup where there is nothing else', () => {
    // The ids are positions, so the heading in the first row takes 1 and "Arena One FHD" is stream
    // 4. Neither heading yields a channel, not even the one that ends in "HD".
    const found = channels(
      { name: '===== SPORTS =====' },
      { name: 'Arena One HD BACKUP', stream_icon: 'b.png' },
      { name: 'Arena One HD', category_id: 1, epg_channel_id: 'arena.one' },
      { name: 'Arena One FHD', category_id: 2, is_adult: 1 },
      { name: 'Arena Two BKP' },
      { name: null },
      { name: '  ' },
      { name: '##### CINEMA ##### HD' },
    );
    // Stream 2 is gone because stream 3 offers HD without being a backup, and its icon goes with
    // it, so the logo is null. Stream 5 stays as the only stream of its channel. The null name and
    // the blank one share a single "Sans nom".
    expect(found).toMatchObject([
      {
        streamId: 4,
        name: 'Arena One',
        logo: null,
        categoryId: '1',
        categoryIds: ['1', '2'],
        epgChannelId: 'arena.one',
        isAdult: true,
        versions: [
          { streamId: 4, quality: 'FHD', rank: 0 },
          { streamId: 3, quality: 'HD', isBackup: false },
        ],
      },
      { name: 'Arena Two', versions: [{ streamId: 5, isBackup: true }] },
      { name: 'Sans nom' },
    ]);
  });
});

it('marks the streams of a channel that have no guide of their own', () => {
  // The position of an id sets the quality of its stream, 4K and then FHD, so the marks come back
  // in the order of the arguments. There are names for two streams only.
  const guideIds = (...ids: (string | null)[]) =>
    channels(...ids.map((id, i) => ({ name: `Arena ${['4K', 'FHD'][i]}`, epg_channel_id: id })));
  const marks = [guideIds(null, 'arena.one'), guideIds(null, null)].map(([channel]) =>
    (channel as LiveChannel).versions.map(({ lacksGuide = false }) => lacksGuide),
  );
  // A stream is marked only when another stream of its channel has a guide; where none has one, no
  // stream is marked.
  expect(marks).toEqual([
    [true, false],
    [false, false],
  ]);
});
