/*
 * Shows similar titles as wide artwork cards, with a spinner while the list is still null. The
 * outer component caps the list and chooses between grid and strip, while each card works out for
 * itself whether its title is in the active playlist. A card's logo is requested only once the
 * card reports being near, so the nearness hook has to feed the logo hook.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useCatalogMatcher } from '#features/catalogue';
import type { MediaItem } from '#features/metadata';
import { AvailabilityBadge, useIsNear } from '#features/posters';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { Inset, Strip, TitleSection } from '../../parts/sections.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './similar_cards.module.css';

/**
 * These limit the cards that are drawn, not the count in the heading: with 25 items a wide window
 * shows 9 cards and passes 25 as the count.
 */
const MOST_IN_STRIP = 10;
const MOST_IN_GRID = 9;

/** Similar titles on wide cards. `items` is null while they are loading. */
export function SimilarCards({
  items,
  onOpen,
}: {
  items: readonly MediaItem[] | null;
  onOpen: (item: MediaItem) => void;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  // Null gets past this check, because `items?.length` is then undefined and not 0. Loading
  // therefore keeps the section on the page, and an empty result removes it.
  if (items?.length === 0) return null;
  // Stays undefined while `items` is null, which selects the spinner below. The key joins kind and
  // id so that a film and a series with the same id stay apart.
  const cards = items
    ?.slice(0, isWideLayout ? MOST_IN_GRID : MOST_IN_STRIP)
    .map((item) => <SimilarCard key={`${item.kind} ${item.id}`} item={item} onOpen={() => onOpen(item)} />);
  return (
    <TitleSection title={t('mediaDetail.similarContent')} count={isWideLayout ? items?.length : undefined}>
      {!cards ? (
        <div className={styles.loading}>
          <Spinner size={28} />
        </div>
      ) : isWideLayout ? (
        <Inset>
          <div className={styles.grid}>{cards}</div>
        </Inset>
      ) : (
        <Strip gap={14}>{cards}</Strip>
      )}
    </TitleSection>
  );
}

function SimilarCard({ item, onOpen }: { item: MediaItem; onOpen: () => void }) {
  const { t } = useTranslation();
  const { kind, tmdbId, title, year, isAvailableInPlaylist: knownAvailable } = item;
  // What the item already says about availability goes in as `knownAvailable`, but the matcher's
  // answer decides both the label and the badge.
  const isAvailable = useCatalogMatcher().isInActivePlaylist({ kind, tmdbId, title, year, knownAvailable });
  // `box` must stay attached to an element of the card, here the text block, or nothing is
  // measured and the logo is not requested.
  const { box, isNear } = useIsNear();
  const logoUrl = useLogo(item, isNear);
  // The fallback applies only to a null or undefined average. A result of 0 hides the star, the
  // number and the dot, while 7.86 is shown as 7.9.
  const rating = item.voteAverage ?? item.rating;
  return (
    <button
      type="button"
      className={styles.card}
      aria-label={isAvailable ? title : t('common.unavailableInPlaylist', { title })}
      onClick={onOpen}
    >
      <NetworkImage
        address={item.backdropUrl ?? item.imageUrl}
        className={styles.artwork}
        fallback={<AppIcon glyph="filmPlaceholder" size={40} colour="#ffffff3d" />}
      />
      <span className={styles.badge}>
        <AvailabilityBadge available={isAvailable} size={28} />
      </span>
      <div ref={box} className={styles.text}>
        <TitleLogo logoAddress={logoUrl} maxWidth={200} maxHeight={50} fallback={<b dir="auto">{title}</b>} />
        <small>
          {year}
          {!!year && !!rating && <span>•</span>}
          {!!rating && <AppIcon glyph="star" size={14} colour="var(--amber-colour)" />}
          {!!rating && rating.toFixed(1)}
        </small>
      </div>
    </button>
  );
}

/** Each logo costs a request, so it is fetched only for a card that the viewer is about to see. */
function useLogo({ tmdbId, kind }: MediaItem, isNear: boolean) {
  const { explorerService } = useTitles();
  const [logoUrl, setLogoUrl] = useState<string | null>(null);
  // `isNear` is a dependency so that the request starts when the card comes near. Without a
  // `tmdbId` there is nothing to ask for, and the logo stays null.
  useEffect(() => {
    if (isNear && tmdbId)
      void explorerService.fetchCardArt(tmdbId, kind).then((art) => setLogoUrl(art.logoUrl));
  }, [explorerService, isNear, tmdbId, kind]);
  return logoUrl;
}
