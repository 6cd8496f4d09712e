/*
 * Describes the app's features in one table and answers which of them exist on a device, which are
 * new and where they lead. `ROWS` is the source for the id type and for `FEATURES`, which the
 * other functions search, filter and sort. Visibility depends on the device, the offers and the
 * destinations passed in, while newness depends on a build number and the set of used features.
 * Opening a feature records its use first and then navigates.
 */
import type { DeviceRecord } from '#core/device_facts.ts';
import type { Destinations, FeatureDestination, ShellDestination } from '#core/services/destinations.ts';
import { type FeatureUsageTracker, NEWS_BUILD } from '#core/services/feature_usage_tracker.ts';
import type { Offer, Offers } from '#core/services/offers.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';

/** In display order. */
export const FEATURE_AREAS = ['sources', 'discover', 'watch', 'live', 'player', 'alerts'] as const;
/**
 * Derived from the list above, so a row with a misspelt area does not compile.
 */
type FeatureArea = (typeof FEATURE_AREAS)[number];
type FeaturePlatform = 'mobile' | 'desktop' | 'androidTv';

const ALL = ['mobile', 'desktop', 'androidTv'] as const;
const TV = ['androidTv'] as const;
const NOT_TV = ['mobile', 'desktop'] as const;
const [VIOLET, GREEN, AMBER, BLUE, PINK] = ['#9790ff', '#06d6a0', '#ffb627', '#38bdf8', '#ff6b9d'] as const;

/**
 * The columns are read by position when `FEATURES` is built, so a change of order has to be made
 * there too. The ninth is optional, and its absence means not featured.
 */
type Row = readonly [
  id: string,
  area: FeatureArea,
  icon: Glyph,
  colour: string,
  platforms: readonly FeaturePlatform[],
  needs: Offer | null,
  destination: FeatureDestination,
  sinceBuild: number,
  featured?: 'featured',
];
/**
 * The order here is the order in which `visibleFeatures` returns them. `as const` keeps every id
 * as a literal type, from which `FeatureId` is made, while `satisfies` checks the rows without
 * widening them. An id also completes the translation keys `features.<id>.title` and
 * `features.<id>.body`.
 */
const ROWS = [
  ['portuguese', 'sources', 'language', GREEN, ALL, null, 'languageSettings', 50, 'featured'],
  ['pairTv', 'sources', 'whereToWatch', BLUE, NOT_TV, 'pairing', 'pairTv', 30, 'featured'],
  ['profiles', 'sources', 'account', PINK, ALL, null, 'profiles', 30, 'featured'],
  ['sync', 'sources', 'cached', GREEN, ALL, 'sync', 'account', 30],
  ['multiPlaylist', 'sources', 'collections', VIOLET, ALL, null, 'playlists', 30],
  ['moodRoulette', 'discover', 'mood', VIOLET, ALL, null, 'moodRoulette', 42, 'featured'],
  ['communityTrending', 'discover', 'trending', AMBER, ALL, 'filmData', 'explorer', 40],
  ['actorPages', 'discover', 'people', BLUE, ALL, 'filmData', 'movies', 30],
  ['groupedVersions', 'watch', 'quality', BLUE, ALL, null, 'movies', 30],
  ['hiddenCategories', 'watch', 'hiddenCategories', PINK, ALL, null, 'hiddenCategories', 47, 'featured'],
  ['autoplayNext', 'watch', 'episodes', VIOLET, ALL, null, 'series', 30, 'featured'],
  ['skipIntro', 'watch', 'next', AMBER, ALL, 'skipIntro', 'series', 30],
  ['resume', 'watch', 'history', GREEN, ALL, null, 'explorer', 30],
  ['xray', 'watch', 'xRay', AMBER, ALL, 'filmData', 'movies', 30, 'featured'],
  ['liveQuality', 'live', 'qualityHd', BLUE, ALL, null, 'qualitySettings', 47, 'featured'],
  ['liveGrouped', 'live', 'liveTv', GREEN, ALL, null, 'liveTv', 47],
  ['liveRecents', 'live', 'time', VIOLET, ALL, null, 'liveTv', 47],
  ['replay', 'live', 'restart', AMBER, TV, 'replay', 'liveTv', 40, 'featured'],
  ['tvHome', 'live', 'home', BLUE, TV, null, 'liveTv', 40],
  ['tvLongPress', 'live', 'moreMenu', PINK, TV, null, 'liveTv', 30],
  [
    'onlineSubtitles',
    'player',
    'audioAndSubtitles',
    BLUE,
    ALL,
    'onlineSubtitles',
    'subtitlesSettings',
    40,
    'featured',
  ],
  ['gestures', 'player', 'fastForward', VIOLET, ['mobile'], null, 'discover', 30],
  ['pipBackground', 'player', 'smallWindow', AMBER, ['mobile'], null, 'discover', 30],
  ['keyboardShortcuts', 'player', 'computer', VIOLET, ['desktop'], null, 'discover', 30],
  ['downloads', 'player', 'downloads', GREEN, NOT_TV, 'downloads', 'downloads', 30],
  ['matchSheet', 'alerts', 'football', GREEN, ALL, 'matches', 'nextUp', 30, 'featured'],
  [
    'notifications',
    'alerts',
    'notifications',
    AMBER,
    ['mobile', 'androidTv'],
    'pushes',
    'notificationsSettings',
    30,
  ],
  ['monitoring', 'alerts', 'monitoring', BLUE, ALL, null, 'monitoring', 30, 'featured'],
  ['expiryAlert', 'alerts', 'pending', PINK, ALL, null, 'monitoring', 40],
] as const satisfies readonly Row[];

/**
 * The union of the ids in the first column; a row added to the table extends it.
 */
export type FeatureId = (typeof ROWS)[number][0];

export interface FeatureEntry {
  readonly id: FeatureId;
  /**
   * `setupReadyHighlights` keeps the first visible candidate of each area. With all five visible
   * it returns liveGrouped, moodRoulette and profiles. If moodRoulette is not visible,
   * autoplayNext moves up to third place, because replay shares the area 'live' with liveGrouped.
   */
  readonly area: FeatureArea;
  readonly icon: Glyph;
  readonly colour: string;
  readonly platforms: readonly FeaturePlatform[];
  /** Without this the feature leads nowhere. */
  readonly needs: Offer | null;
  /** 'discover' marks a feature that has no place of its own. */
  readonly destination: FeatureDestination;
  /**
   * Compared with `NEWS_BUILD`: a feature from that build or a later one counts as news.
   */
  readonly sinceBuild: number;
  readonly isFeatured: boolean;
}

/**
 * Turns the tuples into named fields once, at load. The entries are shared by all callers, which
 * is why their fields are readonly.
 */
const FEATURES = ROWS.map(
  ([id, area, icon, colour, platforms, needs, destination, sinceBuild, featured]): FeatureEntry => ({
    id,
    area,
    icon,
    colour,
    platforms,
    needs,
    destination,
    sinceBuild,
    isFeatured: featured !== undefined,
  }),
);

/** What decides which features exist here. */
export interface FeatureSetting {
  /**
   * Narrowed to what the visibility check reads, so a caller can pass a small object instead of
   * whole services.
   */
  readonly device: Pick<DeviceRecord, 'isTvDevice'>;
  readonly offers: Pick<Offers, 'has'>;
  readonly destinations: Pick<Destinations, 'has'>;
}

/**
 * The assertion holds because `FeatureId` is made from the same rows that fill `FEATURES`, so a
 * typed id always has an entry. A cast from an arbitrary string would break that.
 */
export const featureById = (id: FeatureId) => FEATURES.find((feature) => feature.id === id)!;

/**
 * All three conditions must hold. For example, 'replay' lists just 'androidTv', so it is hidden on
 * a phone whatever is on offer; on a television it still needs the 'replay' offer and the 'liveTv'
 * destination. A `needs` of null asks for no offer.
 */
export const isFeatureVisible = (
  { needs, platforms, destination }: FeatureEntry,
  { device, offers, destinations }: FeatureSetting,
) =>
  platforms.includes(device.isTvDevice ? 'androidTv' : 'mobile') &&
  (needs === null || offers.has(needs)) &&
  destinations.has(destination);

/**
 * `filter` returns a new array, so `whatsNewFeatures` can sort the result in place without
 * disturbing the shared table.
 */
export const visibleFeatures = (setting: FeatureSetting) =>
  FEATURES.filter((feature) => isFeatureVisible(feature, setting));

/**
 * Stops being true as soon as the feature is used, unlike `whatsNewFeatures`, which looks at the
 * build number alone.
 */
export const isNewFeature = ({ id, sinceBuild }: FeatureEntry, used: ReadonlySet<string>) =>
  sinceBuild >= NEWS_BUILD && !used.has(id);

/**
 * Featured entries are moved to the front before the cut to four, so a featured row late in the
 * table is not lost to plain ones above it. Within both groups the table order stays.
 */
export const whatsNewFeatures = (setting: FeatureSetting) =>
  visibleFeatures(setting)
    .filter(({ sinceBuild }) => sinceBuild >= NEWS_BUILD)
    .sort((a, b) => Number(b.isFeatured) - Number(a.isFeatured))
    .slice(0, 4);

/** Three features to start with, each from another area. */
export const setupReadyHighlights = (setting: FeatureSetting) =>
  (['liveGrouped', 'moodRoulette', 'profiles', 'replay', 'autoplayNext'] as const)
    .map(featureById)
    .filter((feature) => isFeatureVisible(feature, setting))
    .filter(({ area }, index, all) => all.findIndex((other) => other.area === area) === index)
    .slice(0, 3);

/**
 * Returns a translation key, not a text. The wording follows the destination, so features that
 * lead to the same place share it; a new destination falls to the default until it gets a case.
 */
export function featureActionLabel({ destination }: FeatureEntry) {
  switch (destination) {
    case 'qualitySettings':
    case 'hiddenCategories':
    case 'subtitlesSettings':
    case 'notificationsSettings':
      return 'discover.actionSet';
    case 'profiles':
      return 'discover.actionCreate';
    case 'account':
    case 'discover':
      return 'discover.actionSee';
    default:
      return 'discover.actionTry';
  }
}

/** Marks the feature as tried and opens its place, from any page. See `OpenDestination` for `from`. */
export function openFeatureDestination(
  { featureUsage, destinations }: { featureUsage: FeatureUsageTracker; destinations: Destinations },
  { id, destination }: FeatureEntry,
  from?: ShellDestination,
) {
  // Comes before the check for 'discover', so a feature without a place of its own still counts as
  // tried when it is pressed. Visibility is not tested here; that is up to the caller.
  featureUsage.markFeatureUsed(id);
  if (destination !== 'discover') destinations.open(destination, from);
}
