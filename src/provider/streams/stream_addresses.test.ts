import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import type { ProviderClient } from '../provider_client.ts';
import type { ProviderWork } from '../provider_work.ts';
import { XtreamClient } from '../xtream/xtream_client.ts';
import { xtreamCredentials } from '../xtream/xtream_credentials.ts';
import { StreamAddresses, type StreamAddressesOptions } from './stream_addresses.ts';

const xtream = new XtreamClient({ platform: {} as Platform, work: {} as ProviderWork });
xtream.setCredentials(xtreamCredentials('tv.example/', 'a b', 'p/#', 'ts'));

/** A client without catch-up. */
function clientOf(linksExpire: boolean, address: string | null) {
  const answer = async () => address;
  const streams = { liveStreamUrl: answer, filmStreamUrl: answer, episodeStreamUrl: answer };
  return { ...streams, linksExpire, hasExactAddresses: true } as unknown as ProviderClient;
}

const login = 'a%20b/p%2F%23';
const catchUp = 'backend/5/60/2026-05-01:20-00';
it.each([
  {
    source: 'an Xtream account',
    client: xtream,
    expected: [
      `http://tv.example/live/${login}/5.ts`,
      `http://tv.example/timeshift/${login}/60/2026-05-01:20-00/5.ts`,
      `http://tv.example/movie/${login}/5.mkv`,
      `http://tv.example/series/${login}/5.mkv`,
    ],
  },
  { source: 'a list of addresses', client: clientOf(false, 'own'), expected: ['own', catchUp, 'own', 'own'] },
  {
    source: 'the backend for what a list lacks',
    client: clientOf(false, null),
    expected: ['backend/5', catchUp, 'backend/5.mkv', null],
  },
  { source: 'a portal', client: clientOf(true, 'own'), expected: ['own', null, 'own', 'own'] },
  {
    source: 'nobody else for what a portal lacks',
    client: clientOf(true, null),
    expected: [null, null, null, null],
  },
  {
    source: 'the backend when the device has no client',
    client: null,
    expected: ['backend/5', catchUp, 'backend/5.mkv', null],
  },
])('gets the address of a stream from $source', async ({ client, expected }) => {
  const addresses = new StreamAddresses({
    client: () => client,
    backend: {
      liveStreamUrl: async (id) => `backend/${id}`,
      timeshiftUrl: async (id, minutes, start) => `backend/${id}/${minutes}/${start}`,
      filmStreamUrl: async (id, extension) => `backend/${id}.${extension}`,
      episodeStreamUrl: () => Promise.reject(new Failure('timeout')),
    },
    keepLiveFormat: () => {},
    containers: {
      guess: (address) => `${address}?guessed`,
      probe: async (address) => `${address}?probed`,
    },
  });
  expect([
    await addresses.resolveLiveStreamUrl(5),
    await addresses.fetchTimeshiftUrl(5, 60, '2026-05-01:20-00'),
    await addresses.resolveFilmStreamUrl(5, 'mkv'),
    await addresses.resolveEpisodeStreamUrl(5, 'mkv'),
  ]).toEqual(expected);
  const isExact = client?.hasExactAddresses;
  expect([addresses.probable('file'), await addresses.check('file')]).toEqual(
    isExact ? ['file', 'file'] : ['file?guessed', 'file?probed'],
  );
});

it.each([
  [`http://tv.example/live/${login}/5.m3u8`, ['ts', 'short']],
  [`http://tv.example/${login}/5`, ['m3u8', 'ts']],
  ['http://other.example/live/a/b/5.m3u8', []],
])('knows the other formats of %s', (address, formats) => {
  const keepLiveFormat = vi.fn();
  const addresses = new StreamAddresses({
    client: () => xtream,
    keepLiveFormat,
  } as unknown as StreamAddressesOptions);
  for (const other of addresses.otherLiveFormats(address)) {
    expect(addresses.otherLiveFormats(other.address).map((each) => each.address)).toContain(address);
    other.keep();
  }
  expect(keepLiveFormat.mock.calls.flat()).toEqual(formats);
});

it('opens replays at the place where one has played', async () => {
  const addresses = new StreamAddresses({ client: () => xtream } as unknown as StreamAddressesOptions);
  const find = () => addresses.fetchTimeshiftUrl(5, 60, '2026-05-01:20-00');
  const first = (await find())!;
  const [script] = addresses.otherLiveFormats(first);
  expect(script!.address).toBe(
    'http://tv.example/streaming/timeshift.php?username=a+b&password=p%2F%23&stream=5&start=2026-05-01%3A20-00&duration=60',
  );
  script!.keep();
  expect(await find()).toBe(script!.address);
  const [back] = addresses.otherLiveFormats(script!.address);
  expect(back!.address).toBe(first);
  back!.keep();
  expect(await find()).toBe(first);
});

it('opens a replay of a list that does not encode its login', async () => {
  const first = 'http://tv.example/timeshift/a/50%off/60/2026-05-01:20-00/5.ts';
  const client = { timeshiftUrl: async () => first };
  const addresses = new StreamAddresses({ client: () => client } as unknown as StreamAddressesOptions);
  expect(await addresses.fetchTimeshiftUrl(5, 60, '2026-05-01:20-00')).toBe(first);
  const [script] = addresses.otherLiveFormats(first);
  expect(new URL(script!.address).searchParams.get('password')).toBe('50%off');
});
