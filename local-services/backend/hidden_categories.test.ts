/*
 * Checks through the running services that a call which sends category numbers alone replaces the
 * hidden numbers and leaves the names from an earlier call in place. It writes twice for playlist
 * 1, first with names and then without, and reads the result back.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { openTestAccount } from '../testing.ts';

it('keeps the names of hidden categories when a device that knows only numbers changes these', async () => {
  const services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const { id } = (await call('GET /profiles/active')).data as { id: string };
  const get = async () => (await call(`GET /profiles/${id}/hidden-categories?playlistId=1`)).data;
  const put = (body: object) =>
    call(`PUT /profiles/${id}/hidden-categories`, { playlistId: '1', kind: 'live', ...body });
  const nothing = { live: [], movies: [], series: [] };
  expect(await get()).toEqual({ ...nothing, names: {} });
  // The repeated '5' and the number 6 must vanish from `ids`, the blank name must become null, and
  // the entry that is no object must be dropped.
  const names = [{ name: 'Horror', renamed: 'Terror', ids: ['5', 6, '5'] }, { name: ' ', ids: ['7'] }, 'odd'];
  await put({ categoryIds: ['5', '7'], names });
  await put({ categoryIds: ['5', '9'] });
  const categories = [
    { name: 'Horror', renamed: 'Terror', ids: ['5'] },
    { name: null, ids: ['7'] },
  ];
  expect(await get()).toEqual({
    ...nothing,
    live: ['5', '9'],
    names: { live: { categories, categoryIds: ['5', '7'] } },
  });
});
