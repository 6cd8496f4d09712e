import { useTranslation } from 'react-i18next';
import { useCatalogMatcher } from '#features/catalogue';
import { genreLabels } from '#features/metadata';
import { BlurredPosterBackground } from '#kit/images/blurred_poster_background.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { MoodPickItem } from '../../services/mood_pick.ts';
import { isInPlaylistPick } from '../use_mood_picks.ts';
import styles from './mood_cards.module.css';

interface CardProps {
  pick: MoodPickItem;
  onTap: (pick: MoodPickItem) => void;
}

const Poster = ({ pick, width }: { pick: MoodPickItem; width: number }) => (
  <NetworkImage
    className={styles.poster}
    address={pick.posterUrl}
    width={width}
    height={width * 1.5}
    fallback={
      <span className={styles.noPoster}>
        <AppIcon glyph="filmPlaceholder" size={24} />
      </span>
    }
  />
);

export const MoodListCard = ({ pick, onTap }: CardProps) => (
  <button type="button" className={styles.row} onClick={() => onTap(pick)}>
    <Poster pick={pick} width={80} />
    <Facts pick={pick} genreCount={4} />
    <AppIcon glyph="chevronRight" size={22} colour="#ffffff4d" />
  </button>
);

export const MoodHeroCard = ({ pick, onTap }: CardProps) => (
  <button type="button" className={`${styles.picture} ${styles.hero}`} onClick={() => onTap(pick)}>
    <Artwork pick={pick} />
    <Facts pick={pick} genreCount={2} hasOverview />
    {pick.posterUrl && <Poster pick={pick} width={100} />}
  </button>
);

export const MoodGridCard = ({ pick, onTap }: CardProps) => (
  <button type="button" className={styles.picture} onClick={() => onTap(pick)}>
    <Artwork pick={pick} />
    <Facts pick={pick} genreCount={0} />
  </button>
);

export function PlaylistMatchCard({ pick, onTap }: CardProps) {
  const { t } = useTranslation();
  return (
    <button type="button" className={`${styles.row} ${styles.match}`} onClick={() => onTap(pick)}>
      <Poster pick={pick} width={52} />
      <span className={styles.facts}>
        <small className={styles.kicker}>{t('moodRoulette.inYourPlaylist')}</small>
        <strong dir="auto">{pick.title}</strong>
        <small>{t('moodRoulette.openTitle')}</small>
      </span>
      <AppIcon glyph="chevronRight" size={22} colour="#ffffff4d" />
    </button>
  );
}

const Artwork = ({ pick: { backdropUrl, posterUrl } }: { pick: MoodPickItem }) => (
  <span className={styles.artwork}>
    {backdropUrl ? (
      <NetworkImage address={backdropUrl} />
    ) : (
      posterUrl && <BlurredPosterBackground address={posterUrl} />
    )}
  </span>
);

function Facts({
  pick,
  genreCount,
  hasOverview = false,
}: {
  pick: MoodPickItem;
  genreCount: number;
  hasOverview?: boolean;
}) {
  const { t } = useTranslation();
  const isAvailable = isInPlaylistPick(useCatalogMatcher(), pick);
  const genres = genreLabels(t, pick.genres).slice(0, genreCount).join(', ');
  return (
    <span className={styles.facts}>
      <strong dir="auto">{pick.title}</strong>
      <small>
        {[pick.year, pick.rating && `★ ${pick.rating.toFixed(1)}`].filter(Boolean).join(' · ')}
        {pick.kind === 'series' && <b className={styles.badge}>{t('moodRoulette.seriesBadge')}</b>}
      </small>
      {genres && <small className={styles.twoLines}>{genres}</small>}
      {hasOverview && <span className={styles.twoLines}>{pick.overview}</span>}
      <small className={styles.availability} data-available={isAvailable || undefined}>
        {t(isAvailable ? 'moodRoulette.availableInPlaylist' : 'moodRoulette.notInPlaylist')}
      </small>
    </span>
  );
}
