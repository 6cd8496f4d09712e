import { expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { type HiddenCategories, type HiddenCategoryKind, NOTHING_HIDDEN } from './hidden_categories.ts';
import type { HiddenScope } from './hidden_categories_service.ts';
import { HiddenCategoriesStore } from './hidden_categories_store.ts';

/** A backend that keeps the sets of each profile and playlist, and answers when the test lets it. */
async function openHidden() {
  let platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const kept = new Map<string, HiddenCategories>();
  const keyOf = ({ profileId, playlistId }: HiddenScope) => `${profileId}/${playlistId}`;
  const viewer = { profileId: 'ada' as string | null };
  let gate = Promise.resolve();
  const service = {
    fetchHiddenCategories: vi.fn(async (scope: HiddenScope) => kept.get(keyOf(scope)) ?? NOTHING_HIDDEN),
    uploadHiddenCategories: vi.fn(
      async (scope: HiddenScope, kind: HiddenCategoryKind, ids: ReadonlySet<string>) => {
        await gate;
        const hidden = { ...(kept.get(keyOf(scope)) ?? NOTHING_HIDDEN), [kind]: ids };
        kept.set(keyOf(scope), hidden);
        return hidden;
      },
    ),
  };
  const start = async () => {
    const { preferences } = platform;
    const currentProfileId = () => viewer.profileId;
    const hidden = new HiddenCategoriesStore({ service, preferences, currentProfileId });
    await hidden.setHiddenCategoriesPlaylist('home');
    return hidden;
  };
  const restart = async () => {
    await platform.stop();
    platform = await createTestPlatform({ data: platform.data });
    return start();
  };
  const hidden = await start();
  const stop = () => {
    let goOn = () => {};
    gate = new Promise((resolve) => {
      goOn = resolve;
    });
    return () => goOn();
  };
  const store = (key: string, value: string[]) => platform.preferences.set(`hidden_categories.${key}`, value);
  return { hidden, service, viewer, kept, stop, restart, store, live: () => [...hidden.current.live].sort() };
}

it('shows a merged category whole when it was hidden in part', async () => {
  const { hidden, live } = await openHidden();
  await hidden.setCategoriesHidden('live', ['3'], true);
  await hidden.toggleHiddenCategories('live', '3, 9,');
  expect(live()).toEqual([]);
  await hidden.toggleHiddenCategories('live', '3, 9,');
  expect(live()).toEqual(['3', '9']);
});

it('hides the parts of a group that was one category, once all groups that name them were hidden', async () => {
  const { hidden, kept, live } = await openHidden();
  const part = (category_id: string, ...group_ids: string[]) => ({
    category_id,
    category_name: category_id,
    ...(group_ids.length > 0 && { group_ids }),
  });
  const categories = [
    part('Kids', 'Kids', 'Animation;Kids'),
    part('Animation', 'Animation;Kids'),
    part('News'),
  ];
  kept.set('ada/home', { live: new Set(['Animation;Kids', 'News']), movies: new Set(), series: new Set() });
  await hidden.setHiddenCategoriesPlaylist('holiday');
  const loaded = hidden.setHiddenCategoriesPlaylist('home');
  hidden.divideGroups('channel', categories);
  await loaded;
  expect(live()).toEqual(['Animation', 'News']);
  await vi.waitFor(() => expect(kept.get('ada/home')?.live).toEqual(new Set(['Animation', 'News'])));
  // What the viewer does later stays.
  await hidden.setCategoriesHidden('live', ['Animation'], false);
  hidden.divideGroups('channel', categories);
  expect(live()).toEqual(['News']);
});

it('ends with the last of several quick changes', async () => {
  const { hidden, service, kept, stop, live } = await openHidden();
  const goOn = stop();
  const changes = ['1', '2', '3'].map((id) => hidden.setCategoriesHidden('live', [id], true));
  expect(live()).toEqual(['1', '2', '3']);
  goOn();
  await Promise.all(changes);
  expect(live()).toEqual(['1', '2', '3']);
  expect(kept.get('ada/home')?.live.size).toBe(3);
  expect(service.uploadHiddenCategories.mock.calls.length).toBeLessThan(3);
});

it('sends a change for the profile and playlist that it was made in, and shows it nowhere else', async () => {
  const { hidden, viewer, kept, stop, live } = await openHidden();
  const goOn = stop();
  const changes = [
    hidden.setCategoriesHidden('live', ['1'], true),
    hidden.setCategoriesHidden('movies', ['5'], true),
  ];
  await hidden.setHiddenCategoriesPlaylist('holiday');
  viewer.profileId = 'ben';
  await hidden.loadHiddenCategories();
  goOn();
  await Promise.all(changes);
  expect([live(), hidden.hiddenCategoryCount('movies')]).toEqual([[], 0]);
  expect([...kept.keys()]).toEqual(['ada/home']);
  expect(kept.get('ada/home')).toMatchObject({ live: new Set(['1']), movies: new Set(['5']) });

  viewer.profileId = 'ada';
  const load = hidden.setHiddenCategoriesPlaylist('home');
  expect(live()).toEqual(['1']);
  await load;
  expect(live()).toEqual(['1']);
});

it('adds to what another device has hidden since, also after an outage and a restart', async () => {
  const { hidden, service, kept, restart, live } = await openHidden();
  await hidden.setCategoriesHidden('live', ['1', '2'], true);
  const hideElsewhere = (...ids: string[]) =>
    kept.set('ada/home', { ...kept.get('ada/home')!, live: new Set(ids) });
  hideElsewhere('1', '2', '3');
  await hidden.setCategoriesHidden('live', ['2'], false);
  expect(live()).toEqual(['1', '3']);

  service.uploadHiddenCategories.mockRejectedValueOnce(new Failure('unreachable'));
  await hidden.setCategoriesHidden('live', ['1'], false);
  hideElsewhere('1', '3', '4');
  expect((await restart()).current.live).toEqual(new Set(['3', '4']));
  expect(kept.get('ada/home')?.live).toEqual(new Set(['3', '4']));
});

it('shows what was hidden on another device once it is asked for again', async () => {
  const { hidden, kept, live } = await openHidden();
  await hidden.setCategoriesHidden('live', ['1'], true);
  kept.set('ada/home', { ...kept.get('ada/home')!, live: new Set(['1', '2']) });
  await hidden.loadHiddenCategories();
  expect(live()).toEqual(['1']);
  await hidden.loadHiddenCategories({ force: true });
  expect(live()).toEqual(['1', '2']);
});

it('goes back to what the backend holds when that refuses, and stays as it is when nobody answers', async () => {
  const { hidden, service, live } = await openHidden();
  service.uploadHiddenCategories.mockRejectedValue(new Failure('denied'));
  await hidden.setCategoriesHidden('live', ['1'], true);
  expect(live()).toEqual([]);
  service.fetchHiddenCategories.mockRejectedValue(new Failure('unreachable'));
  await hidden.setCategoriesHidden('live', ['1'], true);
  expect(live()).toEqual(['1']);
});

it('sends what was hidden while the backend was away, at the next start or return', async () => {
  const { hidden, service, kept, restart } = await openHidden();
  service.uploadHiddenCategories.mockRejectedValueOnce(new Failure('unreachable'));
  await hidden.setCategoriesHidden('live', ['1'], true);
  const restarted = await restart();
  expect(restarted.current.live).toEqual(new Set(['1']));
  expect(kept.get('ada/home')?.live).toEqual(new Set(['1']));

  service.uploadHiddenCategories.mockRejectedValueOnce(new Failure('timeout'));
  await restarted.setCategoriesHidden('live', ['1'], false);
  await restarted.loadHiddenCategories();
  expect(kept.get('ada/home')?.live).toEqual(new Set());
  service.uploadHiddenCategories.mockClear();
  await restart();
  expect(service.uploadHiddenCategories).not.toHaveBeenCalled();
});

it('sends what an earlier version had not sent', async () => {
  const { kept, restart, store } = await openHidden();
  await store('ada|home.live', ['5']);
  await store('ada|home.unsent', ['live']);
  await restart();
  expect(kept.get('ada/home')?.live).toEqual(new Set(['5']));
});

type Names = Readonly<Record<string, string>>;
const categoriesOf = (names: Names) => Object.entries(names).map(([id, name]) => ({ id, name }));

/** Devices of one account, each with what its provider lists. */
async function openDevices() {
  const first = await openHidden();
  const { service, viewer } = first;
  let names: Names = {};
  const shown = new Map<HiddenCategoriesStore, Names>();
  const read = (hidden: HiddenCategoriesStore) => {
    const former = categoriesOf(shown.get(hidden) ?? {});
    shown.set(hidden, names);
    const again = async () => read(hidden);
    const list = { categories: categoriesOf(names), former, requestedAt: performance.now() };
    hidden.followCategories('channel', { ...list, readAgain: () => void again() });
  };
  const start = async () => {
    const platform = await createTestPlatform();
    onTestFinished(() => platform.dispose());
    const hidden = new HiddenCategoriesStore({
      service,
      preferences: platform.preferences,
      currentProfileId: () => viewer.profileId,
    });
    await hidden.setHiddenCategoriesPlaylist('home');
    return hidden;
  };
  return { ...first, read, start, list: (next: Names) => (names = next) };
}
const idsIn = (hidden: HiddenCategoriesStore) => [...hidden.current.live].sort();

it.each<[string, Names, string[]]>([
  ['exchanges two numbers', { 5: 'Family', 7: 'Horror', 8: 'War', 9: 'News' }, ['7', '8']],
  ['moves them all by one', { 7: 'HORROR HD', 8: 'Family', 9: 'War', 10: 'News' }, ['7', '9']],
  ['gives one the number of another', { 8: 'Horror', 9: 'War', 5: 'News' }, ['8', '9']],
  ['takes one out and gives its number away', { 5: 'Family', 8: 'War', 9: 'News' }, ['8']],
  ['takes one out for a while', { 7: 'Family', 8: 'War', 9: 'News' }, ['5', '8']],
  ['renames one', { 5: 'Terror', 7: 'Family', 8: 'War', 9: 'News' }, ['5', '8']],
])('hides the same on two devices and in both profiles when the provider %s', async (_, next, expected) => {
  const { hidden, viewer, kept, read, start, list } = await openDevices();
  list({ 5: 'Horror', 7: 'Family', 8: 'War', 9: 'News' });
  read(hidden);
  for (const profileId of ['ben', 'ada']) {
    viewer.profileId = profileId;
    await hidden.loadHiddenCategories();
    await hidden.setCategoriesHidden('live', ['5', '8'], true);
  }
  const [late, later] = [await start(), await start()];
  read(late);
  read(later);

  list(next);
  read(hidden);
  expect(idsIn(hidden)).toEqual(expected);
  await vi.waitFor(() => expect([...kept.get('ada/home')!.live].sort()).toEqual(expected));
  // One hears of the new list first, the other one of the new numbers.
  read(late);
  await late.loadHiddenCategories({ force: true });
  await later.loadHiddenCategories({ force: true });
  read(later);
  await vi.waitFor(() => expect([late, later].map(idsIn)).toEqual([expected, expected]));
  read(late);
  read(later);
  expect([late, later].map(idsIn)).toEqual([expected, expected]);
  viewer.profileId = 'ben';
  await hidden.loadHiddenCategories();
  expect(idsIn(hidden)).toEqual(expected);
  expect([...kept.get('ada/home')!.live].sort()).toEqual(expected);
});

it('still hides the former numbers of a category, but not of one that another device has shown', async () => {
  const { hidden, kept, read, list } = await openDevices();
  const former = () => [...hidden.formerIds('live')];
  const setElsewhere = async (...ids: string[]) => {
    kept.set('ada/home', { ...kept.get('ada/home')!, live: new Set(ids) });
    await hidden.loadHiddenCategories({ force: true });
  };
  list({ 5: 'Horror', 7: 'Family' });
  read(hidden);
  await hidden.setCategoriesHidden('live', ['5'], true);
  list({ 5: 'Family', 7: 'Horror' });
  await setElsewhere('7');
  expect([idsIn(hidden), former()]).toEqual([['7'], ['5']]);
  hidden.forgetFormerIds('channel');
  await setElsewhere();
  expect([idsIn(hidden), former()]).toEqual([[], []]);
});

it('still hides the former numbers when it is closed before the new list has come', async () => {
  const { hidden, read, list, restart } = await openDevices();
  list({ 5: 'Horror', 7: 'Family' });
  read(hidden);
  await hidden.setCategoriesHidden('live', ['5'], true);
  list({ 5: 'Family', 7: 'Horror' });
  read(hidden);
  const restarted = await restart();
  expect([idsIn(restarted), restarted.formerIds('live')]).toEqual([['7'], new Set(['5'])]);
  restarted.forgetFormerIds('channel');
  expect((await restart()).formerIds('live').size).toBe(0);
});

it('goes by the names alone once the playlist leads to another provider', async () => {
  const { hidden, read, list } = await openDevices();
  list({ 5: 'Horror', 7: 'Family' });
  read(hidden);
  await hidden.setCategoriesHidden('live', ['5'], true);
  hidden.forgetNumbers('home');
  list({ 5: 'Cartoons', 31: 'Horror' });
  read(hidden);
  expect(idsIn(hidden)).toEqual(['31']);
});

it('lets lists wait for the first answer about a profile that is new on the device, for three seconds', async () => {
  const { hidden, service, viewer } = await openHidden();
  const answers: ((hidden: HiddenCategories) => void)[] = [];
  service.fetchHiddenCategories.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const isKnown = async () => {
    await new Promise(setImmediate);
    return Promise.race([hidden.whenKnown().then(() => true), Promise.resolve().then(() => false)]);
  };
  const switchTo = (profileId: string) => {
    viewer.profileId = profileId;
    void hidden.loadHiddenCategories();
    return isKnown();
  };
  expect(await switchTo('ben')).toBe(false);
  answers.at(-1)!(NOTHING_HIDDEN);
  expect(await isKnown()).toBe(true);
  // That it hides nothing is stored, too.
  expect([await switchTo('ada'), await switchTo('ben')]).toEqual([true, true]);
});
