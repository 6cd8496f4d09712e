import { beforeEach, expect, it, vi } from 'vitest';
import { type IdSource, TitleIdentities } from './title_identities.ts';

beforeEach(() => void vi.useFakeTimers());

const PATH = 'cache/title_identities.json';

async function open(stored: object = {}) {
  const disk = new Map<string, Uint8Array>([[PATH, new TextEncoder().encode(JSON.stringify(stored))]]);
  const start = async () => {
    const identities = new TitleIdentities(
      { read: async (path) => disk.get(path)!, write: async (path, bytes) => void disk.set(path, bytes) },
      () => 'home',
    );
    await identities.load();
    return identities;
  };
  return {
    identities: await start(),
    restart: async () => {
      await vi.runAllTimersAsync();
      return start();
    },
    saved: () => JSON.parse(new TextDecoder().decode(disk.get(PATH))),
  };
}

const film = (listedName: string, year: number | null = null) =>
  ({ kind: 'movie', listedName, year, item: { playlistId: 'home', id: '1' } }) as const;

type Find = [tmdbId: number | null, source?: IdSource];

it.each<[finds: Find[], year: number | null, known: Find]>([
  [
    [
      [1, 'guess'],
      [2, 'search'],
      [3, 'details'],
    ],
    null,
    [3, 'details'],
  ],
  [[[3, 'details'], [2, 'search'], [1, 'guess'], [4], [null, 'search']], null, [3, 'details']],
  // The later one knew more of the title.
  [
    [
      [1, 'search'],
      [2, 'search'],
    ],
    null,
    [2, 'search'],
  ],
  // Equal names prove less than a search, unless the year is the same, too.
  [[[1, 'guess'], [2]], null, [1, 'guess']],
  [[[1]], null, [1, 'guess']],
  [[[1]], 1992, [1, 'search']],
  [[[null, 'search'], [1]], null, [1, 'guess']],
])('of the ids %j for a title of the year %s, keeps the surest', async (finds, year, [tmdbId, source]) => {
  const { identities, restart } = await open();
  const aladdin = film('Aladdin', year);
  for (const find of finds) identities.set(aladdin, ...find);
  const { revision } = identities;
  identities.set(aladdin, ...finds.at(-1)!);
  expect(identities.revision).toBe(revision);
  const expected = [{ listedName: 'Aladdin', year, tmdbId, source }];
  for (const known of [identities, await restart()])
    expect([...known.of('home', 'movie')]).toMatchObject(expected);
});

it('reads what earlier versions have stored, even if part of it is damaged, and stores each title once', async () => {
  const { identities, restart, saved } = await open({
    '["home","movie","Up",2009]': 1,
    '["home","movie","Up"]': 1,
    '["home","movie","Heat",null]': 2,
    '["home","movie","Heat"]': 2,
    // The longer key was dropped because there were too many.
    '["home","movie","Alien"]': 3,
    '["home","movie","Unknown",null]': 0,
    '["home","movie","Damaged",null]': {},
    '["home","movie",7,null]': 4,
    '5': 5,
  });
  for (const known of [identities, await restart()]) {
    expect(Array.from(known.of('home', 'movie'), ({ tmdbId, source }) => [tmdbId, source])).toEqual([
      [1, 'search'],
      [2, 'guess'],
      [3, 'guess'],
    ]);
    expect(['Up', 'Heat', 'Alien'].map((listedName) => known.get({ kind: 'movie', listedName }))).toEqual([
      1, 2, 3,
    ]);
    expect([known.isSettled(film('Unknown')), known.find(film('Unknown'))]).toEqual([true, null]);
  }
  expect(Object.keys(saved())).not.toContain('["home","movie","Up"]');
});

it('gives a saved title the id of the only title that it can be', async () => {
  const { identities } = await open();
  const saved = (year: number | null = null) => identities.get({ kind: 'movie', listedName: 'Dune', year });
  identities.set(film('Dune'), 1);
  expect(saved()).toBe(1);
  identities.set(film('Dune', 1984), 841, 'search');
  expect(saved()).toBe(841);
  identities.set(film('Dune', 2021), 438, 'search');
  expect([saved(), saved(1985), saved(2021), saved(1950)]).toEqual([null, 841, 438, 1]);
});

it('keeps 10,000 titles, also those that it had before the first new one', async () => {
  const names = Array.from({ length: 10_001 }, (_, at) => `Film ${at}`);
  const stored = Object.fromEntries(names.map((name, at) => [`["home","movie","${name}",2001]`, at + 1]));
  const { identities, restart } = await open(stored);
  expect([...identities.of('home', 'movie')]).toHaveLength(10_000);
  identities.set(film('New'), 5);
  const kept = await restart();
  expect([...kept.of('home', 'movie')]).toHaveLength(10_000);
  expect(['Film 1', 'Film 2', 'New'].map((name) => kept.get({ kind: 'movie', listedName: name }))).toEqual([
    null,
    3,
    5,
  ]);
});
