/*
 * Builds three poster rails for the home: community trends, titles chosen from what was watched,
 * and films new to the playlist. The first two show items of the home feed and open them through
 * `openFromRail` with the name and position of their rail. The third works on films of the
 * playlist: it shows them by date where the dates are usable, and otherwise looks up the feed's
 * new releases in the catalogue. Each of them shows nothing when its source has nothing to offer.
 */
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { catalogueIdOf, keyOfTitle, lookOf } from '#core/titles.ts';
import { itemYear, linkToTitle, useCatalogue } from '#features/catalogue';
import { type BackendTitle, genreLabel, type TasteProfile } from '#features/metadata';
import { AvailabilityBadge, FilmRail, StarRating, UprightTile, useDiscoveryLayout } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { formatList } from '#kit/theme/formats.ts';
import { TV_POSTER } from '#kit/tv_detail/tv_rail.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Film } from '#provider/catalogue/records.ts';
import { useHome } from '../../home_services.ts';
import { useOpenFromRail } from '../use_open_from_rail.ts';
import { useUntilReopened } from '../use_opening.ts';
import styles from './poster_rails.module.css';
import { Shelf } from './shelf.tsx';
import { useIsStandIn } from './use_row_form.ts';

// The posters are as large as those of the other rails. The rest is room for the rank and the texts, which a
// shelf of the television adds by itself.
const RANKED_SIZES = {
  phone: { width: 154, height: 206, gap: 8 },
  desktop: { width: 192, height: 251, gap: 12 },
  tv: { width: 180, height: TV_POSTER.height, caption: 'name' },
} as const;
/**
 * The caption makes `Shelf` add room for a second line of text on television, where the ranked
 * posters ask for a name only. `as const` keeps the caption a literal, since a plain string would
 * not fit the type of `size`.
 */
const RATED_SIZES = {
  phone: { width: 120, height: 222, gap: 10 },
  desktop: { width: 150, height: 267, gap: 14 },
  tv: { ...TV_POSTER, caption: 'detail' },
} as const;

/** What the community watches most. A list that merely repeats TMDB's is not shown. */
export function TrendingRail() {
  const { t } = useTranslation();
  const openFromRail = useOpenFromRail();
  const trending = useNotifier(useHome().homeFeed, (feed) => feed.communityTrending);
  return (
    <Shelf
      title={t('explorer.trending')}
      badge={{ glyph: 'trending', label: t('explorer.trendingBadge'), colour: 'var(--light-accent-colour)' }}
      items={trending?.source === 'community' ? trending.items : []}
      keyOf={keyOfTitle}
      size={RANKED_SIZES[useDiscoveryLayout()]}
    >
      {(item, index, focusNode) => (
        <div className={styles.ranked}>
          <span className={styles.rank}>{item.rank}</span>
          <PosterCard
            item={item}
            onTap={() => openFromRail(item, 'live_popular', index)}
            focusNode={focusNode}
          />
        </div>
      )}
    </Shelf>
  );
}

export function BecauseYouWatchedRail() {
  const { t } = useTranslation();
  const openFromRail = useOpenFromRail();
  const size = RATED_SIZES[useDiscoveryLayout()];
  const scale = useTvScaleFactor();
  // Takes the first section that has items. Empty sections are passed over, and later ones are not
  // shown.
  const section = useNotifier(useHome().homeFeed, ({ becauseYouWatched }) =>
    becauseYouWatched?.find(({ items }) => items.length > 0),
  );
  if (!section) return null;
  const { title } = section.source;
  // This title is a marker for a section that does not come from a single watched title, so it
  // must not reach the heading. Such a section gets a general heading and a line about the
  // viewer's taste, and no picture of a source.
  const isPooled = title === 'aggregated';
  return (
    <Shelf
      title={isPooled ? t('explorer.forYouToo') : t('explorer.becauseYouWatched', { title })}
      subtitle={isPooled ? tasteLine(t, section.basedOn) : null}
      stacksSubtitle
      leading={
        !isPooled && (
          <TitlePicture
            title={lookOf(section.source)}
            frame="fan"
            width={28 * scale}
            height={40 * scale}
            className={styles.source}
          />
        )
      }
      items={section.items}
      keyOf={keyOfTitle}
      size={size}
    >
      {(item, index, focusNode) => (
        <PosterCard
          item={item}
          onTap={() => openFromRail(item, 'because_watched', index)}
          focusNode={focusNode}
          showsRating
        />
      )}
    </Shelf>
  );
}

/**
 * Names at most two genres and the first decade. Genres Drama, Crime and War with the decade 1990
 * give Drama and Crime followed by 1990s. Without genres, the line is a general one if there are
 * favourite actors, and otherwise null.
 */
function tasteLine(t: TFunction, { topGenres, topDecades: [decade], favoriteActorNames }: TasteProfile) {
  if (topGenres.length === 0) return favoriteActorNames.length > 0 ? t('explorer.forYouTooSubtitle') : null;
  const genres = topGenres.slice(0, 2).map((genre) => genreLabel(t, genre));
  return t('explorer.forYouTooBasedOn', { taste: formatList(t, genres) + (decade ? ` · ${decade}s` : '') });
}

interface PosterCardProps {
  item: BackendTitle;
  onTap: () => void;
  focusNode: FocusNode;
  showsRating?: boolean;
}

/**
 * The rest of the props, the tap and the focus node, go to the tile unchanged.
 */
const PosterCard = ({ item, showsRating = false, ...surface }: PosterCardProps) => (
  <UprightTile item={item} detail={showsRating && <StarRating rating={item.rating} />} {...surface}>
    <span className={styles.availability}>
      <AvailabilityBadge title={item} size={22} />
    </span>
  </UprightTile>
);

/**
 * Counted after the lookup in the playlist, so releases that the viewer does not have do not help
 * to reach it.
 */
const FEWEST_RELEASES = 4;
/**
 * In 2025 the limit is 2020, so a film of 2021 counts as new and one of 2020 does not. Only the
 * first release is tested, and an unknown year counts as old.
 */
const NEW_FOR_YEARS = 5;

/** Providers that stamp their whole catalogue with one date say nothing about what is new. */
export const hasVariedAddedDates = (films: readonly Pick<Film, 'addedAt'>[]) =>
  films.length >= 4 && new Set(films.flatMap(({ addedAt }) => addedAt || [])).size >= 2;

/**
 * What was added last or, for lists without dates, the latest releases that the home does not show elsewhere.
 */
export function RecentlyAddedRail() {
  const { t } = useTranslation();
  const { titleLinks, homeFeed, titleRows } = useHome();
  const { films: store } = useCatalogue();
  const films = useNotifier(store, () => titleRows.films.recent());
  // The releases are looked up below.
  useNotifier(store, (films) => films.revision);
  const feed = useNotifier(homeFeed, (home) => home.feed);
  // Needs at least four films and two different dates among them. Films without a date add none.
  const isDated = hasVariedAddedDates(films);
  // A release stays only if it leads to a visible film of the active playlist. With usable dates
  // the list is left empty, as it is not needed.
  const releases = (isDated ? [] : (feed?.newReleases ?? [])).flatMap(({ item }) => {
    const id = item && catalogueIdOf(item, store.activePlaylistId);
    const film = id ? store.byId(id) : null;
    return film && store.isVisible(film) ? [film] : [];
  });
  const isShown = isDated || releases.length >= FEWEST_RELEASES;
  // Held while the row is shown, so that feed data arriving late do not change it in front of the
  // viewer. As a hook it has to come before the early return.
  const isStandIn = useUntilReopened(useIsStandIn(), isShown);
  if (!isShown) return null;
  // The home shows the newest films further up, and a small list has only old ones left.
  const areNew = !!releases[0] && (itemYear(releases[0]) ?? 0) > new Date().getFullYear() - NEW_FOR_YEARS;
  const releasesTitle = areNew ? t('catalog.hubRecent') : t('search.movies');
  return (
    <FilmRail
      title={isDated ? t('explorerScreen.recentlyAdded') : releasesTitle}
      items={isDated ? films : releases}
      onTap={(film) => void titleLinks.open('title', linkToTitle(film))}
      newBadge={isDated}
      isStandIn={isStandIn}
      isUnordered={!isDated}
    />
  );
}
