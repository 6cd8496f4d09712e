import type { ParseKeysWithoutVariables } from 'i18next';
import { shuffled } from '#core/shuffled.ts';
import type { KitServices } from '../kit_services.ts';
import type { Glyph } from '../theme/app_icon.tsx';

export interface LoaderTip {
  textKey: ParseKeysWithoutVariables;
  glyph: Glyph;
  /** Omit it for tips that apply to both layouts. */
  only?: 'tv' | 'phone';
  /** The address that the tip sends viewers to. Without it the tip is left out. */
  needs?: keyof KitServices['environment'];
}

const TIPS: readonly LoaderTip[] = [
  { textKey: 'tips.atvShellRail', glyph: 'home', only: 'tv' },
  { textKey: 'tips.atvGenreBar', glyph: 'categories', only: 'tv' },
  { textKey: 'tips.atvSearch', glyph: 'search', only: 'tv' },
  { textKey: 'tips.atvSettings', glyph: 'settings', only: 'tv' },
  { textKey: 'tips.atvLongPress', glyph: 'time', only: 'tv' },
  { textKey: 'tips.atvBack', glyph: 'back', only: 'tv' },
  { textKey: 'tips.atvRemoteSeek', glyph: 'fastForward', only: 'tv' },
  { textKey: 'tips.mobileDoubleTap', glyph: 'fastForward', only: 'phone' },
  { textKey: 'tips.mobileVolume', glyph: 'audio', only: 'phone' },
  { textKey: 'tips.mobilePinch', glyph: 'aspectRatio', only: 'phone' },
  { textKey: 'tips.mobileLongPress', glyph: 'speed', only: 'phone' },
  { textKey: 'tips.mobileBackground', glyph: 'trailer', only: 'phone' },
  { textKey: 'tips.anyMood', glyph: 'mood' },
  { textKey: 'tips.anyXray', glyph: 'xRay' },
  { textKey: 'tips.anyActor', glyph: 'people' },
  { textKey: 'tips.anyResume', glyph: 'history' },
  { textKey: 'tips.anySkipIntro', glyph: 'next' },
  { textKey: 'tips.anyNextEp', glyph: 'episodes' },
  { textKey: 'tips.anyFavorites', glyph: 'favouriteOn' },
  { textKey: 'tips.anyProfile', glyph: 'account' },
  { textKey: 'tips.anySubtitleSize', glyph: 'audioAndSubtitles' },
  { textKey: 'tips.anyDownloads', glyph: 'downloads', only: 'phone' },
  { textKey: 'tips.anyBookmarks', glyph: 'watchLaterOn' },
  { textKey: 'tips.anyMultiPlaylist', glyph: 'collections' },
  { textKey: 'tips.anyDevSolo', glyph: 'developerNote' },
  { textKey: 'tips.anyDiscord', glyph: 'chat', needs: 'communityUrl' },
  { textKey: 'tips.anyStore', glyph: 'star', needs: 'storeUrl' },
  { textKey: 'tips.anyFeedback', glyph: 'feedback' },
  { textKey: 'tips.anyAppleTv', glyph: 'television' },
];

/** Returns the tips for this device and installation in random order. */
export function shuffledTips({ device, environment }: Pick<KitServices, 'device' | 'environment'>) {
  const layout = device.isTvDevice ? 'tv' : 'phone';
  return shuffled(
    TIPS.filter(({ only, needs }) => (!only || only === layout) && (!needs || environment[needs])),
  );
}
