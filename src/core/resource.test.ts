/*
 * Runs a `Resource` against requests that the tests settle by hand and a cache held in a plain
 * `Map`, so each test fixes the order of answers and scope changes. The tests check what `state`
 * shows between the steps, and which value survives when a request is replaced, fails or outlives
 * its scope.
 */
import { expect, it, vi } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { Failure } from '#platform/contract.ts';
import { Resource } from './resource.ts';
import { storedInCache } from './storage/stored_in_cache.ts';

function setUp() {
  // Age is plain data here, so a test makes a copy old by editing its entry and needs no fake
  // clock.
  const box = new Map<string, { data: unknown; ageMs: number; isOutdated: boolean }>();
  const requests: { resolve(value: string[]): void; reject(error: unknown): void }[] = [];
  const viewer = { profile: 'ann' };
  const resource = new Resource<string[]>({
    scope: () => viewer.profile,
    // Ignores the abort signal, so a cancelled request can still answer late.
    fetch: () => new Promise((resolve, reject) => requests.push({ resolve, reject })),
    maxAgeMs: HOUR_MS,
    stored: storedInCache(
      {
        readCachedWithAge: async (key) => box.get(key) ?? null,
        setCached: async (key, data) => void box.set(key, { data, ageMs: 0, isOutdated: false }),
      },
      'explorer',
      { read: (json) => json as string[] },
    ),
  });
  // A first `load()` reads the stored copy before it calls `fetch`, so its request does not exist
  // yet when `load()` returns.
  const request = (index: number) => vi.waitUntil(() => requests[index], { interval: 1 });
  return { box, requests, request, viewer, resource };
}

it.each([[{ ageMs: 2 * HOUR_MS }], [{ isOutdated: true }]])(
  'shares a request, trusts a fresh copy, and shows one with %o while its refresh runs or fails',
  async (outdated) => {
    const { resource, request, requests, box } = setUp();
    const loads = [resource.load(), resource.load()];
    expect(resource.state.kind).toBe('loading');
    (await request(0)).resolve(['a']);
    await Promise.all(loads);
    resource.reset();
    await resource.load();
    expect([resource.value, requests.length]).toEqual([['a'], 1]);

    // Either case alone must cause a request: two hours exceed the limit of one, and the flag
    // counts although the age is still 0.
    Object.assign(box.get('cache_explorer')!, outdated);
    resource.reset();
    const load = resource.load();
    const second = await request(1);
    expect(resource.state).toMatchObject({ value: ['a'], isRefreshing: true });
    second.reject(new Failure('unreachable'));
    await load;
    expect(resource.state).toMatchObject({
      value: ['a'],
      isRefreshing: false,
      failure: { code: 'unreachable' },
    });
  },
);

it('gives another scope neither the value, nor the stored copy, nor a late response', async () => {
  const { resource, request, viewer, box } = setUp();
  const first = resource.load();
  (await request(0)).resolve(['of ann']);
  await first;
  const late = resource.refresh();
  viewer.profile = 'bob';
  expect(resource.value).toBeUndefined();
  (await request(1)).resolve(['late']);
  await late;
  expect(JSON.stringify([...box])).not.toContain('late');

  const load = resource.load();
  (await request(2)).reject(new Failure('timeout'));
  await load;
  // Had ann's stored copy been shown to bob, this failure would have left the state `ready` with
  // `failure` set.
  expect(resource.state).toMatchObject({ kind: 'failed', failure: { code: 'timeout' } });
});

it('keeps the newest response, with the changes made while it was under way', async () => {
  const { resource, request } = setUp();
  const replaced = resource.load();
  const first = await request(0);
  void resource.refresh();
  // Nothing is ready yet, so the change only waits in the queue. The dropped first response leaves
  // it there, and it is then applied to `['new']`.
  resource.update((list) => [...new Set([...list, 'added'])]);
  first.resolve(['old']);
  (await request(1)).resolve(['new']);
  await replaced;
  expect(resource.value).toEqual(['new', 'added']);
});
