import { expect, it, onTestFinished, vi } from 'vitest';
import { startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { openTestAccount } from '../testing.ts';
import type { Profile } from './household.ts';

it('keeps the languages chosen for titles apart from the profiles, and those that earlier versions have noted there', async () => {
  const store = new MemoryStore();
  const services = await startServices({ store });
  onTestFinished(() => services.close());
  const { call, userId } = await openTestAccount(services, 'ada@example.org');
  for (const name of ['Bea', 'Cleo', 'Dora']) await call('POST /profiles', { name });
  const key = `user/${userId}/profiles`;
  const french = { audioLang: 'fr' };
  const addOld = (title: string) => {
    const rows = store.get(key) as Profile[];
    return store.put(
      key,
      rows.map((row) => ({ ...row, trackPreferences: { ...row.trackPreferences, [title]: french } })),
    );
  };
  const choices = async () =>
    (await call('GET /profiles')).data.map((profile: Profile) => Object.keys(profile.trackPreferences));
  await addOld('heat');
  const [, bea] = store.get(key) as Profile[];
  const choose = (trackPreferences: object) => call(`PUT /profiles/${bea!.id}`, { trackPreferences });

  expect(await choices()).toEqual([['heat'], ['heat'], ['heat'], ['heat']]);
  expect(Object.keys((await choose({ dune: french })).data.trackPreferences)).toEqual(['heat', 'dune']);
  expect(await choices()).toEqual([['heat'], ['heat', 'dune'], ['heat'], ['heat']]);
  await addOld('alien');
  await choose({ heat: {} });
  expect(await choices()).toEqual([
    ['heat', 'alien'],
    ['dune', 'alien'],
    ['heat', 'alien'],
    ['heat', 'alien'],
  ]);

  const put = vi.spyOn(store, 'put');
  await choose({ ronin: french });
  expect(put.mock.calls.map(([name]) => name)).toEqual([`user/${userId}/profile/${bea!.id}/tracks`]);
  await call(`DELETE /profiles/${bea!.id}`);
  expect([...store.keys()].filter((name) => name.includes(bea!.id))).toEqual([]);
});
