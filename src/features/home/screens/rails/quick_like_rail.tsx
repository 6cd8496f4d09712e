/*
 * Shows a row of suggested titles that the viewer can like with one tap, and counts the likes
 * towards recommendations. The suggestions are loaded when the rail mounts, and a spinner holds
 * their place until then. A tap goes through `toggleLike`, which changes the favourites store; the
 * header and the cards listen to that store themselves. Once enough titles are liked, a new like
 * makes the home feed reload For You, and the header says so meanwhile.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Resource } from '#core/resource.ts';
import { keyOfTitle, lookOf } from '#core/titles.ts';
import { useCatalogueMatcher } from '#features/catalogue';
import { type FavouriteItem, type FavouritesStore, useLibrary } from '#features/library';
import { Rail, useDiscoveryLayout } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TV_POSTER, TV_RAIL } from '#kit/tv_detail/tv_rail.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useHome } from '../../home_services.ts';
import styles from './quick_like_rail.module.css';

const LIKES_NEEDED = 3;
/**
 * Design units, multiplied by the television scale below. The margin is the inset on all four
 * sides of the row.
 */
const SIZES = {
  phone: { width: 112, gap: 10, margin: 14 },
  desktop: { width: 140, gap: 14, margin: 18 },
  tv: { width: TV_POSTER.width, gap: TV_RAIL.gap, margin: 24 },
};

/**
 * Films and series count together, and the cap keeps the header from passing its goal: two films
 * and four series give 3, shown as 3/3.
 */
const countLikes = ({ favouriteFilms, favouriteSeries }: FavouritesStore) =>
  Math.min(LIKES_NEEDED, favouriteFilms.length + favouriteSeries.length);

/** Stands in for For You until the viewer has liked enough titles to get recommendations. */
export function QuickLikeRail() {
  const { t } = useTranslation();
  const scale = useTvScaleFactor();
  const edge = useLayoutMetrics().pageEdgePadding * scale;
  const { width, gap, margin } = SIZES[useDiscoveryLayout()];
  const { homeFeed } = useHome();
  const { favourites, favouriteSuggestions } = useLibrary();
  const matcher = useCatalogueMatcher();
  // The initialiser runs once per mount, so renders share one resource and the effect below does
  // not load again.
  const [picks] = useState(
    () =>
      new Resource<readonly FavouriteItem[]>({
        scope: () => 'picks',
        fetch: () => favouriteSuggestions.loadPicksRail(),
        askAgain: {},
      }),
  );
  useEffect(() => {
    void picks.load();
    return () => picks.reset();
  }, [picks]);
  useAskAgain(picks);
  const hasFailed = useNotifier(picks, ({ state }) => state.kind === 'failed');
  const found = useNotifier(picks, ({ value }) => value);
  // Has no value until the picks arrive, which is different from an empty list: the first shows
  // the spinner, the second hides the rail.
  const candidates = found && matcher.shown(found);
  const [isUnlocking, setIsUnlocking] = useState(false);
  // A ref, because a like that finishes during a reload must see it at once. State read from an
  // older render would still say that nothing is running.
  const reload = useRef<Promise<void> | null>(null);

  async function toggleLike(item: FavouriteItem) {
    lightHaptic();
    // Has to be read before the toggle, which changes the answer.
    const wasLiked = favourites.isFavourite(item.tmdbId, item.kind);
    if (!(await favourites.toggleVodFavourite(item))) return;
    // Removing a like never starts a reload, and neither does a like made while one is running.
    // The count is capped but still meets the goal, so a fourth like reloads again.
    if (wasLiked || reload.current || countLikes(favourites) < LIKES_NEEDED) return;
    mediumHaptic();
    setIsUnlocking(true);
    reload.current = homeFeed.reloadForYou();
    await reload.current;
    reload.current = null;
    setIsUnlocking(false);
  }

  if (hasFailed || candidates?.length === 0) return null;
  const inset = margin * scale;
  // The spinner's box adds the inset above and below to this, as the row does, so the page does
  // not jump when the picks arrive. On a phone at scale 1 that is 168 + 28 = 196.
  const height = 1.5 * width * scale;
  return (
    <section
      aria-label={t('explorer.quickLike.title')}
      className={styles.box}
      style={{ marginInline: edge, '--inset': `${inset}px` }}
    >
      <QuickLikeHeader isUnlocking={isUnlocking} />
      {candidates ? (
        <Rail
          items={candidates}
          keyOf={keyOfTitle}
          itemWidth={width * scale}
          itemHeight={height}
          gap={gap * scale}
          padding={{ start: inset, end: inset, top: inset, bottom: inset }}
        >
          {(item, _, focusNode) => (
            <QuickLikeCard item={item} onTap={() => void toggleLike(item)} focusNode={focusNode} />
          )}
        </Rail>
      ) : (
        <div className={styles.loading} style={{ height: height + 2 * inset }}>
          <Spinner size={24} label={t('common.loading')} />
        </div>
      )}
    </section>
  );
}

function QuickLikeHeader({ isUnlocking }: { isUnlocking: boolean }) {
  const { t } = useTranslation();
  // The count is followed here, so a like updates the header without rendering the whole rail.
  const count = useNotifier(useLibrary().favourites, countLikes);
  return (
    <header className={styles.header}>
      <i>
        <AppIcon glyph="favouriteOn" size="1.5em" />
      </i>
      <div>
        <h2>{t('explorer.quickLike.title')}</h2>
        <p data-unlocking={isUnlocking || undefined}>
          {t(isUnlocking ? 'explorer.quickLike.unlocking' : 'explorer.quickLike.subtitle')}
        </p>
        <div className={styles.progress} data-started={count > 0 || undefined}>
          {Array.from({ length: LIKES_NEEDED }, (_, index) => (
            <i key={index} data-filled={index < count || undefined} />
          ))}
          {isUnlocking ? (
            <Spinner size={14} label={t('common.loading')} />
          ) : (
            <b dir="ltr">{`${count}/${LIKES_NEEDED}`}</b>
          )}
        </div>
      </div>
    </header>
  );
}

function QuickLikeCard({ item, ...card }: { item: FavouriteItem; onTap: () => void; focusNode: FocusNode }) {
  const { t } = useTranslation();
  // TMDB numbers films and series separately, so the kind is needed along with the id.
  const isLiked = useNotifier(useLibrary().favourites, (favourites) =>
    favourites.isFavourite(item.tmdbId, item.kind),
  );
  // Names what a tap will do, not the present state.
  const action = t(isLiked ? 'explorer.quickLike.unlike' : 'explorer.quickLike.like');
  return (
    <PressableSurface {...card} shape="poster" cornerRadius={12} label={`${action} ${item.title}`}>
      {() => (
        <div className={styles.card} data-liked={isLiked || undefined}>
          <TitlePicture title={lookOf(item)} frame="upright" className={styles.picture} />
          <i>
            <AppIcon glyph={isLiked ? 'favouriteOn' : 'favouriteOff'} size="1.3em" />
          </i>
        </div>
      )}
    </PressableSurface>
  );
}
