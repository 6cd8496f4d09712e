import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type NewBookmark, useDetailFavorite, useWatchLater } from '#features/library';
import type { RecommendationItem } from '#features/metadata';
import { openTrailer } from '#features/player';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { ProgressBar } from '../../parts/sections.tsx';
import styles from './title_actions.module.css';

/** The main button with the other controls: below it on phones, and beside it in wide windows. */
export function TitleActions({ primary, children }: { primary: ReactNode; children: ReactNode }) {
  const { isWideLayout } = useLayoutMetrics();
  return (
    <div className={isWideLayout ? styles.wide : styles.phone}>
      {primary}
      <div className={styles.others}>{children}</div>
    </div>
  );
}

export const WatchNowButton = ({
  label,
  onPress,
  busy = false,
  progress,
  glyph = 'play',
}: {
  label: string;
  onPress: (() => void) | undefined;
  busy?: boolean;
  progress?: number | undefined;
  glyph?: Glyph;
}) => (
  // A disabled button would lose the focus while the player is being prepared.
  <button
    type="button"
    className={styles.watch}
    aria-disabled={busy || !onPress}
    aria-busy={busy}
    onClick={busy ? undefined : onPress}
  >
    {busy ? <Spinner size={22} /> : <AppIcon glyph={glyph} size={26} />}
    <span>{label}</span>
    {progress !== undefined && <ProgressBar fraction={progress} className={styles.progress} />}
  </button>
);

/** One of the other controls. Without `onPress` it is disabled. */
export const TitleAction = ({
  glyph,
  label,
  onPress,
  active,
  busy = false,
  colour = 'var(--favourite-colour)',
}: {
  glyph: Glyph;
  label: string;
  onPress: (() => void) | undefined;
  /** The state of a toggle. */
  active?: boolean | undefined;
  busy?: boolean;
  /** The colour while it is active. */
  colour?: string;
}) => (
  <button
    type="button"
    className={styles.action}
    style={active ? { color: colour } : undefined}
    disabled={!onPress}
    aria-pressed={active}
    aria-busy={busy}
    onClick={busy ? undefined : onPress}
  >
    <span className={styles.icon}>{busy ? <Spinner size={20} /> : <AppIcon glyph={glyph} size="1em" />}</span>
    <span>{label}</span>
  </button>
);

/** It stays disabled until the details have settled, because a later source may know a better trailer. */
export function TrailerAction({
  title,
  trailerUrl,
  isSettled,
}: {
  title: string;
  trailerUrl: string | null | undefined;
  isSettled: boolean;
}) {
  const { t } = useTranslation();
  const { platform } = useKit();
  const screen = useScreen();
  const { isWideLayout } = useLayoutMetrics();
  const wideLabel = isSettled && !trailerUrl ? 'mediaDetail.noTrailer' : 'mediaDetail.watchTrailer';
  const play = (address: string) => {
    lightHaptic();
    void openTrailer(screen, { platform }, title, address);
  };
  return (
    <TitleAction
      glyph="trailer"
      label={t(isWideLayout ? wideLabel : 'mediaDetail.actionTrailer')}
      onPress={isSettled && trailerUrl ? () => play(trailerUrl) : undefined}
    />
  );
}

export function WatchLaterAction({ bookmark }: { bookmark: NewBookmark }) {
  const { t } = useTranslation();
  const { isBookmarked, toggleWatchLater } = useWatchLater(bookmark);
  return (
    <TitleAction
      glyph={isBookmarked ? 'watchLaterOn' : 'watchLaterOff'}
      label={t(isBookmarked ? 'playerControls.saved' : 'playerControls.toWatch')}
      active={isBookmarked}
      colour="var(--light-accent-colour)"
      onPress={() => void toggleWatchLater()}
    />
  );
}

/** Renders nothing for a title without a TMDB id. */
export function FavouriteAction({ item }: { item: RecommendationItem | null }) {
  const { t } = useTranslation();
  const { isFavorite, isBusy, toggleDetailFavorite } = useDetailFavorite(item, 'info');
  if (!item?.tmdbId) return null;
  return (
    <TitleAction
      glyph={isFavorite ? 'favouriteOn' : 'favouriteOff'}
      label={t('contentMessages.favorite')}
      active={isFavorite}
      busy={isBusy}
      onPress={() => void toggleDetailFavorite()}
    />
  );
}
