/*
 * Prepares an account on a MemoryStore, makes its put and remove fail, and then calls the GET
 * paths found in the sources of src/api. The session must go on refreshing meanwhile, and again
 * after a restart on the same store. The order matters: account, playlist and validation come
 * first, while the store still accepts writes.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, expect, it, vi } from 'vitest';
import { DAY_MS } from '../durations.ts';
import { startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { addTestPlaylist, backendCaller, demoPlaylist, openTestAccount } from '../testing.ts';

afterEach(() => void vi.restoreAllMocks());

const API = new URL('../../src/api/', import.meta.url);
/** The paths of all calls that only read. */
const READ_PATHS = readdirSync(API).flatMap((name) =>
  [...readFileSync(new URL(name, API), 'utf8').matchAll(/'GET (\/[^']+)'/g)].map(([, path]) => path!),
);

it('answers who only reads, and keeps the device signed in, while the disk is full', async () => {
  const store = new MemoryStore();
  let services = await startServices({ store, provider: { entries: 600 } });
  const { client, call } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.settings.KORVELLO_DEMO_ADDRESS));
  await call(`POST /playlists/${id}/validate`);
  const profileId = (await call('GET /profiles/active')).data.id;
  // The profile's id has to go in first, or else the playlist's would take its place. Parameters
  // left over become 1.
  const fill = (path: string) =>
    path
      .replace(/^\/profiles\/:id/, `/profiles/${profileId}`)
      .replace(':id', id)
      .replace(/:\w+/g, '1');

  vi.spyOn(console, 'error').mockReturnValue();
  const writes = [vi.spyOn(store, 'put'), vi.spyOn(store, 'remove')];
  for (const write of writes) write.mockRejectedValue(new Error('ENOSPC'));
  const now = Date.now();
  // The clock stands still a day ahead from here on, so whatever is measured with Date.now has
  // aged by that much.
  vi.spyOn(Date, 'now').mockReturnValue(now + DAY_MS);
  for (const _ of [1, 2, 3]) expect((await client.auth.refreshSession()).error).toBeNull();
  const { data } = await client.auth.getSession();
  const read = backendCaller(services, data.session!.access_token);
  // Collected rather than asserted one by one, so that a single run names each failing path. A
  // status below 500 passes.
  const failed: string[] = [];
  for (const path of READ_PATHS) {
    const { status } = await read(`GET ${fill(path)}?playlistId=${id}`);
    if (status >= 500) failed.push(`${path}: ${status}`);
  }
  // Without this, a pattern that found no paths would let the test pass.
  expect(READ_PATHS.length).toBeGreaterThan(80);
  expect(failed).toEqual([]);

  for (const write of writes) write.mockRestore();
  await services.close();
  services = await startServices({ store, provider: { entries: 600 } });
  expect((await client.auth.refreshSession()).error).toBeNull();
  await services.close();
});
