import { useCatalogMatcher } from '#features/catalogue';
import { type FilmographyCredit, kindOfItem, type RecommendationItem } from '#features/metadata';
import { AvailabilityBadge } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './film_cards.module.css';

export interface FilmPressProps {
  onTap: () => void;
  focusNode?: FocusNode | undefined;
  scrollAlignment?: number;
  autofocus?: boolean;
}

/** Dimmed when the film is not in the playlist. The size is in pixels. */
export const DimmablePoster = ({
  address,
  width,
  height,
  radius,
  isDimmed,
}: {
  address: string | null;
  width: number;
  height: number;
  radius: number;
  isDimmed: boolean;
}) => (
  <NetworkImage
    address={address}
    width={width}
    height={height}
    className={styles.poster}
    style={{ borderRadius: tvScaled(radius), opacity: isDimmed ? 0.52 : 1 }}
    fallback={<AppIcon glyph="filmPlaceholder" size="30%" />}
  />
);

/** One film of a saga on a person's page. On a television its caption shows only while it has the focus. */
export function NumberedFilmCard({
  credit,
  number,
  accentColour,
  available,
  ...press
}: FilmPressProps & {
  credit: Pick<FilmographyCredit, 'title' | 'year' | 'posterUrl'>;
  number: number;
  accentColour: string;
  available: boolean;
}) {
  const scale = useTvScaleFactor();
  return (
    <div className={styles.card} style={{ width: 105 * scale }}>
      <PressableSurface
        shape="poster"
        cornerRadius={7}
        showRing
        scrollAlignment={0.5}
        label={`${number}. ${credit.title}`}
        {...press}
      >
        {() => (
          <div className={styles.face}>
            <DimmablePoster
              address={credit.posterUrl}
              width={105 * scale}
              height={157.5 * scale}
              radius={7}
              isDimmed={!available}
            />
            <span className={styles.number} style={{ borderColor: accentColour }}>
              {number}
            </span>
            {available && (
              <AppIcon glyph="checkCircle" size={tvScaled(15)} colour="#22c55e" className={styles.check} />
            )}
          </div>
        )}
      </PressableSurface>
      <p className={styles.caption} dir="auto">
        {credit.title}
        <small>{credit.year}</small>
      </p>
    </div>
  );
}

/** A film of a collection. The size is the picture's, in pixels; the caption needs 50 design units below it. */
export function CollectionFilmCard({
  item,
  width,
  height,
  ...press
}: FilmPressProps & { item: RecommendationItem; width: number; height: number }) {
  const { title, tmdbId, year } = item;
  const kind = kindOfItem(item);
  const matcher = useCatalogMatcher();
  const available =
    kind !== null &&
    matcher.isInActivePlaylist({
      kind,
      title,
      tmdbId,
      year,
      knownAvailable: item.availability === 'available',
    });
  return (
    <div className={`${styles.card} ${styles.large}`} style={{ width }}>
      <PressableSurface shape="poster" cornerRadius={12} showRing label={title} {...press}>
        {() => (
          <div className={styles.face}>
            <DimmablePoster
              address={item.imageUrl}
              width={width}
              height={height}
              radius={12}
              isDimmed={!available}
            />
            <span className={styles.availability}>
              <AvailabilityBadge available={available} expectedDate={item.estimatedArrival} size={22} />
            </span>
          </div>
        )}
      </PressableSurface>
      <p className={styles.caption} dir="auto">
        {title}
        <small>{year}</small>
      </p>
    </div>
  );
}
