/*
 * Builds two rails of the home: the start of the viewer's bookmarks, and one title for each actor
 * spotlight. Both lay out their cards with `Shelf` and open pages through `titleLinks`. Bookmarks
 * appear either as upright tiles or as wide cards, and the rail makes that choice once for the
 * whole row, because the size of the shelf depends on it. The wide cards of both rails share one
 * frame, which puts texts and a badge over the picture.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import { useCatalogue } from '#features/catalogue';
import { type Bookmark, bookmarkLink, keyOfBookmark, titleOfBookmark, useLibrary } from '#features/library';
import { type ActorSpotlight, useShownTitle } from '#features/metadata';
import { SeeAllCard, StarRating, UprightTile, useDiscoveryLayout, useUprightSize } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import type { RowForm } from '#kit/images/choose_picture.ts';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useHome } from '../../home_services.ts';
import styles from './picture_rails.module.css';
import { showRemovalSheet } from './removal_sheet.tsx';
import { Shelf, ShelfCard } from './shelf.tsx';
import { useRowForm } from './use_row_form.ts';

const MOST_BOOKMARKS = 10;
/**
 * Stands among the bookmarks as the last item. Comparing with it tells the two kinds of item
 * apart, and it serves as its own key.
 */
const SEE_ALL = 'all' as const;
const WIDE_SIZES = {
  phone: { width: 280, height: 168, gap: 14 },
  desktop: { width: 340, height: 196, gap: 18 },
  tv: { width: 300, height: 170 },
};

/** The start of the watch-later list. Its last card opens the whole of it. */
export function BookmarksRail() {
  const { t } = useTranslation();
  const layout = useDiscoveryLayout();
  const scale = useTvScaleFactor();
  const screen = useScreen();
  const { openWatchLater } = useHome();
  const items = useNotifier(useLibrary().bookmarks, (store) => store.bookmarks);
  // Ten bookmarks fill the row without a last card. With eleven, ten are shown and the last card
  // gives the full count of 11.
  const hasMore = items.length > MOST_BOOKMARKS;
  const form = useRowForm(items);
  const uprightSize = useUprightSize();
  // `WIDE_SIZES` applies only to the wide form. In the upright form the last card works out its
  // height from the width, so a width of 120 gives 180 before scaling.
  const size = form === 'upright' ? uprightSize : WIDE_SIZES[layout];
  return (
    <Shelf
      title={t('bookmark.sectionTitle')}
      items={[...items.slice(0, MOST_BOOKMARKS), ...(hasMore ? [SEE_ALL] : [])]}
      keyOf={(item) => (item === SEE_ALL ? item : keyOfBookmark(item))}
      size={size}
    >
      {(item, _, focusNode) =>
        item === SEE_ALL ? (
          <SeeAllCard
            glyph="watchLaterOn"
            detail={t('explorer.collectionTitleCount', { count: items.length })}
            height={(form === 'upright' ? 1.5 * size.width : size.height) * scale}
            focusNode={focusNode}
            onTap={() => openWatchLater(screen)}
          />
        ) : (
          <BookmarkCard bookmark={item} form={form} focusNode={focusNode} />
        )
      }
    </Shelf>
  );
}

/**
 * The hooks run for both forms, so they have to stay above the early return for upright tiles.
 */
function BookmarkCard({
  bookmark,
  form,
  focusNode,
}: {
  bookmark: Bookmark;
  form: RowForm;
  focusNode: FocusNode;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const isTv = useDiscoveryLayout() === 'tv';
  const { titleLinks } = useHome();
  const { bookmarks } = useLibrary();
  const { catalogueMatcher } = useCatalogue();
  const title = titleOfBookmark(bookmark);
  const shown = useShownTitle(title, { isWide: form === 'wide' });
  // Waits for the sheet to close and removes the bookmark only if the answer is true. Closing the
  // sheet without a choice changes nothing.
  const offerRemoval = async ({ streamId, mediaType }: Bookmark) => {
    if (await showRemovalSheet(screen, shown.label, t('bookmark.removeFromList')))
      await bookmarks.removeBookmarkItem(streamId, mediaType);
  };
  // Both forms of the card spread this object, so a tap and a long press do the same on either.
  // Television gets no long press. The link is worked out at the tap and not at each render.
  const surface = {
    focusNode,
    onTap: () => void titleLinks.open('title', bookmarkLink(bookmark, catalogueMatcher)),
    onLongPress: isTv ? undefined : () => void offerRemoval(bookmark),
  };
  if (form === 'upright') return <UprightTile item={{ ...title, rating: bookmark.rating }} {...surface} />;
  return (
    <ShelfCard label={shown.label} {...surface}>
      <CinematicCard title={shown} badge={<AppIcon glyph="watchLaterOn" size="1.3em" />}>
        <h3 dir="auto">{shown.name}</h3>
        <p className={styles.facts}>
          {bookmark.year && <span>{bookmark.year}</span>}
          <StarRating rating={bookmark.rating ?? null} />
          <span>{t(`searchResult.${bookmark.mediaType}`)}</span>
        </p>
      </CinematicCard>
    </ShelfCard>
  );
}

/** One title of each actor whom the viewer likes. A card opens the actor's page. */
export function ActorSpotlightRail({ spotlights }: { spotlights: readonly ActorSpotlight[] }) {
  const { t } = useTranslation();
  const { titleLinks } = useHome();
  const { responsiveValue } = useLayoutMetrics();
  // The television size has no gap of its own, since `Shelf` falls back to 0 and takes the spacing
  // from `useRailSpace`.
  const size =
    useDiscoveryLayout() === 'tv'
      ? { width: 340, height: 212 }
      : { width: responsiveValue(300, 340, 380), height: responsiveValue(200, 220, 260), gap: 14 };
  // Passes on the name and the pictures that the card already has. A null picture becomes
  // undefined, so the link carries no null.
  const open = ({ actorId, actorName, actorPhoto, title }: ActorSpotlight) =>
    void titleLinks.open('person', {
      tmdbId: actorId,
      name: actorName,
      photoUrl: actorPhoto ?? undefined,
      backdropUrl: title.backdropUrl ?? undefined,
    });
  return (
    <Shelf
      title={t('explorer.yourActors')}
      items={spotlights}
      keyOf={({ actorId }) => `${actorId}`}
      size={size}
    >
      {(spotlight, _, focusNode) => (
        <ShelfCard label={spotlight.actorName} focusNode={focusNode} onTap={() => open(spotlight)}>
          <ActorSpotlightCard spotlight={spotlight} />
        </ShelfCard>
      )}
    </Shelf>
  );
}

function ActorSpotlightCard({ spotlight }: { spotlight: ActorSpotlight }) {
  // A rating that is missing or 0 gives no badge. Without a photo the first character of the name
  // stands in, and spreading the string keeps a character made of two code units whole. An empty
  // name gives a question mark.
  const { actorName, title, rating, tagline } = spotlight;
  const scale = useTvScaleFactor();
  const shown = useShownTitle(title, { isWide: true });
  return (
    <CinematicCard title={shown} badge={!!rating && rating > 0 && <StarRating rating={rating} />}>
      <TitleLogo
        logoAddress={spotlight.logoUrl}
        maxWidth={220 * scale}
        maxHeight={44 * scale}
        fallback={<h3 dir="auto">{shown.name}</h3>}
      />
      {tagline && <q dir="auto">{tagline}</q>}
      <p className={styles.actor}>
        <NetworkImage
          address={spotlight.actorPhoto}
          width={32 * scale}
          height={32 * scale}
          alignment="50% 25%"
          fallback={[...actorName][0] ?? '?'}
        />
        <bdi>{actorName}</bdi>
      </p>
    </CinematicCard>
  );
}

interface CinematicCardProps {
  title: TitleLook;
  /**
   * A falsy badge leaves out its corner element altogether, so callers can pass the result of a
   * condition.
   */
  badge: ReactNode;
  children: ReactNode;
}

/** A picture with texts along its bottom edge and a badge in its corner. */
const CinematicCard = ({ title, badge, children }: CinematicCardProps) => (
  <>
    <TitlePicture title={title} frame="wide" isNamed>
      <span className={styles.caption}>{children}</span>
    </TitlePicture>
    {badge && <span className={styles.badge}>{badge}</span>}
  </>
);
