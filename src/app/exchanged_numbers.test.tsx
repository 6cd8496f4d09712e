/*
 * Runs the application against a local provider that gives its numbers to other entries, and
 * checks that what belongs to an entry stays with it: hidden categories, programmes, places in
 * films and series, and audio delays. The tests set something up, call `renumber`, load the lists
 * again and compare. They compare by name or title key, since the numbers are what changes.
 * Devices opened with the same `account` share its data, which shows what one learns from another.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import type { HiddenCategoryKind } from '#features/catalogue';
import type { LaunchRequest } from '#features/launcher';
import { startProvider } from '#local-services/provider/index.ts';
import { demoPlaylist } from '#local-services/testing.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { openDemoAccount, renderSignedIn, restartApp } from './testing/render_signed_in.tsx';

const SMALL = { embedded: { provider: { entries: 1500 } } };
type PlaylistAddress = Parameters<Device['services']['playlists']['updatePlaylist']>[1];
type Device = Pick<Awaited<ReturnType<typeof renderSignedIn>>, 'services'>;

/**
 * The order is fixed, because `visibleIn` and `watchFor` match their results to the lists by
 * position.
 */
const listsOf = ({ services: { liveTv, films, series } }: Device) =>
  [
    ['live', liveTv],
    ['movies', films],
    ['series', series],
  ] as const;

/** The names of what a device hides and shows, whatever their numbers are. */
const namesIn = (device: Device) =>
  Object.fromEntries(
    listsOf(device).map(([kind, list]) => {
      // Categories are compared as objects, not by number, so this holds only while both lists
      // hand out the same records.
      const shown = new Set(list.visibleCategories());
      return [kind, list.categories.filter((category) => !shown.has(category)).map(({ name }) => name)];
    }),
  );

/**
 * Set once for each test, so that the programmes before and after an exchange are read for the
 * same moment.
 */
let soon: number;
beforeEach(() => {
  // Later than any clock of a test, or its second answer could lack a programme that the first still has.
  soon = Date.now() + 20 * MINUTE_MS;
});
/** What some channels show soon after the test begins. */
async function programmesOf({ services: { liveTv } }: Device) {
  // Sorting by name picks the same five channels before and after an exchange, while their stream
  // numbers are looked up afresh each time.
  const names = liveTv.channels.map(({ name }) => name).toSorted();
  const ids = names.slice(0, 5).map((name) => liveTv.channels.find((each) => each.name === name)!.streamId);
  await liveTv.requestEpg(ids);
  return ids.map((id) => {
    // A programme without an end does not count. Of the others, the first that ends after `soon`
    // is taken.
    const isOn = ({ endTime }: { endTime: Date | null }) => endTime !== null && endTime.getTime() > soon;
    return liveTv.programmesForChannel(id)?.find(isOn)?.title;
  });
}

const visibleIn = (device: Device) =>
  listsOf(device).map(([, list]) => new Set(list.visibleItems().map(({ name }) => name)));

/** Collects what a device shows from now on beside what is `visible` already. */
function watchFor(device: Device, visible: ReturnType<typeof visibleIn>) {
  // Filled at each notification and not just at the end, so a hidden item that shows for a moment
  // between two loads is caught too.
  const appeared = new Set<string>();
  for (const [at, [, list]] of listsOf(device).entries())
    list.subscribe(() => {
      for (const { name } of list.visibleItems()) if (!visible[at]!.has(name)) appeared.add(name);
    });
  return appeared;
}

/**
 * Categories and items of all three lists load side by side, so no test may count on one of them
 * arriving first.
 */
async function refresh(device: Device) {
  await Promise.all(
    listsOf(device).flatMap(([, list]) => [
      list.loadCategories({ force: true }),
      list.loadItems({ force: true }),
    ]),
  );
}

it.each(['XTREAM', 'MAC_PORTAL'] as const)(
  'hides the same categories and shows the right programmes after the provider has exchanged numbers: %s',
  async (type) => {
    // Both devices use this account, so the second has to learn from it what the first one hides.
    const account = await openDemoAccount({ demo: { type }, ...SMALL });
    const first = await renderSignedIn(null, { account });
    // With a second profile it would ask who is watching.
    const second = await renderSignedIn(null, { account });
    const { hiddenCategories, liveTv, profiles } = first.services;
    await refresh(first);
    const hide = (kind: HiddenCategoryKind, id: string) =>
      hiddenCategories.setCategoriesHidden(kind, [id], true);
    const profile = profiles.active!.id;
    const other = await profiles.createProfile('Ben');
    // The original profile comes last and so remains the active one. The other gets the same
    // hidden categories, which are looked at only after the exchange, at the end of the test.
    for (const id of [other!.id, profile]) {
      await profiles.commitActiveProfile(id);
      await refresh(first);
      for (const [kind, list] of listsOf(first)) await hide(kind, list.categories[1]!.id);
    }
    const hidden = namesIn(first);
    // One hidden category in each list. Without this check, the later comparisons would also pass
    // with nothing hidden at all.
    expect(Object.values(hidden).map(({ length }) => length)).toEqual([1, 1, 1]);
    await second.services.hiddenCategories.loadHiddenCategories({ force: true });
    await refresh(second);
    expect(namesIn(second)).toEqual(hidden);

    const { channels } = liveTv;
    const programmes = await programmesOf(first);
    // At least four of the five channels need a programme, or the comparison after the exchange
    // could match `undefined` with `undefined`.
    expect(programmes.filter(Boolean).length).toBeGreaterThan(3);

    const selected = () => liveTv.categories.find(({ id }) => id === liveTv.selectedCategoryId)?.name;
    await liveTv.selectLiveCategory(liveTv.visibleLiveCategories()[2]!.id);
    const opened = selected();

    // The second device has loaded its lists and hidden categories by now, so whatever appears
    // from here on comes from the exchange.
    const appeared = watchFor(second, visibleIn(second));
    account.embedded.provider.catalogue.renumber('exchange');
    await refresh(first);
    // The selection is kept by number but read by name here: the same category must still be open
    // under its new number.
    expect([opened, selected()]).toEqual([expect.any(String), opened]);
    expect(namesIn(first)).toEqual(hidden);
    // Proves that the exchange has reached the list: the channel of this name no longer has the
    // same record.
    expect(liveTv.channels.find(({ name }) => name === channels[0]!.name)).not.toEqual(channels[0]);
    expect(await programmesOf(first)).toEqual(programmes);
    // It hears of the new numbers before it has the new lists.
    await second.services.hiddenCategories.loadHiddenCategories({ force: true });
    await refresh(second);
    await vi.waitFor(() => expect(namesIn(second)).toEqual(hidden));
    expect([...appeared]).toEqual([]);
    // This profile was not active during the exchange, yet its hidden categories must have moved
    // to the new numbers as well.
    await profiles.commitActiveProfile(other!.id);
    await refresh(first);
    await vi.waitFor(() => expect(namesIn(first)).toEqual(hidden));
  },
);

it.each(['XTREAM', 'MAC_PORTAL'] as const)(
  'never shows what is hidden at a later start, nor when the playlist leads to another provider: %s',
  async (type) => {
    const device = await renderSignedIn(null, { demo: { type }, ...SMALL });
    const { embedded, playlistId } = device;
    await refresh(device);
    for (const [kind, list] of listsOf(device))
      await device.services.hiddenCategories.setCategoriesHidden(kind, [list.categories[1]!.id], true);
    const hidden = namesIn(device);
    const visible = visibleIn(device);
    const programmes = await programmesOf(device);

    embedded.provider.catalogue.renumber('exchange');
    // Only `Date` is replaced, so the clock jumps ahead while timers and requests go on in real
    // time.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * MINUTE_MS });
    const later = await restartApp(device);
    const { appStart, playlists, playlistSwitcher } = later.services;
    // Attached before `decide` runs, so that anything shown while the new lists are still on their
    // way counts too.
    const appeared = watchFor(later, visible);
    const showsNewLists = async (load: Promise<unknown>) => {
      // `load` is already under way when it is passed in. The arrays held at this point tell
      // later, by identity, whether each list has been replaced and not merely marked as loaded.
      const former = listsOf(later).map(([, { items }]) => items);
      await load;
      await vi.waitFor(() => {
        for (const [at, [, list]] of listsOf(later).entries())
          expect([list.isLoaded, list.items === former[at]]).toEqual([true, false]);
      });
      expect(namesIn(later)).toEqual(hidden);
    };
    await showsNewLists(appStart.decide());
    expect(await programmesOf(later)).toEqual(programmes);

    // `renumber` is not called on this second server, so moving the playlist there changes the
    // numbers once more while the names stay.
    const other = await startProvider(SMALL.embedded.provider);
    onTestFinished(() => other.close());
    expect(playlistSwitcher.isSwitching).toBe(false);
    const address = { ...demoPlaylist(other.address, { type }), type: playlists.activePlaylist!.type! };
    await showsNewLists(playlists.updatePlaylist(playlistId, address as PlaylistAddress));
    expect([...appeared]).toEqual([]);
  },
);

it.each(['M3U', 'XTREAM'] as const)(
  'shows the right programmes of one guide for all channels after the provider has exchanged numbers: %s',
  async (type) => {
    const device = await renderSignedIn(null, { demo: { type }, ...SMALL });
    const { weather, embedded } = device;
    // The server tells nothing of single channels.
    weather.on('get_short_epg', { body: '{"epg_listings":[]}' });
    await refresh(device);
    const strike = vi.spyOn(weather, 'strike');
    const before = device.services.liveTv.channels;
    const programmes = await programmesOf(device);
    // As above, a guard against comparing empty results with each other.
    expect(programmes.filter(Boolean).length).toBeGreaterThan(3);

    embedded.provider.catalogue.renumber('exchange');
    await refresh(device);
    const moved = device.services.liveTv.channels.find(({ name }) => name === before[0]!.name);
    // Makes sure that the channel really has another number, without which the rest would prove
    // nothing.
    expect(moved?.streamId).not.toBe(before[0]!.streamId);
    // Forgets the requests of the forced load, so that only those for the programmes and after the
    // restart are counted below.
    strike.mockClear();
    expect(await programmesOf(device)).toEqual(programmes);
    const later = await restartApp(device);
    await later.services.liveTv.loadItems();
    expect(await programmesOf(later)).toEqual(programmes);
    // Neither the playlist, the channel list nor the guide may be fetched again: the restarted
    // application has to match channels and programmes from what it has kept.
    const lists = strike.mock.calls.filter(([, path]) => /get\.php|get_live_streams|xmltv/.test(path));
    expect(lists).toEqual([]);
  },
);

/** Watches up to a minute, without a player page. */
async function watch({ services }: Device, request: LaunchRequest, minute: number) {
  // Stands in for the player: it reports a single position and ends at once. The launch it was
  // given tells where playback would have begun, and `watch` returns that in minutes.
  const player = vi.spyOn(services.nativePlayer, 'launchVod').mockImplementation(async (launch) => {
    launch.onProgress!(minute * MINUTE_MS, FILM_MS);
    return 0;
  });
  expect(await services.launcher.play(services, request)).toBe('played');
  const [launch] = player.mock.lastCall!;
  player.mockRestore();
  return (launch.startPositionMs ?? 0) / MINUTE_MS;
}
/**
 * At this length a minute is one per cent: the places from 10 to 61 lie well within a title, and
 * 99 is almost its end.
 */
const FILM_MS = 100 * MINUTE_MS;

it.each(['XTREAM', 'MAC_PORTAL'] as const)(
  'keeps the place in each film and series whose numbers the provider has exchanged: %s',
  async (type) => {
    const account = await openDemoAccount({ demo: { type } });
    const phone = await renderSignedIn(null, { account });
    const { films, series, watchProgress } = phone.services;
    const exchange = () => {
      account.embedded.provider.catalogue.renumber('exchange');
      return refresh(phone);
    };
    await refresh(phone);
    // Records from before the exchange, kept because both their old numbers and their names are
    // needed to find the pairs.
    const former = [films.items, series.items] as const;
    await exchange();
    // Of several versions, another one may give the title its name after the exchange.
    const keyOf = ({ tmdbId, name }: { tmdbId?: number | null | undefined; name: string }) => tmdbId ?? name;
    /** Titles that get each other's number. */
    const pairsOf = <Title extends Film | Series>(before: readonly Title[], after: readonly Title[]) =>
      before.flatMap((one) => {
        // `holder` has the number of `one` now, and `other` is the same title before the exchange.
        // If 5 and 9 are swapped, 5 yields the pair of both, while 9 finds 5, which is smaller,
        // and is dropped. A title that kept its number finds itself and is dropped too.
        const holder = after.find(({ id }) => id === one.id);
        const other = before.find(({ rawName, id }) => rawName === holder?.rawName && id > one.id);
        // Two versions with the same key would share one entry in `places`, so such a pair is left
        // out.
        return other && keyOf(other) !== keyOf(one) ? [[one, other] as const] : [];
      });
    const begun = pairsOf(former[0], films.items).slice(0, 2).flat();
    const [[half, removed], [otherHalf]] = pairsOf(former[1], series.items) as [[Series, Series], [Series]];
    // The titles played below are records from before the first exchange, so their numbers have to
    // be in force again.
    await exchange();
    const episode = { season: 1, episodeNum: 1 };
    // Minutes by title key. Four films and two series get 10, 20 and so on up to 60, so a mix-up
    // of two titles shows in the numbers.
    const places = new Map<number | string, number>();
    for (const [at, title] of [...begun, half, otherHalf].entries()) {
      places.set(keyOf(title), 10 * (at + 1));
      const request =
        title.kind === 'movie'
          ? ({ kind: 'film', film: title } as const)
          : ({ kind: 'episode', series: title, episode } as const);
      await watch(phone, request, 10 * (at + 1));
    }
    // `removed` trades numbers with `half` at the next exchange. A removal remembered by number
    // alone would then hit the card of `half`.
    await watch(phone, { kind: 'episode', series: removed, episode }, 99);
    const cards = ({ services }: Device) =>
      new Map(
        services.watchProgress.continueWatchingItems.map(
          ({ tmdbId, title: name, positionMs }) => [keyOf({ tmdbId, name }), positionMs / MINUTE_MS] as const,
        ),
      );
    const cardOf = ({ services }: Device, key: number | string) =>
      services.watchProgress.continueWatchingItems.find(
        ({ tmdbId, title: name }) => keyOf({ tmdbId, name }) === key,
      )!;
    expect(await watchProgress.removeCard(cardOf(phone, keyOf(removed)))).toBe(true);
    expect(cards(phone)).toEqual(places);

    await exchange();
    for (const [key, minute] of places) {
      // Playback must begin at the minute reached before the exchange and then gets one minute
      // further, which tests both reading and writing a place under the new number.
      const from = await watch(phone, { kind: 'resume', entry: cardOf(phone, key) }, minute + 1);
      expect(from).toBe(minute);
      places.set(key, minute + 1);
      expect(cards(phone)).toEqual(places);
    }
    // The television signs in only after the exchange, while the phone starts again with what it
    // has stored. Both must end with the same cards.
    const television = await renderSignedIn(null, { account });
    for (const device of [television, await restartApp(phone)]) {
      await refresh(device);
      await device.services.watchProgress.loadContinueWatching({ force: true });
      expect(cards(device)).toEqual(places);
    }
  },
);

it('gives no film the delay or the measured quality of another one', async () => {
  const { services, embedded, playlistId } = await renderSignedIn(null, SMALL);
  const { films, measuredQualities, platform } = services;
  await films.loadItems();
  const keyOf = (id: number) => `playerAudioDelayMs.${playlistId}.movie:${id}`;
  const former = films.items.slice(0, 20);
  // Each film gets a delay of its own, from 1 to 20, and its name in place of a quality, so that a
  // value found later tells whose it was.
  for (const [at, { id, name }] of former.entries()) {
    await platform.preferences.set(keyOf(id), at + 1);
    measuredQualities.setMeasuredQuality(`movie:${id}`, name);
  }
  embedded.provider.catalogue.renumber('exchange');
  await films.loadItems({ force: true });
  const current = former.map(({ rawName }) => films.items.find((film) => film.rawName === rawName)!);
  expect(current.map(({ id }) => platform.preferences.getInteger(keyOf(id)))).toEqual(
    former.map((_, at) => at + 1),
  );
  // What has moved is measured again.
  const measured = current.map(({ id }) => measuredQualities.measuredQualityOf(`movie:${id}`));
  const hasMoved = former.map(({ id }, at) => id !== current[at]!.id);
  // The delay follows the film, but a measured quality is dropped as soon as the number changes,
  // and only films that stayed put keep theirs.
  expect(measured).toEqual(former.map(({ name }, at) => (hasMoved[at] ? null : name)));
  // Both moved and unmoved films must be among the twenty, or one half of the check above would
  // test nothing.
  expect(new Set(hasMoved).size).toBe(2);
});
