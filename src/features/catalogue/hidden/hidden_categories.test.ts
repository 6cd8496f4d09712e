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
