import { beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { seriesDetailFromJson } from '#provider/catalogue/series_detail.ts';
import type { KeptNumber } from '../stores/moved_numbers.ts';
import { EpisodeLists } from './episode_lists.ts';

const DAY = 86_400_000;
beforeEach(() => void vi.useFakeTimers({ now: DAY }));

function open(disk = new Map<string, Uint8Array>(), moved = new Map<number, number | null>()) {
  const asked: KeptNumber[] = [];
  const lists = new Map<number, number[]>();
  const client = {
    generation: 1,
    seriesDetail: async (seriesId: number) => {
      const episodes = lists
        .get(seriesId)
        ?.map((episodeNum) => ({ id: seriesId * 100 + episodeNum, episodeNum }));
      return episodes ? seriesDetailFromJson({ episodes: { 1: episodes } }) : null;
    },
  };
  const activeProvider = { client, current: { playlistId: 'home' } };
  const files = {
    read: async (path: string) => disk.get(path) ?? Promise.reject(new Failure('no-file')),
    write: async (path: string, bytes: Uint8Array) => void disk.set(path, bytes),
    delete: async (path: string) => void disk.delete(path),
  };
  const episodeLists = new EpisodeLists({
    activeProvider: activeProvider as never,
    files: files as unknown as Files,
    dateOf: (seriesId) => `date of ${seriesId}`,
    keptNumber: (id) => ({ id, name: `Series ${id}` }),
    moved: async (kept) => {
      asked.push(...kept);
      return moved;
    },
    lastAnnounced: (_, seriesId) => (seriesId === 8 ? { season: 1, episodeNum: 2 } : null),
    watchedIds: () => new Set([1]),
  });
  const read = (seriesId: number, ...numbers: number[]) => {
    lists.set(seriesId, numbers);
    return episodeLists.read(seriesId);
  };
  /** The numbers of the episodes, and on which day those arrived that were not there at first. */
  const known = (...ids: number[]) =>
    episodeLists
      .of(ids)
      .episodes.map(({ episodeNum, arrivedAt }) => (arrivedAt ? [episodeNum, arrivedAt / DAY] : episodeNum));
  return { episodeLists, lists, read, known, disk, activeProvider, asked };
}

it('knows when an episode arrived, also after a failure, a gap and a restart', async () => {
  const { episodeLists, lists, read, known, disk } = open();
  await read(7, 1, 2);
  vi.setSystemTime(2 * DAY);
  await read(7, 1, 2, 3);
  const whole = [1, 2, [3, 2]];
  expect(known(7)).toEqual(whole);

  vi.setSystemTime(3 * DAY);
  lists.delete(7);
  await episodeLists.read(7);
  await read(7);
  expect(known(7)).toEqual(whole);
  await read(7, 1);
  expect([known(7), episodeLists.of([7])]).toMatchObject([
    [1],
    { last: { episodeNum: 3 }, lastAtFirst: { episodeNum: 2 } },
  ]);
  await vi.advanceTimersByTimeAsync(2000);
  const next = open(disk);
  await next.episodeLists.load();
  expect([7, 8].map((id) => next.episodeLists.readDateOf(id))).toEqual(['date of 7', undefined]);
  await next.read(7, 1, 2, 3);
  expect(next.known(7)).toEqual(whole);

  await next.episodeLists.forgetPlaylist('home');
  expect([next.known(7), disk.size]).toEqual([[], 0]);
});

it('asks the provider once for all who want the same series at the same time', async () => {
  const { episodeLists, read, activeProvider } = open();
  const asked = vi.spyOn(activeProvider.client, 'seriesDetail');
  const [one, other] = await Promise.all([read(7, 1), episodeLists.read(7), read(8, 1)]);
  expect(other).toBe(one);
  expect(asked.mock.calls).toEqual([[7], [8]]);
});

it('keeps the episodes of a series whose number the provider has exchanged, at once and after a restart', async () => {
  const { episodeLists, read, known, disk } = open();
  for (const id of [7, 8, 9]) await read(id, 1);
  vi.setSystemTime(2 * DAY);
  await read(7, 1, 2);
  episodeLists.noteCheck(8);
  episodeLists.follow(
    new Map([
      [7, 8],
      [8, 7],
      [9, null],
    ]),
  );
  // Until it is read again, the search takes it for a series that was never read.
  expect([known(8), episodeLists.readDateOf(8), episodeLists.checkedAt(8), known(9)]).toEqual([
    [],
    undefined,
    0,
    [],
  ]);
  await vi.advanceTimersByTimeAsync(2000);

  vi.setSystemTime(3 * DAY);
  const next = open(disk, new Map([[8, 70]]));
  await next.episodeLists.load();
  expect(next.asked).toMatchObject([
    { id: 7, name: 'Series 8' },
    { id: 8, name: 'Series 7' },
  ]);
  expect([8, 70].map((id) => next.episodeLists.readDateOf(id))).toEqual([undefined, undefined]);
  await next.read(70, 1, 2, 3);
  expect(next.known(70)).toEqual([1, [2, 2], [3, 3]]);
});

it('joins the versions of a series, and takes no episode for new because another version has it late', async () => {
  const { read, known } = open();
  await read(7, 1, 2);
  vi.setSystemTime(2 * DAY);
  await read(9, 1, 2, 3);
  await read(7, 1, 2, 4);
  vi.setSystemTime(3 * DAY);
  await read(9, 1, 2, 3, 4);
  expect(known(7, 9)).toEqual([1, 2, 3, [4, 2]]);
  // The viewer has been told of two episodes before.
  await read(8, 1, 2, 3);
  expect(known(8)).toEqual([1, 2, [3, 3]]);
});

it('keeps 300 series, those that are watched longest, and none of another login', async () => {
  const { episodeLists, read, known, activeProvider } = open();
  for (let id = 1; id <= 301; id++) await read(id, 1);
  expect([1, 2, 3, 301].map((id) => known(id).length)).toEqual([1, 0, 1, 1]);
  const late = read(2, 1);
  activeProvider.client.generation++;
  await late;
  expect(episodeLists.of([2]).episodes).toEqual([]);
});
