import type { DeviceRecord } from '#core/device_facts.ts';
import type { Destinations, FeatureDestination } from '#core/services/destinations.ts';
import { type FeatureUsageTracker, NEWS_BUILD } from '#core/services/feature_usage_tracker.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';

/** In display order. */
export const FEATURE_AREAS = ['sources', 'discover', 'watch', 'live', 'player', 'alerts'] as const;
type FeatureArea = (typeof FEATURE_AREAS)[number];
type FeaturePlatform = 'mobile' | 'desktop' | 'androidTv';

const ALL = ['mobile', 'desktop', 'androidTv'] as const;
const TV = ['androidTv'] as const;
const NOT_TV = ['mobile', 'desktop'] as const;
const [VIOLET, GREEN, AMBER, BLUE, PINK] = ['#9790ff', '#06d6a0', '#ffb627', '#38bdf8', '#ff6b9d'] as const;

type Row = readonly [
  id: string,
  area: FeatureArea,
  icon: Glyph,
  colour: string,
  platforms: readonly FeaturePlatform[],
  destination: FeatureDestination,
  sinceBuild: number,
  featured?: 'featured',
];
const ROWS = [
  ['portuguese', 'sources', 'language', GREEN, ALL, 'languageSettings', 50, 'featured'],
  ['pairTv', 'sources', 'whereToWatch', BLUE, NOT_TV, 'pairTv', 30, 'featured'],
  ['profiles', 'sources', 'account', PINK, ALL, 'profiles', 30, 'featured'],
  ['sync', 'sources', 'cached', GREEN, ALL, 'account', 30],
  ['multiPlaylist', 'sources', 'collections', VIOLET, ALL, 'playlists', 30],
  ['moodRoulette', 'discover', 'mood', VIOLET, ALL, 'moodRoulette', 42, 'featured'],
  ['communityTrending', 'discover', 'trending', AMBER, ALL, 'explorer', 40],
  ['actorPages', 'discover', 'people', BLUE, ALL, 'movies', 30],
  ['groupedVersions', 'watch', 'quality', BLUE, ALL, 'movies', 30],
  ['hiddenCategories', 'watch', 'hiddenCategories', PINK, ALL, 'hiddenCategories', 47, 'featured'],
  ['autoplayNext', 'watch', 'episodes', VIOLET, ALL, 'series', 30, 'featured'],
  ['skipIntro', 'watch', 'next', AMBER, ALL, 'series', 30],
  ['resume', 'watch', 'history', GREEN, ALL, 'explorer', 30],
  ['xray', 'watch', 'xRay', AMBER, ALL, 'movies', 30, 'featured'],
  ['liveQuality', 'live', 'qualityHd', BLUE, ALL, 'qualitySettings', 47, 'featured'],
  ['liveGrouped', 'live', 'liveTv', GREEN, ALL, 'liveTv', 47],
  ['liveRecents', 'live', 'time', VIOLET, ALL, 'liveTv', 47],
  ['replay', 'live', 'restart', AMBER, TV, 'liveTv', 40, 'featured'],
  ['tvHome', 'live', 'home', BLUE, TV, 'liveTv', 40],
  ['tvLongPress', 'live', 'moreMenu', PINK, TV, 'liveTv', 30],
  ['onlineSubtitles', 'player', 'audioAndSubtitles', BLUE, ALL, 'subtitlesSettings', 40, 'featured'],
  ['gestures', 'player', 'fastForward', VIOLET, ['mobile'], 'discover', 30],
  ['pipBackground', 'player', 'smallWindow', AMBER, ['mobile'], 'discover', 30],
  ['keyboardShortcuts', 'player', 'computer', VIOLET, ['desktop'], 'discover', 30],
  ['downloads', 'player', 'downloads', GREEN, NOT_TV, 'downloads', 30],
  ['matchSheet', 'alerts', 'football', GREEN, ALL, 'nextUp', 30, 'featured'],
  ['notifications', 'alerts', 'notifications', AMBER, ['mobile', 'androidTv'], 'notificationsSettings', 30],
  ['monitoring', 'alerts', 'monitoring', BLUE, ALL, 'monitoring', 30, 'featured'],
  ['expiryAlert', 'alerts', 'pending', PINK, ALL, 'monitoring', 40],
] as const satisfies readonly Row[];

export type FeatureId = (typeof ROWS)[number][0];

export interface FeatureEntry {
  readonly id: FeatureId;
  readonly area: FeatureArea;
  readonly icon: Glyph;
  readonly colour: string;
  readonly platforms: readonly FeaturePlatform[];
  /** 'discover' marks a feature that has no place of its own. */
  readonly destination: FeatureDestination;
  readonly sinceBuild: number;
  readonly isFeatured: boolean;
}

const FEATURES = ROWS.map(
  ([id, area, icon, colour, platforms, destination, sinceBuild, featured]): FeatureEntry => ({
    id,
    area,
    icon,
    colour,
    platforms,
    destination,
    sinceBuild,
    isFeatured: featured !== undefined,
  }),
);

type Device = Pick<DeviceRecord, 'isTvDevice' | 'hasOwnAccounts'>;

export const featureById = (id: FeatureId) => FEATURES.find((feature) => feature.id === id)!;

export const isFeatureVisible = ({ id, platforms }: FeatureEntry, { isTvDevice, hasOwnAccounts }: Device) =>
  platforms.includes(isTvDevice ? 'androidTv' : 'mobile') &&
  !(hasOwnAccounts && (id === 'pairTv' || id === 'sync'));

export const visibleFeatures = (device: Device) =>
  FEATURES.filter((feature) => isFeatureVisible(feature, device));

export const isNewFeature = ({ id, sinceBuild }: FeatureEntry, used: ReadonlySet<string>) =>
  sinceBuild >= NEWS_BUILD && !used.has(id);

export const whatsNewFeatures = (device: Device) =>
  visibleFeatures(device)
    .filter(({ sinceBuild }) => sinceBuild >= NEWS_BUILD)
    .sort((a, b) => Number(b.isFeatured) - Number(a.isFeatured))
    .slice(0, 4);

/** Three features to start with, each from another area. */
export const setupReadyHighlights = (device: Device) =>
  (['liveGrouped', 'moodRoulette', 'profiles', 'replay', 'autoplayNext'] as const)
    .map(featureById)
    .filter((feature) => isFeatureVisible(feature, device))
    .filter(({ area }, index, all) => all.findIndex((other) => other.area === area) === index)
    .slice(0, 3);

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

/** Marks the feature as tried and opens its place, from any page. */
export function openFeatureDestination(
  { featureUsage, destinations }: { featureUsage: FeatureUsageTracker; destinations: Destinations },
  { id, destination }: FeatureEntry,
) {
  featureUsage.markFeatureUsed(id);
  if (destination !== 'discover') destinations.open(destination);
}
