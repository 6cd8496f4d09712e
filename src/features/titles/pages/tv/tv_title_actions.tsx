import { useTranslation } from 'react-i18next';
import { type NewBookmark, useDetailFavorite, useWatchLater } from '#features/library';
import type { RecommendationItem } from '#features/metadata';
import { openTrailer } from '#features/player';
import type { Axis } from '#kit/focus/remote_keys.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useScreen } from '#kit/screen_context.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { TvRoundIconButton } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './tv_title_actions.module.css';

export const ACTIONS_SECTION = 0;

export interface TvAction {
  /** A button that keeps its id keeps the focus when others come and go. */
  readonly id: string;
  readonly label: string;
  readonly icon: Glyph;
  readonly isActive?: boolean;
  readonly isIconOnly?: boolean;
  readonly iconColour?: string | undefined;
  readonly onPress: () => void;
}

/** The buttons of a title. The first one has the focus when the page opens. */
export function TvDetailActionBar({
  actions,
  axis = 'horizontal',
}: {
  actions: readonly (TvAction | null)[];
  axis?: Axis;
}) {
  const shown = actions.filter((action) => action !== null);
  return (
    <TvFocusList section={ACTIONS_SECTION} axis={axis} itemCount={shown.length} className={styles[axis]}>
      {(nodeAt) =>
        shown.map(({ id, label, icon, isActive, isIconOnly, iconColour, onPress }, index) =>
          isIconOnly ? (
            <TvRoundIconButton
              key={id}
              icon={icon}
              label={label}
              iconColour={iconColour}
              focusNode={nodeAt(index)}
              onActivate={onPress}
            />
          ) : (
            <TvButton
              key={id}
              icon={icon}
              label={label}
              primary={isActive}
              autofocus={index === 0}
              focusNode={nodeAt(index)}
              onPressed={onPress}
            />
          ),
        )
      }
    </TvFocusList>
  );
}

/** The actions that all three pages offer. `trailer` is null without an address. */
export function useTvTitleActions(
  name: string,
  { bookmark, favourite }: { bookmark: NewBookmark | null; favourite: RecommendationItem | null },
  trailerUrl: string | null | undefined,
): { watchLater: TvAction; like: TvAction; trailer: TvAction | null } {
  const { t } = useTranslation();
  const services = useTitles();
  const screen = useScreen();
  const { isBookmarked, toggleWatchLater } = useWatchLater(bookmark, { confirms: false });
  const { isFavorite, toggleDetailFavorite } = useDetailFavorite(favourite);
  return {
    watchLater: {
      id: 'watchLater',
      label: t('tvV2.detail.watchLater'),
      icon: isBookmarked ? 'watchLaterOn' : 'watchLaterOff',
      isActive: isBookmarked,
      onPress: () => void toggleWatchLater(),
    },
    like: {
      id: 'like',
      label: t(isFavorite ? 'mediaDetail.liked' : 'mediaDetail.like'),
      icon: isFavorite ? 'favouriteOn' : 'favouriteOff',
      isActive: isFavorite,
      iconColour: isFavorite ? 'var(--favourite-colour)' : undefined,
      onPress: () => void toggleDetailFavorite(),
    },
    trailer: trailerUrl
      ? {
          id: 'trailer',
          label: t('mediaDetail.actionTrailer'),
          icon: 'trailer',
          onPress: () => void openTrailer(screen, services, name, trailerUrl),
        }
      : null,
  };
}
