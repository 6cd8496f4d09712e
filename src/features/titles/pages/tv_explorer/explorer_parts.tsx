/*
 * Offers the like and the trailer action as self-contained components, which fetch their state and
 * services from hooks and draw through `DetailActionButton`.
 */
import { useTranslation } from 'react-i18next';
import { useDetailFavorite } from '#features/library';
import type { RecommendationItem } from '#features/metadata';
import { openTrailer } from '#features/player';
import { useKit } from '#kit/kit_services.ts';
import { useScreen } from '#kit/screen_context.ts';
import { DetailActionButton } from './detail_rows.tsx';

/**
 * The label follows `isFavorite` from the library hook, so the button keeps no state that could
 * disagree with it. The toggle's promise is not awaited.
 */
export function LikeButton({ item }: { item: RecommendationItem | null }) {
  const { t } = useTranslation();
  const { isFavorite, isBusy, toggleDetailFavorite } = useDetailFavorite(item);
  return (
    <DetailActionButton
      glyph={isFavorite ? 'favouriteOn' : 'favouriteOff'}
      label={t(isFavorite ? 'mediaDetail.liked' : 'mediaDetail.like')}
      active={isFavorite}
      busy={isBusy}
      onPress={() => void toggleDetailFavorite()}
    />
  );
}

/** Renders nothing without a trailer. */
export function TrailerButton({
  title,
  trailerUrl,
}: {
  title: string;
  trailerUrl: string | null | undefined;
}) {
  const { t } = useTranslation();
  const { platform } = useKit();
  const screen = useScreen();
  // An empty address counts as no trailer too. The check stands after the hooks, so their order
  // stays the same when an address arrives in a later render.
  if (!trailerUrl) return null;
  return (
    <DetailActionButton
      glyph="trailer"
      label={t('mediaDetail.watchTrailer')}
      onPress={() => void openTrailer(screen, { platform }, title, trailerUrl)}
    />
  );
}
