import { expect, it, onTestFinished, vi } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import { HiddenCategoriesService } from '#features/catalogue';
import { type Provider, startProvider } from '#local-services/provider/index.ts';
import { demoPlaylist } from '#local-services/testing.ts';
import { withoutName } from '#text/hidden_ids.ts';
import { openDemoAccount, renderSignedIn, restartApp } from './testing/render_signed_in.tsx';

const SMALL = { embedded: { provider: { entries: 1500 } } };
type Type = 'XTREAM' | 'MAC_PORTAL';
type Device = Pick<Awaited<ReturnType<typeof renderSignedIn>>, 'services'>;

const listsOf = ({ services: { liveTv, films, series } }: Device) => [liveTv, films, series];
const refresh = (device: Device) =>
  Promise.all(listsOf(device).map((list) => list.loadItems({ force: true })));

/** The names of the categories that a device hides, whatever their numbers are. */
const hiddenIn = (device: Device) =>
  listsOf(device).map((list) => {
    const shown = new Set(list.visibleCategories());
    return list.categories.filter((category) => !shown.has(category)).map(({ name }) => name);
  });

/** Hides one category of each list. On a portal, those were opened before. */
async function hideSome(device: Device, place: number) {
  const { hiddenCategories, films, series } = device.services;
  for (const [at, kind] of (['live', 'movies', 'series'] as const).entries()) {
    const { id } = listsOf(device)[at]!.categories.at(place)!;
    for (const list of [films, series]) if (list === listsOf(device)[at]) await list.loadCategoryPage(id);
    await hiddenCategories.setCategoriesHidden(kind, [id], true);
  }
}

/** The titles and channels that stand in hidden categories only. */
function hiddenTitlesIn(device: Device) {
  const lists = listsOf(device).map((list) => {
    const visible = new Set(list.visibleItems().map(({ name }) => name));
    return list.items.flatMap(({ name }) => (visible.has(name) ? [] : name));
  });
  expect(lists.map(({ length }) => length > 0)).toEqual([true, true, true]);
  return lists;
}

/** Collects what a device shows of them from now on. */
function watchFor(device: Device, hidden: ReturnType<typeof hiddenTitlesIn>) {
  const appeared = new Set<string>();
  for (const [at, list] of listsOf(device).entries()) {
    const names = new Set(hidden[at]);
    const look = () => {
      for (const { name } of list.visibleItems()) if (names.has(name)) appeared.add(name);
    };
    look();
    list.subscribe(look);
  }
  return appeared;
}

/** Opens categories, whose pages a portal sends by the present numbers. */
async function browse({ services: { films, series } }: Device) {
  const open = async (list: typeof films | typeof series) => {
    for (const { id } of list.visibleCategories().slice(0, 10)) await list.loadCategoryPage(id);
  };
  await Promise.all([open(films), open(series)]);
}

/** Lets all devices talk to a backend that knows only numbers. */
function dropNames() {
  const { fetchHiddenCategories } = HiddenCategoriesService.prototype;
  const hear = vi.spyOn(HiddenCategoriesService.prototype, 'fetchHiddenCategories');
  const send = vi.spyOn(HiddenCategoriesService.prototype, 'uploadHiddenCategories');
  type Sent = Awaited<ReturnType<typeof fetchHiddenCategories>>;
  const bare = ({ numbers }: Sent['live']) => ({ numbers, hidden: Array.from(numbers, withoutName) });
  hear.mockImplementation(async function (this: HiddenCategoriesService, scope) {
    const { live, movies, series } = await fetchHiddenCategories.call(this, scope);
    return { live: bare(live), movies: bare(movies), series: bare(series), takesNames: false };
  });
  onTestFinished(() => {
    // A strict one would refuse the numbers, too.
    expect(send.mock.calls.filter(([, , , names]) => names)).toEqual([]);
    hear.mockRestore();
    send.mockRestore();
  });
}

it.each<[Type, string, object, keepsNames?: boolean]>([
  ['XTREAM', '8 s late', { lateMs: 8000 }],
  ['MAC_PORTAL', '8 s late', { lateMs: 8000 }],
  ['XTREAM', 'not at all', { status: 503 }],
  ['MAC_PORTAL', 'not at all', { status: 503 }],
  ['MAC_PORTAL', 'not at all, with a backend that knows only numbers', { status: 503 }, false],
])(
  'shows nothing hidden when numbers are exchanged and the categories come late or never: %s, %s',
  async (type, _, storm, keepsNames = true) => {
    if (!keepsNames) dropNames();
    const device = await renderSignedIn(null, { demo: { type }, ...SMALL });
    const { services, embedded, weather } = device;
    await refresh(device);
    const ada = services.profiles.active!.id;
    const ben = (await services.profiles.createProfile('Ben'))!.id;
    for (const id of [ben, ada]) {
      await services.profiles.commitActiveProfile(id);
      await refresh(device);
      await hideSome(device, 9);
    }
    const [names, titles] = [hiddenIn(device), hiddenTitlesIn(device)];
    const appeared = watchFor(device, titles);

    embedded.provider.catalogue.renumber('exchange');
    for (const place of ['_categories', 'get_genres']) weather.on(place, storm);
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * MINUTE_MS });
    await Promise.all([refresh(device), browse(device)]);
    await services.profiles.commitActiveProfile(ben);
    await Promise.all([refresh(device), browse(device)]);
    expect([...appeared]).toEqual([]);

    const later = await restartApp(device);
    const appearedLater = watchFor(later, titles);
    await later.services.profiles.commitActiveProfile(ada);
    await Promise.all([refresh(later), browse(later)]);
    weather.clear();
    await refresh(later);
    await browse(later);
    expect(hiddenIn(later)).toEqual(names);
    expect([...appearedLater]).toEqual([]);
  },
);

it.each<[Type, keepsNames: boolean]>([
  ['XTREAM', true],
  ['XTREAM', false],
  ['MAC_PORTAL', true],
])(
  'hides the same on a phone that moves the playlist, a television on its home and one that was off: %s, with names: %s',
  async (type, keepsNames) => {
    if (!keepsNames) dropNames();
    const account = await openDemoAccount({ demo: { type }, ...SMALL });
    const phone = await renderSignedIn(null, { account });
    await refresh(phone);
    await hideSome(phone, 9);
    const [names, titles] = [hiddenIn(phone), hiddenTitlesIn(phone)];
    const television = await renderSignedIn(null, { account });
    const sleeping = await renderSignedIn(null, { account });
    for (const device of [television, sleeping]) {
      await refresh(device);
      expect(hiddenIn(device)).toEqual(names);
    }
    const watched = [watchFor(phone, titles), watchFor(television, titles)];

    const moveTo = async ({ address }: Pick<Provider, 'address'>, hasTitles = true) => {
      const { playlists } = phone.services;
      const { type: kind } = playlists.activePlaylist!;
      const next = { ...demoPlaylist(address, { type }), type: kind! };
      await playlists.updatePlaylist(
        account.playlistId,
        next as Parameters<typeof playlists.updatePlaylist>[1],
      );
      const isThere = ({ services }: Device) =>
        expect([
          services.playlists.activePlaylist?.url.startsWith(address),
          ...listsOf({ services }).map(({ isLoaded }) => isLoaded),
          services.films.items.length > 0,
        ]).toEqual([true, true, true, true, hasTitles]);
      await vi.waitFor(() => isThere(phone));
      await television.services.lifeCycles.refreshOld();
      await vi.waitFor(() => isThere(television));
    };
    const other = await startProvider(SMALL.embedded.provider);
    const withoutTitles = await startProvider({ troubles: { hasNoTitles: true } });
    onTestFinished(async () => void (await Promise.all([other.close(), withoutTitles.close()])));
    other.catalogue.renumber('exchange');
    await moveTo(other);
    await vi.waitFor(() => expect([phone, television].map(hiddenIn)).toEqual([names, names]));
    const woken = await restartApp(sleeping);
    watched.push(watchFor(woken, titles));
    await woken.services.appStart.decide();
    await refresh(woken);
    expect(hiddenIn(woken)).toEqual(names);

    // For a day it leads to a list without them.
    await moveTo(withoutTitles, false);
    await moveTo(other);
    for (const device of [phone, television, woken]) {
      await device.services.hiddenCategories.loadHiddenCategories({ force: true });
      await refresh(device);
      expect(hiddenIn(device)).toEqual(names);
    }
    expect(watched.flatMap((appeared) => [...appeared])).toEqual([]);
  },
);
