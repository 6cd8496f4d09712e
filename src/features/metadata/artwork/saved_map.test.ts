import { beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { lastsDays, SavedMap } from './saved_map.ts';

beforeEach(() => void vi.useFakeTimers());

const DAY_MS = 86_400_000;
const TODAY = 20_000;
beforeEach(() => void vi.setSystemTime(TODAY * DAY_MS + 1));

const asNumber = (json: unknown) => (typeof json === 'number' ? json : null);

it.each([
  ['has not been read yet', false],
  ['could not be read at first', true],
])('adds to a file that %s', async (_, fails) => {
  let file = new TextEncoder().encode('{"a":1,"b":1,"damaged":"x"}');
  const read = vi.fn(async () => file);
  if (fails) read.mockRejectedValueOnce(new Failure('timeout'));
  const files = {
    read,
    async write(_: string, bytes: Uint8Array) {
      file = Uint8Array.from(bytes);
    },
  };
  const map = new SavedMap({
    files,
    path: 'cache/a.json',
    read: asNumber,
    mostEntries: 3,
    saveDelayMs: 1000,
    lastsDays: () => 30,
  });
  if (fails) await map.load();
  for (const key of ['b', 'c', 'd']) map.set(key, 2);
  await vi.runAllTimersAsync();
  await vi.waitFor(() =>
    expect(JSON.parse(new TextDecoder().decode(file))).toEqual({
      ...{ b: 2, c: 2, d: 2 },
      ...{ '@b': TODAY, '@c': TODAY, '@d': TODAY },
    }),
  );
});

it('stays empty when it is cleared while the file is being read', async () => {
  const written: string[] = [];
  const files = {
    read: async () => new TextEncoder().encode('{"a":1}'),
    write: async (_: string, bytes: Uint8Array) => void written.push(new TextDecoder().decode(bytes)),
  };
  const map = new SavedMap({
    files,
    path: 'cache/a.json',
    read: asNumber,
    mostEntries: 3,
    saveDelayMs: 1000,
    lastsDays: () => 30,
  });
  const loading = map.load();
  map.clear();
  await loading;
  await vi.runAllTimersAsync();
  expect([[...map.entries()], written]).toEqual([[], ['{}']]);
});

it('says what is old, and lets entries without a day get old one after the other', async () => {
  const stored = Object.fromEntries(Array.from({ length: 900 }, (_, at) => [`undated ${at}`, 1]));
  const days = { missing: TODAY - 2, found: TODAY - 29, future: TODAY + 1 };
  for (const [key, day] of Object.entries(days))
    Object.assign(stored, { [key]: Number(key !== 'missing'), [`@${key}`]: day });
  const disk = { file: new TextEncoder().encode(JSON.stringify(stored)) };
  const start = async () => {
    const map = new SavedMap({
      files: {
        read: async () => disk.file,
        write: async (_, bytes) => void Object.assign(disk, { file: bytes }),
      },
      path: 'cache/a.json',
      read: asNumber,
      mostEntries: 1000,
      saveDelayMs: 1000,
      lastsDays: (value) => lastsDays(value > 0),
    });
    await map.load();
    await vi.runAllTimersAsync();
    return map;
  };
  const isOld = (map: SavedMap<number>) => Object.keys(days).map((key) => map.isOld(key));
  expect(isOld(await start())).toEqual([false, false, true]);
  vi.setSystemTime((TODAY + 10) * DAY_MS);
  const map = await start();
  expect(isOld(map)).toEqual([true, true, false]);
  const old = [...map.entries()].filter(([key]) => key.startsWith('undated') && map.isOld(key));
  expect(old.length / 900).toBeCloseTo(1 / 3, 1);
  map.renew('found');
  map.set('missing', 1);
  expect(isOld(map)).toEqual([false, false, false]);
});
