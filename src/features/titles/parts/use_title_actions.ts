import { useTranslation } from 'react-i18next';
import { type NewBookmark, useDetailFavorite, useWatchLater } from '#features/library';
import type { RecommendationItem } from '#features/metadata';
import { openTrailer } from '#features/player';
import { useKit } from '#kit/kit_services.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';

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
  readonly name: string;
  readonly bookmark: NewBookmark | null;
  readonly favourite: RecommendationItem | null;
  readonly trailerUrl: string | null | undefined;
  /** False while a later source may still know a better trailer. */
  readonly isSettled: boolean;
}

/** Each toggle has the label of its button when it is off, then when it is on. */
const LABELS = {
  phone: {
    trailer: 'mediaDetail.actionTrailer',
    watchLater: ['playerControls.toWatch', 'playerControls.saved'],
    favourite: ['contentMessages.favorite', 'contentMessages.favorite'],
  },
  wide: {
    trailer: 'mediaDetail.watchTrailer',
    watchLater: ['playerControls.toWatch', 'playerControls.saved'],
    favourite: ['contentMessages.favorite', 'contentMessages.favorite'],
  },
  tv: {
    trailer: 'mediaDetail.actionTrailer',
    watchLater: ['tvV2.detail.watchLater', 'tvV2.detail.watchLater'],
    favourite: ['mediaDetail.like', 'mediaDetail.liked'],
  },
  tvExplorer: {
    trailer: 'mediaDetail.watchTrailer',
    watchLater: ['bookmark.add', 'playerControls.saved'],
    favourite: ['mediaDetail.like', 'mediaDetail.liked'],
  },
} as const;

/**
 * What can be done with a title besides playing it. Without a trailer a television has no button for it, and the touch
 * layout a disabled one, so that the others keep their places.
 */
export function useTitleActions(place: keyof typeof LABELS, target: ActionTarget) {
  const { t } = useTranslation();
  const { platform } = useKit();
  const screen = useScreen();
  const isTv = place === 'tv' || place === 'tvExplorer';
  const { name, bookmark, favourite, trailerUrl, isSettled } = target;
  const { isBookmarked, toggleWatchLater } = useWatchLater(bookmark, { confirms: place !== 'tv' });
  const { isFavorite, isBusy, toggleDetailFavorite } = useDetailFavorite(
    favourite,
    isTv ? 'success' : 'info',
  );
  const labels = LABELS[place];
  const hasNoTrailer = place === 'wide' && isSettled && !trailerUrl;

  const trailer: TitleAction = {
    id: 'trailer',
    label: t(hasNoTrailer ? 'mediaDetail.noTrailer' : labels.trailer),
    icon: 'trailer',
    onPress: trailerUrl && (isSettled || isTv) ? () => play(trailerUrl) : undefined,
  };
  const watchLater: TitleAction = {
    id: 'watchLater',
    label: t(labels.watchLater[Number(isBookmarked)]!),
    icon: isBookmarked ? 'watchLaterOn' : 'watchLaterOff',
    isActive: isBookmarked,
    colour: 'var(--light-accent-colour)',
    onPress: () => void toggleWatchLater(),
  };
  const like: TitleAction = {
    id: 'like',
    label: t(labels.favourite[Number(isFavorite)]!),
    icon: isFavorite ? 'favouriteOn' : 'favouriteOff',
    isActive: isFavorite,
    isBusy,
    colour: 'var(--favourite-colour)',
    onPress: () => void toggleDetailFavorite(),
  };
  function play(address: string) {
    lightHaptic();
    void openTrailer(screen, { platform }, name, address);
  }
  return { trailer: trailerUrl || !isTv ? trailer : null, watchLater, like };
}
