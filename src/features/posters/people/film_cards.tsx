import { useCatalogMatcher } from '#features/catalogue';
import {
  type FilmographyCredit,
  kindOfItem,
  type RecommendationItem,
  type SharedFilm,
} from '#features/metadata';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { AvailabilityBadge, StarRating } from '../tiles/badges.tsx';
import styles from './film_cards.module.css';

interface PressProps {
  onTap: () => void;
  focusNode?: FocusNode | undefined;
  scrollAlignment?: number;
}

/** Dimmed when the film is not in the playlist. The size is in pixels. */
const FilmPoster = ({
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
}: PressProps & {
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
            <FilmPoster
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
}: PressProps & { item: RecommendationItem; width: number; height: number }) {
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
            <FilmPoster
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

/** A film that two people made together, with the role of each. */
export function SharedFilmRow({
  film,
  firstName,
  secondName,
  ...press
}: PressProps & { film: SharedFilm; firstName: string; secondName: string }) {
  const scale = useTvScaleFactor();
  const { kind, title, tmdbId, year, rating } = film;
  const available = useCatalogMatcher().isInActivePlaylist({
    kind,
    title,
    tmdbId,
    year,
    knownAvailable: film.isAvailableInPlaylist,
  });
  return (
    <PressableSurface shape="list" cornerRadius={16} showRing {...press}>
      {(focused) => (
        <div className={styles.row} data-focused={focused || undefined} data-dimmed={!available || undefined}>
          <div className={styles.face}>
            <FilmPoster
              address={film.posterUrl}
              width={90 * scale}
              height={130 * scale}
              radius={10}
              isDimmed={false}
            />
            <span className={styles.cornerDot}>
              <AvailabilityBadge available={available} size={22} />
            </span>
          </div>
          <div className={styles.about}>
            <h3 dir="auto">{title}</h3>
            <p>
              {year}
              {!!year && !!rating && ' · '}
              <StarRating rating={rating} />
            </p>
            <div className={styles.roles}>
              <RoleChip name={firstName} part={film.person1Role} colour="var(--accent-colour)" />
              <RoleChip name={secondName} part={film.person2Role} colour="#a3a5ab" />
            </div>
          </div>
          <AppIcon glyph="chevronRight" size={tvScaled(22)} colour={focused ? '#ffffffd9' : '#ffffff59'} />
        </div>
      )}
    </PressableSurface>
  );
}

const RoleChip = ({ name, part, colour }: { name: string; part: string | null; colour: string }) =>
  part && (
    <span className={styles.role} style={{ '--chip-colour': colour }}>
      <b>{name.split(' ')[0]}</b> · {part}
    </span>
  );
