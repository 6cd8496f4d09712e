import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { useCatalogueMatcher } from '#features/catalogue';
import { type BackendTitle, genreLabels } from '#features/metadata';
import { AvailabilityBadge, UprightTile } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine, formatList, useFormats } from '#kit/theme/formats.ts';
import { nameBesideYear } from '#text/title_names.ts';
import styles from './mood_cards.module.css';

interface CardProps {
  pick: BackendTitle;
  /** Where the remote starts. */
  autofocus?: boolean;
  onTap: (pick: BackendTitle) => void;
}

const Card = ({
  pick,
  autofocus = false,
  onTap,
  className,
  children,
}: CardProps & { className: string | undefined; children: ReactNode }) => (
  <PressableSurface
    shape="list"
    showRing
    cornerRadius={16}
    scrollAlignment={0.5}
    autofocus={autofocus}
    onTap={() => onTap(pick)}
  >
    {() => <div className={className}>{children}</div>}
  </PressableSurface>
);

export const HERO_POSTER = { width: 260, height: 390 };
export const LIST_POSTER = { width: 80, height: 120 };

/** Without a picture it shows the name, which stands beside it anyway. */
const Poster = ({ pick, width }: { pick: BackendTitle; width: number }) => (
  <span className={styles.poster} aria-hidden>
    <TitlePicture title={lookOf(pick)} frame="upright" width={width} height={width * 1.5} />
  </span>
);

export const MoodListCard = (props: CardProps) => (
  <Card {...props} className={styles.row}>
    <Poster pick={props.pick} width={LIST_POSTER.width} />
    <Facts pick={props.pick} genreCount={4} />
    <AppIcon glyph="chevronRight" size={22} colour="var(--veil-30)" />
  </Card>
);

/** On laptops the best pick stands beside its poster, in front of its wide picture or the poster's colours. */
export const MoodHeroCard = ({ isPictured, ...props }: CardProps & { isPictured: boolean }) => (
  <Card {...props} className={styles.hero}>
    <TitlePicture title={lookOf(props.pick)} frame="ground" className={styles.ground} />
    {isPictured && <TitlePicture title={lookOf(props.pick)} frame="upright" {...HERO_POSTER} />}
    <Facts pick={props.pick} genreCount={3} hasOverview />
  </Card>
);

/** For picks with wide pictures. */
export const MoodWideCard = (props: CardProps) => (
  <Card {...props} className={styles.picture}>
    <TitlePicture title={lookOf(props.pick)} frame="wide" isNamed>
      <span className={styles.caption}>
        <Facts pick={props.pick} genreCount={0} />
      </span>
    </TitlePicture>
  </Card>
);

export function MoodPosterCard({ pick, onTap }: CardProps) {
  const { t } = useTranslation();
  const { formatDecimal } = useFormats();
  const subtitle = formatLine([
    pick.kind === 'series' && t('moodRoulette.seriesBadge'),
    pick.year,
    pick.rating && `★ ${formatDecimal(pick.rating)}`,
  ]);
  return (
    <UprightTile item={{ ...pick, subtitle }} onTap={() => onTap(pick)}>
      <span className={styles.listed}>
        <AvailabilityBadge title={pick} size={22} />
      </span>
    </UprightTile>
  );
}

export function PlaylistMatchCard(props: CardProps) {
  const { t } = useTranslation();
  return (
    <Card {...props} className={`${styles.row} ${styles.match}`}>
      <Poster pick={props.pick} width={52} />
      <span className={styles.facts}>
        <small className={styles.kicker}>{t('moodRoulette.inYourPlaylist')}</small>
        <strong dir="auto">{props.pick.title}</strong>
        <small>{t('moodRoulette.openTitle')}</small>
      </span>
      <AppIcon glyph="chevronRight" size={22} colour="var(--veil-30)" />
    </Card>
  );
}

function Facts({
  pick,
  genreCount,
  hasOverview = false,
}: {
  pick: BackendTitle;
  genreCount: number;
  hasOverview?: boolean;
}) {
  const { t } = useTranslation();
  const { formatDecimal } = useFormats();
  const matcher = useCatalogueMatcher();
  const availability = matcher.availability(pick);
  const isAvailable = availability === 'listed';
  const genres = formatList(t, genreLabels(t, pick.genres).slice(0, genreCount));
  // Few lists name the year of a series.
  const line = formatLine([pick.year, pick.rating && `★ ${formatDecimal(pick.rating)}`]);
  return (
    <span className={styles.facts}>
      <strong dir="auto">{nameBesideYear(pick.title, pick.year)}</strong>
      <small>
        {line && <span>{line}</span>}
        {pick.kind === 'series' && <b className={styles.badge}>{t('moodRoulette.seriesBadge')}</b>}
      </small>
      {genres && <small className={styles.twoLines}>{genres}</small>}
      {hasOverview && (
        <span dir="auto" className={styles.twoLines}>
          {pick.overview}
        </span>
      )}
      {(isAvailable || availability === 'missing') && (
        <small className={styles.availability} data-available={isAvailable || undefined}>
          {t(isAvailable ? 'moodRoulette.availableInPlaylist' : 'moodRoulette.notInPlaylist')}
        </small>
      )}
    </span>
  );
}
