import { useTranslation } from 'react-i18next';
import { type FavouriteItem, type NewBookmark, useDetailFavourite, useWatchLater } from '#features/library';
import { openTrailer } from '#features/player';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useTitles } from '../titles_services.ts';

/** One button of a title page. */
export interface TitleAction {
  /** A button that keeps its id keeps the focus when others come and go. */
  readonly id: string;
  readonly label: string;
  readonly icon: Glyph;
  /** The state of a toggle. */
  readonly isActive?: boolean | undefined;
  readonly isBusy?: boolean;
  /** The colour while it is active. */
  readonly colour?: string;
  /** Without it the button is disabled. */
  readonly onPress: (() => void) | undefined;
}

interface ActionTarget {
  /** As the page shows it. */
  readonly name: string;
  readonly bookmark: NewBookmark | null;
  readonly favourite: FavouriteItem | null;
  readonly trailerUrl: string | null | undefined;
  /** False while a later source may still know a better trailer. */
  readonly isSettled: boolean;
}

/**
 * What can be done with a title besides playing it. A button whose data is missing is disabled, so
 * that the others keep their places. It is left out where that data can never come, and on a
 * television without a trailer.
 */
export function useTitleActions(place: 'touch' | 'tv', target: ActionTarget) {
  const { t } = useTranslation();
  const { platform } = useTitles();
  const screen = useScreen();
  const isTv = place === 'tv';
  const { name, bookmark, favourite, trailerUrl, isSettled } = target;
  const { isBookmarked, toggleWatchLater } = useWatchLater(bookmark, { confirms: !isTv, name });
  const hasFilmData = useOffer('filmData');
  const { isFavourite, isBusy, toggleDetailFavourite } = useDetailFavourite(
    favourite,
    isTv ? 'success' : 'info',
  );

  const trailer: TitleAction = {
    id: 'trailer',
    label: t('mediaDetail.actionTrailer'),
    icon: 'trailer',
    onPress: trailerUrl && (isSettled || isTv) ? () => play(trailerUrl) : undefined,
  };
  const watchLater: TitleAction = {
    id: 'watchLater',
    label: t(isBookmarked ? 'playerControls.saved' : 'playerControls.toWatch'),
    icon: isBookmarked ? 'watchLaterOn' : 'watchLaterOff',
    isActive: isBookmarked,
    colour: 'var(--light-accent-colour)',
    onPress: bookmark ? () => void toggleWatchLater() : undefined,
  };
  const like: TitleAction = {
    id: 'like',
    label: t('contentMessages.favorite'),
    icon: isFavourite ? 'favouriteOn' : 'favouriteOff',
    isActive: isFavourite,
    isBusy,
    colour: 'var(--favourite-colour)',
    onPress: toggleDetailFavourite,
  };
  function play(address: string) {
    lightHaptic();
    void openTrailer(screen, { platform }, name, address);
  }
  return {
    trailer: trailerUrl || (!isTv && hasFilmData) ? trailer : null,
    watchLater,
    like: favourite || hasFilmData ? like : null,
  };
}
