/*
 * Holds the tips for waiting times and picks those that fit the running device. A tip passes when
 * its control, its offer and its address all hold, and a condition that is left out counts as met.
 * The rest is shuffled on each call, so a caller that wants a stable order has to keep the
 * returned array.
 */
import type { ParseKeysWithoutVariables } from 'i18next';
import type { Offer } from '#core/services/offers.ts';
import { shuffled } from '#core/shuffled.ts';
import type { KitServices } from '../kit_services.ts';
import { isTouched } from '../pressable/is_touched.ts';
import type { Glyph } from '../theme/app_icon.tsx';

export interface LoaderTip {
  /**
   * The type admits only texts without variables, because the carousel translates the key without
   * passing any.
   */
  textKey: ParseKeysWithoutVariables;
  glyph: Glyph;
  /** Omit it for tips that apply to remotes, fingers and mice alike. */
  only?: 'tv' | 'touch';
  /** Without it there is nothing behind the tip. */
  needs?: Offer;
  /** The address that the tip sends viewers to. Without it the tip is left out. */
  address?: keyof KitServices['environment'];
}

/**
 * The order has no effect on the screen, since the list is shuffled. The text keys have to stay
 * unique, because the carousel uses them as React keys. Their prefixes filter nothing; that is up
 * to `only`.
 */
const TIPS: readonly LoaderTip[] = [
  { textKey: 'tips.atvShellRail', glyph: 'home', only: 'tv' },
  { textKey: 'tips.atvGenreBar', glyph: 'categories', only: 'tv' },
  { textKey: 'tips.atvSearch', glyph: 'search', only: 'tv' },
  { textKey: 'tips.atvSettings', glyph: 'settings', only: 'tv' },
  { textKey: 'tips.atvLongPress', glyph: 'time', only: 'tv' },
  { textKey: 'tips.atvBack', glyph: 'back', only: 'tv' },
  { textKey: 'tips.atvRemoteSeek', glyph: 'fastForward', only: 'tv' },
  { textKey: 'tips.mobileDoubleTap', glyph: 'fastForward', only: 'touch' },
  { textKey: 'tips.mobileVolume', glyph: 'audio', only: 'touch' },
  { textKey: 'tips.mobilePinch', glyph: 'aspectRatio', only: 'touch' },
  { textKey: 'tips.mobileLongPress', glyph: 'speed', only: 'touch' },
  { textKey: 'tips.mobileBackground', glyph: 'trailer', only: 'touch' },
  { textKey: 'tips.anyMood', glyph: 'mood' },
  { textKey: 'tips.anyXray', glyph: 'xRay', needs: 'filmData' },
  { textKey: 'tips.anyActor', glyph: 'people', needs: 'filmData' },
  { textKey: 'tips.anyResume', glyph: 'history' },
  { textKey: 'tips.anySkipIntro', glyph: 'next', needs: 'skipIntro' },
  { textKey: 'tips.anyNextEp', glyph: 'episodes' },
  { textKey: 'tips.anyFavorites', glyph: 'favouriteOn' },
  { textKey: 'tips.anyProfile', glyph: 'account' },
  { textKey: 'tips.anySubtitleSize', glyph: 'audioAndSubtitles' },
  { textKey: 'tips.anyDownloads', glyph: 'downloads', needs: 'downloads' },
  { textKey: 'tips.anyBookmarks', glyph: 'watchLaterOn' },
  { textKey: 'tips.anyMultiPlaylist', glyph: 'collections' },
  { textKey: 'tips.anyDevSolo', glyph: 'developerNote' },
  { textKey: 'tips.anyDiscord', glyph: 'chat', address: 'communityUrl' },
  { textKey: 'tips.anyStore', glyph: 'star', address: 'storeUrl' },
  { textKey: 'tips.anyFeedback', glyph: 'feedback' },
  { textKey: 'tips.anyAppleTv', glyph: 'television', needs: 'pairing' },
];

/** Returns the tips for this device, installation and playlist in random order. */
export function shuffledTips({
  device,
  environment,
  offers,
}: Pick<KitServices, 'device' | 'environment' | 'offers'>) {
  // The television check comes first, so a television is `tv` whatever `isTouched()` would say. No
  // tip can ask for `mouse`, so a mouse gets just the tips without `only`.
  const control = device.isTvDevice ? 'tv' : isTouched() ? 'touch' : 'mouse';
  // With a mouse, no offers and no addresses, ten tips remain. An empty address drops its tip just
  // as a missing one does.
  return shuffled(
    TIPS.filter(
      ({ only, needs, address }) =>
        (!only || only === control) && (!needs || offers.has(needs)) && (!address || environment[address]),
    ),
  );
}
