/*
 * Gathers what a hero layout needs for one title: its texts and pictures, whether it can be
 * played, and the handlers of its buttons. The match in the catalogue yields an id, without which
 * there is no bookmark button. Playing and opening the details wait for beforeAction, make sure
 * that the screen is still there, record the click and then move on. The trailer does not wait for
 * beforeAction.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import {
  entryOf,
  linkToBackendTitle,
  nameOfTitle,
  useAvailability,
  useCatalogueMatcher,
} from '#features/catalogue';
import { useLauncher } from '#features/launcher';
import { type CardItem, newBookmark, useWatchLater } from '#features/library';
import { type HeroItem, type TmdbImages, useHeroName, useMetadata, useShownTitle } from '#features/metadata';
import { openTrailer } from '#features/player';
import { useKit } from '#kit/kit_services.ts';
import { showErrorToast, showInfoToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useOffer } from '#kit/use_offer.ts';
import { nameBesideYear } from '#text/title_names.ts';
import { useHome } from '../../home_services.ts';
import { lookOfHero } from './hero_rules.ts';
import type { HomeHeroItem } from './use_heroes.ts';

/** The pictures of a title whose turn is still to come. */
export function useHeroPictures(item: HeroItem, images: TmdbImages | null | undefined) {
  const look = lookOfHero(item, useShownTitle(item, { isWide: true }));
  // Undefined means that the images are not known yet, null that there is no logo. Images that are
  // null or have an empty list of logos both give null.
  return { look, logoUrl: item.logoUrl || (images === undefined ? undefined : (images?.logos[0] ?? null)) };
}

/**
 * The wait before the second and last request for a trailer. If that fails too, the viewer gets an
 * error message.
 */
const TRAILER_RETRY_MS = 500;

export type HeroTitle = ReturnType<typeof useHeroTitle>;

/** What the three layouts of the hero show and do. `beforeAction` runs before a page or the trailer opens. */
export function useHeroTitle(
  item: HomeHeroItem,
  images: TmdbImages | null | undefined,
  beforeAction: () => Promise<void>,
) {
  const { tmdbId, kind } = item;
  const { t } = useTranslation();
  const kit = useKit();
  const screen = useScreen();
  const { titleLinks, interactions } = useHome();
  const { explorerService } = useMetadata();
  const { launcher } = useLauncher();
  const matcher = useCatalogueMatcher();
  const name = useHeroName(item, images, item.logoUrl);
  // Own lists name TMDB ids, too, but only the film database knows trailers.
  const hasTrailer = useOffer('filmData') && !!tmdbId;
  // A series that can have a trailer is not looked up, so it gets no id and no bookmark button.
  // Whether it can be played then depends on useAvailability alone.
  const found = hasTrailer && kind === 'series' ? null : matcher.find(item);
  const listed = found && entryOf(found);
  // A portal's list may not have got as far as this title.
  const ownId = found?.status === 'unsure' && !tmdbId ? found.id : null;
  // An unsure match only counts for a title without a TMDB id. With one, the id stays null until
  // the match is certain.
  const id = listed?.id ?? ownId ?? null;
  const { isBookmarked, toggleWatchLater } = useWatchLater(
    id === null ? null : newBookmark({ ...item, listedName: listed ? nameOfTitle(listed) : undefined }, id),
    { name: name ?? item.title },
  );
  // A ref and not state, because a second tap must see the change at once and nothing on the
  // screen depends on it.
  const isOpeningTrailer = useRef(false);

  function recordHeroClick(action: 'play' | 'details' | 'trailer' | 'bookmark') {
    // Clicks are recorded by TMDB id, so a title without one leaves no record.
    if (!tmdbId) return;
    interactions.trackInteraction({
      tmdbId,
      interactionType: 'HERO_CLICK',
      mediaType: kind === 'series' ? 'SERIES' : 'MOVIE',
      metadata: { action, heroId: item.id, personalized: item.personalized },
    });
  }

  async function openHero(action: 'play' | 'details') {
    await beforeAction();
    // The screen may have closed during beforeAction. The click is then neither recorded nor
    // followed.
    if (!screen.isMounted()) return;
    recordHeroClick(action);
    await titleLinks.open('title', { ...linkToBackendTitle(item), rail: { name: 'hero', position: 0 } });
  }

  async function resumeHero(entry: CardItem) {
    await beforeAction();
    if (!screen.isMounted()) return;
    recordHeroClick('play');
    await launcher.playWatchItem(screen, entry);
  }

  async function playHeroTrailer() {
    // Not awaited, so that the request for the trailer can start in the meantime.
    void beforeAction();
    if (!tmdbId || isOpeningTrailer.current) return;
    isOpeningTrailer.current = true;
    recordHeroClick('trailer');
    try {
      const request = () => explorerService.getTrailer(tmdbId, kind);
      const address = await request().catch(() => pause(TRAILER_RETRY_MS).then(request));
      if (!screen.isMounted()) return;
      if (address) await openTrailer(screen, kit, name ?? item.title, address);
      else showInfoToast(screen, t('explorerScreen.noTrailerForMovie'));
    } catch (error) {
      ignoreExpectedFailure(error);
      showErrorToast(screen, t('explorerScreen.errorOpeningTrailer'));
    } finally {
      // Also reached by the early return above. If it stayed true, no further trailer could be
      // opened from here.
      isOpeningTrailer.current = false;
    }
  }

  function toggleHeroBookmark() {
    if (!kit.device.isTvDevice) recordHeroClick('bookmark');
    void toggleWatchLater();
  }

  const availability = useAvailability(item, { triesAllNames: true });
  // Either sign is enough. A title that is neither listed nor reported as missing has both
  // isPlayable and isMissing false, so a layout can tell an open question from a no.
  const isPlayable = id !== null || availability === 'listed';
  return {
    item,
    /** Null until it is known whether there is a logo. */
    name: name && nameBesideYear(name, item.year),
    look: lookOfHero(item, useShownTitle(item, { isWide: true })),
    logoUrl: item.logoUrl || images?.logos[0],
    tagline: item.tagline?.trim(),
    description: item.overview?.trim(),
    isPlayable,
    isMissing: !isPlayable && availability === 'missing',
    /** For films of the playlist, and for series that have no trailer. */
    myList: id !== null ? { isAdded: isBookmarked, toggle: toggleHeroBookmark } : null,
    playLabel: t(item.resume ? 'catalog.resume' : 'common.watch'),
    // Only a title with something to resume starts playing directly. For the others this opens the
    // title's page and records the click as play.
    onPlay: () => void (item.resume ? resumeHero(item.resume) : openHero('play')),
    onDetails: () => void openHero('details'),
    onTrailer: hasTrailer ? () => void playHeroTrailer() : undefined,
  };
}
