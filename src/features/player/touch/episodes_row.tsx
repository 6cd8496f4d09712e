/*
 * Shows the playing season as a row of cards and starts an episode when its card is tapped. The
 * season cursor supplies both the episodes and the index of the playing one, and that index drives
 * the scroll position and the marked card. Without a cursor a short message takes the row's place.
 */
import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import styles from './episodes_row.module.css';

/**
 * The scroll offset is calculated from this width and the gap, not measured, so the cards must
 * really be this wide.
 */
const CARD_WIDTH = 130;
const GAP = 10;

/** The episodes of the playing season, scrolled so that the playing one comes first. */
export function EpisodesRow({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const cursor = useNotifier(page, ({ view }) => view.seasonCursor);
  const list = useRef<HTMLUListElement>(null);
  const index = cursor?.index ?? 0;
  // Runs before the browser paints, so the row does not appear at its start and then jump. With
  // index 4 the offset is 4 * (130 + 10) = 560, or -560 in a right-to-left page, where scrollLeft
  // counts down from zero.
  useLayoutEffect(() => {
    if (list.current)
      list.current.scrollLeft = index * (CARD_WIDTH + GAP) * (document.dir === 'rtl' ? -1 : 1);
  }, [index]);
  if (!cursor) return <p>{t('playerControls.noEpisodeAvailable')}</p>;
  return (
    <ul ref={list} className={styles.list} style={{ gap: GAP }}>
      {cursor.episodes.map((episode, at) => (
        <li key={episode.id}>
          <EpisodeCard
            episode={episode}
            isCurrent={at === index}
            onTap={() => void page.parts.episodes.playEpisode(episode)}
          />
        </li>
      ))}
    </ul>
  );
}

/**
 * The playing episode's card is disabled, so a tap cannot start it again. It carries the play
 * badge, and therefore gets no number tile when its image is missing.
 */
function EpisodeCard({
  episode,
  isCurrent,
  onTap,
}: {
  episode: EpisodeItem;
  isCurrent: boolean;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  const label = t('playerControls.episodeShort', { num: episode.episodeNum });
  return (
    <button
      type="button"
      className={styles.card}
      aria-label={label}
      aria-current={isCurrent || undefined}
      disabled={isCurrent}
      onClick={onTap}
    >
      <NetworkImage
        address={episode.movieImage}
        width={CARD_WIDTH}
        height={60}
        className={styles.still}
        fallback={!isCurrent && <EpisodeNumberTile episodeNumber={episode.episodeNum} />}
      />
      {isCurrent && (
        <i className={styles.badge}>
          <AppIcon glyph="play" size={18} mirrored={false} />
        </i>
      )}
      <span className={styles.label}>{label}</span>
    </button>
  );
}

const EpisodeNumberTile = ({ episodeNumber }: { episodeNumber: number }) => (
  <span className={styles.number}>{episodeNumber}</span>
);
