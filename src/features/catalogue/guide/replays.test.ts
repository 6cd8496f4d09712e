import { expect, it } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { Failure } from '#platform/contract.ts';
import { GuideService, type GuideServiceParts } from './guide_service.ts';
import type { Programme } from './programme.ts';
import { Replays } from './replays.ts';

const programme = (title: string, hoursAgo: number): Programme => ({
  title,
  description: '',
  start: `2026-05-01 1${hoursAgo}:00:00`,
  startTime: new Date(Date.now() - hoursAgo * HOUR_MS),
  endTime: new Date(Date.now() - (hoursAgo - 1) * HOUR_MS),
});
const [film, news] = [programme('Film', 2), programme('News', 1)];

/** Of a channel with the streams 1 and 2, of which each answers this. */
const replaysOf = (
  answers: Record<number, Programme[] | null>,
  ended: Programme[] = [],
  archives: Partial<Record<number, { hasArchive: boolean }>> = {},
) =>
  new Replays({
    service: { fetchCatchupProgrammes: async (id) => answers[id]!, canReplay: true },
    guide: {
      requestEpg: async () => {},
      programmesForChannel: () => ended,
      archiveOf: (id) => (id === 3 ? 4 : null),
      isWithoutArchive: (id) => id === 5,
    },
    streamsOf: () => [1, 2].map((streamId) => ({ streamId, ...archives[streamId] })),
  });

it.each([
  ['its own', [news], null, [], [['News', undefined]]],
  [
    'those of the stream that keeps them',
    [],
    [news, film],
    [],
    [
      ['News', 2],
      ['Film', 2],
    ],
  ],
  ['that there are none, though the guide knows what has ended', [], [], [film], []],
  ['nothing, while one does not answer', [], null, [], undefined],
])('lists for a channel %s', async (_, first, second, ended, expected) => {
  const list = await replaysOf({ 1: first, 2: second }, ended).listFor(1);
  expect(list?.map(({ title, streamId }) => [title, streamId])).toEqual(expected);
});

it('believes what the list of channels says about the archive', async () => {
  const [kept, lost] = [{ hasArchive: true }, { hasArchive: false }];
  const first = replaysOf({ 1: [], 2: [news] }, [film], { 1: kept, 2: lost });
  expect(await first.listFor(1)).toMatchObject([{ title: 'Film' }]);
  expect(first.endedOf(1)).toMatchObject([{ title: 'Film' }]);
  const second = replaysOf({ 1: [news], 2: [] }, [film], { 1: lost, 2: kept });
  expect(second.endedOf(1)).toMatchObject([{ title: 'Film', streamId: 2 }]);
  const none = replaysOf({ 1: [news], 2: [news] }, [film], { 1: lost, 2: lost });
  expect([await none.listFor(1), none.endedOf(1), await none.find(1, film)]).toEqual([[], [], null]);
  expect([first, none, replaysOf({})].map((replays) => replays.hasArchive(1))).toEqual([true, false, null]);
  // Where it says nothing, what was found when somebody asked counts.
  expect([3, 5].map((id) => replaysOf({}).hasArchive(id))).toEqual([true, false]);
});

it('asks for a programme of the guide where it is kept, also when it is older than the list', async () => {
  const replays = replaysOf({ 1: [], 2: [news] });
  expect(await replays.find(1, news)).toMatchObject({
    title: 'News',
    start: '2026-05-01:11-00',
    streamId: 2,
  });
  expect(await replays.find(1, film)).toMatchObject({ title: 'Film', streamId: 2 });
  expect(await replays.find(1, { ...film, endTime: null })).toBe(null);
  // The guide has asked before.
  expect(await replays.find(3, film)).toMatchObject({ title: 'Film', streamId: 4 });
});

it.each([
  // provider's response, backend's response, expected result
  [[], 'fails', []],
  ['fails', [], null],
  ['fails', 'fails', null],
  ['is unknown', [], []],
  ['is unknown', 'fails', null],
])('the provider: %j, the backend: %j', async (provider, backend, told) => {
  const answer = async (kind: unknown) => {
    if (kind === 'fails') throw new Failure('unreachable');
    return kind;
  };
  const past = async () => {
    const programs = await answer(backend);
    return { status: 200, json: () => ({ success: true, data: { programs } }) };
  };
  const guide = provider === 'is unknown' ? undefined : { getSimpleDataTable: () => answer(provider) };
  const service = new GuideService({
    activeProvider: { client: { guide } },
    http: { get: past },
  } as unknown as GuideServiceParts);
  expect(await service.fetchCatchupProgrammes(1)).toEqual(told);
});
