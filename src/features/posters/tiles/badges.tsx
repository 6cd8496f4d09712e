/*
 * Draws the small marks that tell a title's rank, platform, rating or availability. Several of
 * them share one box, which turns plain numbers into lengths that follow the television's scale,
 * so callers pass sizes unscaled. Platform colours come from the style table and most words from
 * the translations, while the short month names are kept here. Some marks render nothing when
 * there is nothing to tell, so a caller can place them without checking first.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type AvailabilityQuery, useAvailability } from '#features/catalogue';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { platformStyles } from '../records/platform_styles.ts';
import styles from './tiles.module.css';

/**
 * Keyed by the first two letters of the language. Each text must hold twelve names from January
 * on, parted by single blanks, because it is split at blanks and read by month number.
 */
const MONTHS: Record<string, string> = {
  fr: 'jan fév mar avr mai jun jul aoû sep oct nov déc',
  pt: 'jan fev mar abr mai jun jul ago set out nov dez',
  en: 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec',
};

/** Bold text on a rounded box. Lengths follow the television's scale factor. */
export const BadgeBox = ({
  children,
  colour,
  fontSize = 12,
  cornerRadius = 6,
  padding: [across, down] = [6, 3],
  className = '',
  style,
}: {
  children: ReactNode;
  /**
   * Goes into `background` as it stands, so a variable such as `var(--amber-colour)` works as well
   * as a hex value.
   */
  colour: string;
  fontSize?: number;
  cornerRadius?: number;
  /**
   * Horizontal comes first here, whereas CSS expects the vertical value first, so the two are
   * swapped when the style is written.
   */
  padding?: readonly [horizontal: number, vertical: number];
  className?: string | undefined;
  /**
   * Spread last, so it can override the background, text size, corners and padding set above it.
   */
  style?: CSSProperties;
}) => (
  <span
    className={`${styles.badge} ${className}`}
    style={{
      background: colour,
      '--text-size': tvScaled(fontSize),
      borderRadius: tvScaled(cornerRadius),
      padding: `${tvScaled(down)} ${tvScaled(across)}`,
      ...style,
    }}
  >
    {children}
  </span>
);

/** A star and the rating, with the decimal sign of the language. */
export function RatingChip({ rating, fontSize }: { rating: number; fontSize: number }) {
  const { formatDecimal } = useFormats();
  return (
    <span className={styles.ratingChip} style={{ '--text-size': tvScaled(fontSize) }}>
      <AppIcon glyph="star" size="1.1em" />
      {formatDecimal(rating)}
    </span>
  );
}

/** An amber star before a rating in the surrounding text style. Renders nothing for an unrated title. */
export function StarRating({ rating }: { rating: number | null }) {
  const { formatDecimal } = useFormats();
  if (!rating || rating <= 0) return null;
  return (
    <span className={styles.starRating}>
      <AppIcon glyph="star" size="1.1em" colour="#ffc107" />
      {formatDecimal(rating)}
    </span>
  );
}

export function RankBadge({ rank, size }: { rank: number; size: number }) {
  const { t } = useTranslation();
  // The padding grows with the text: a size of 12 gives 9 at the sides and 4.2 above and below.
  return (
    <BadgeBox colour="#00000080" fontSize={size} cornerRadius={8} padding={[0.75 * size, 0.35 * size]}>
      <span className={styles.rank}>{t('catalog.rank', { rank })}</span>
      {t('catalog.thisWeek')}
    </BadgeBox>
  );
}

export function PlatformBadge({ platform, size }: { platform: PlatformKey | null; size: number }) {
  if (!platform) return null;
  const { badge, displayName } = platformStyles[platform];
  // `bdi` keeps the sign in a name such as "Canal+" from moving to the other side in right-to-left
  // text.
  return (
    <BadgeBox colour={badge} fontSize={size} cornerRadius={8} padding={[0.75 * size, 0.45 * size]}>
      <bdi>{displayName}</bdi>
    </BadgeBox>
  );
}

export const UhdBadge = () => <span className={styles.uhd}>4K</span>;

/**
 * Whether a title can be played from the active playlist, or else when it is expected. Shows
 * nothing where that is not known.
 */
export function AvailabilityBadge({
  title,
  expectedDate,
  size,
  triesAllNames = false,
}: {
  title: AvailabilityQuery;
  /** Milliseconds since 1970. */
  expectedDate?: number | null | undefined;
  /**
   * The side of the square before scaling. The icon takes 54% of it, so a size of 20 holds an icon
   * of 10.8.
   */
  size: number;
  /** See `useAvailability`. */
  triesAllNames?: boolean;
}) {
  const { t } = useTranslation();
  const availability = useAvailability(title, { triesAllNames });
  const isListed = availability === 'listed';
  // The order decides what is seen: a listed title gets its check mark even if it has a date, and
  // a date comes before the mark for a missing title. The date also appears while the availability
  // is still unknown; without a date, nothing does. A date of null or 0 counts as none.
  if (!isListed && expectedDate) return <ExpectedDateBadge date={expectedDate} />;
  if (!isListed && availability !== 'missing') return null;
  return (
    <span
      className={styles.availability}
      data-available={isListed || undefined}
      style={{ width: tvScaled(size), height: tvScaled(size) }}
      role="img"
      aria-label={t(isListed ? 'catalog.available' : 'catalog.notAvailable')}
    >
      <AppIcon glyph={isListed ? 'check' : 'notInPlaylist'} size={tvScaled(size * 0.54)} />
    </span>
  );
}

export function ExpectedDateBadge({ date }: { date: number }) {
  const { language } = useTranslation().i18n;
  // Day and month are read in the device's time zone, so a moment near midnight can fall on
  // different days for different viewers.
  const day = new Date(date);
  // "fr-CA" is cut to "fr"; a language without an entry gets the English names. `getMonth` counts
  // from 0, which fits the split list: 5 March in French becomes "~5 mar".
  const months = MONTHS[language.slice(0, 2)] ?? MONTHS.en!;
  return (
    <BadgeBox colour="var(--amber-colour)" fontSize={10} cornerRadius={10}>
      <AppIcon glyph="expected" size="1.1em" />
      <bdi dir="ltr">{`~${day.getDate()} ${months.split(' ')[day.getMonth()]}`}</bdi>
    </BadgeBox>
  );
}
