/*
 * Checks what is offered for a playlist, its provider, the kind of accounts and the device, and
 * that features, tips, settings and tabs agree on it. `offersOf` builds the real `PlaylistOffers`
 * from plain objects, without running services. The first table names what must be missing; the
 * second decides whether a playlist offers titles.
 */
import { expect, it } from 'vitest';
import type { DeviceRecord } from '#core/device_facts.ts';
import { visibleFeatures } from '#features/engagement';
import { PlaylistOffers, readPlaylist } from '#features/playlists';
import { shuffledTips } from '#kit/tips/tips.ts';
import { offeredSettings } from './open_settings.tsx';
import { shownTabs } from './touch/main_tabs.ts';
import { availableTabs } from './tv/tv_tabs.ts';

const NO_DATA = {
  hasFilmData: false,
  hasMatchSchedule: false,
  hasOnlineSubtitles: false,
  hasIntroSegments: false,
};
/**
 * The presence of `timeshiftUrl` is what makes replays possible; the other two clients lack it.
 * Links that expire cost the portal its downloads as well.
 */
const replays = { timeshiftUrl: async () => null, linksExpire: false };
const plain = { linksExpire: false };
const portal = { linksExpire: true };
/** The accounts of this machine, which no other device reaches. */
const own = true;

function offersOf(flags: object | null, client: object | null, hasOwnAccounts: boolean, isTvDevice: boolean) {
  const activePlaylist = flags && readPlaylist({ id: 'a', ...flags });
  // Without a playlist the kind of accounts decides: `undefined ?? !true` gives false for own
  // accounts, and `undefined ?? !false` gives true for hosted ones.
  const hasFilmData = activePlaylist?.hasFilmData ?? !hasOwnAccounts;
  const subscribe = () => () => undefined;
  return new PlaylistOffers({
    playlists: { activePlaylist, hasFilmData, isLoading: false, subscribe },
    activeProvider: { client, subscribe } as never,
    lists: [],
    device: { isTvDevice, hasOwnAccounts },
  });
}

/**
 * Ids grouped by what takes them away: no film data, accounts that no other device reaches, and
 * the other three flags of `NO_DATA`.
 */
const FILM_DATA = ['communityTrending', 'actorPages', 'xray'];
const OTHER_DEVICES = ['pairTv', 'sync'];
const INVENTED = ['matchSheet', 'onlineSubtitles', 'skipIntro'];

// The last column lists the missing ids. A flag that is not given takes nothing away: `{}` is a
// playlist without flags, while null means no playlist at all.
it.each([
  ['the demo', {}, replays, own, OTHER_DEVICES],
  [
    'an own list with a key',
    { ...NO_DATA, hasFilmData: true },
    plain,
    own,
    [...OTHER_DEVICES, ...INVENTED, 'replay'],
  ],
  ['an own list without a key', NO_DATA, plain, own, [...OTHER_DEVICES, ...INVENTED, ...FILM_DATA, 'replay']],
  [
    'a portal without a key',
    NO_DATA,
    portal,
    own,
    [...OTHER_DEVICES, ...INVENTED, ...FILM_DATA, 'replay', 'downloads'],
  ],
  ['no playlist', null, null, own, [...OTHER_DEVICES, ...INVENTED, ...FILM_DATA, 'replay']],
  ['a hosted backend without flags', {}, replays, false, []],
  ['a hosted backend without a playlist', null, null, false, []],
])('%s is offered only what it has', (_, flags, client, hasOwnAccounts, missing) => {
  const page = { Page: () => null };
  const lacks = (id: string) => missing.includes(id);
  for (const isTvDevice of [false, true]) {
    const offers = offersOf(flags, client, hasOwnAccounts, isTvDevice);
    const device = { isTvDevice } as DeviceRecord;

    const destinations = { has: () => true };
    const offered = visibleFeatures({ device, offers, destinations });
    // The same device with everything allowed shows what the layout could hold, so the difference
    // is exactly what `offers` refused. On a television that includes `notifications`, which no
    // row lists.
    const others = visibleFeatures({ device, offers: { has: () => true }, destinations }).filter(
      (feature) => !offered.includes(feature),
    );
    // Only some of the features exist in each layout, and a television gets no messages.
    expect(others.filter(({ id }) => !lacks(id)).map(({ id }) => id)).toEqual(
      isTvDevice ? ['notifications'] : [],
    );
    // The other direction: nothing listed as missing may slip through.
    expect(offered.filter(({ id }) => lacks(id))).toEqual([]);

    const tips = shuffledTips({ device, offers, environment: { communityUrl: null, storeUrl: null } });
    const hasTip = (key: string) => tips.some(({ textKey }) => textKey === key);
    expect([hasTip('tips.anyActor'), hasTip('tips.anySkipIntro')]).toEqual([
      !lacks('actorPages'),
      !lacks('skipIntro'),
    ]);

    const settings = offeredSettings({ openSubtitles: page }, { offers });
    expect('openSubtitles' in settings).toBe(!lacks('onlineSubtitles'));

    // Film data or a match schedule is enough for the agenda. A list with a key lacks only
    // `matchSheet` and keeps the tab; without a key both are gone and no tab is left.
    const hasAgenda = offers.has('agenda');
    const tabs = isTvDevice
      ? availableTabs({ tvTabs: { agenda: page }, tvSettings: {} }, { hasTitles: true, hasAgenda })
      : shownTabs({ nextUp: page }, { isCompactWidth: true, hasAgenda });
    expect(tabs).toHaveLength(lacks('actorPages') && lacks('matchSheet') ? 0 : 1);
  }
});

/**
 * `NONE` has channels but no titles, whereas `EXPIRED` has nothing at all.
 */
const NONE = { channelCount: 9, movieCount: 0, seriesCount: 0 };
const EXPIRED = { ...NONE, channelCount: 0 };

// With no titles counted and nothing loaded, `XTREAM` still offers them and `M3U` does not. A
// loaded but empty list withdraws them, except when the `XTREAM` account has no channels either.
it.each([
  // Before the lists are loaded, the backend's numbers decide.
  ['M3U', NONE, null, false],
  ['M3U', { ...NONE, movieCount: 5 }, null, true],
  ['XTREAM', NONE, null, true],
  // A list that has gained films, and one that has lost them.
  ['M3U', NONE, 1, true],
  ['M3U', { ...NONE, movieCount: 5 }, 0, false],
  ['XTREAM', NONE, 0, false],
  ['XTREAM', EXPIRED, 0, true],
])(
  'offers titles of an %s playlist with %j and %s films on the device: %s',
  (type, counts, films, expected) => {
    const subscribe = () => () => undefined;
    const activePlaylist = readPlaylist({ id: 'a', type, ...counts });
    // Null and 0 both give empty `items`; only `hasNone` tells a list that is not loaded from one
    // known to be empty.
    const listOf = (count: number | null, activePlaylistId = 'a') => ({
      activePlaylistId,
      items: Array(count ?? 0).fill({}),
      hasNone: count === 0,
      subscribe,
    });
    // `films && 0` makes the second list follow the first: null stays null, so both are unknown,
    // while 0 or 1 gives 0, a loaded list without entries.
    const offers = new PlaylistOffers({
      playlists: { activePlaylist, hasFilmData: false, isLoading: false, subscribe },
      activeProvider: { client: null, subscribe } as never,
      lists: [listOf(films), listOf(films && 0)],
      device: { isTvDevice: false, hasOwnAccounts: own },
    });
    expect(offers.has('titles')).toBe(expected);
  },
);
