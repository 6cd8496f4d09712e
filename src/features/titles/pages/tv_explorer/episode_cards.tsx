/*
 * Shows one season's episodes as a strip of cards, each with its still, progress bar and mark. The
 * row looks up the stored progress of each episode and lets `markedEpisodes` point out two
 * positions in that list. From these it works out one mark and one fraction per card. The card
 * itself holds no state and only draws what it is given.
 */
import { useTranslation } from 'react-i18next';
import { findEpisodeProgress, isCompleted, progressFraction, useLibrary } from '#features/library';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useDetailLayout } from '#kit/layout/detail_layout.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { SeriesItem } from '#sources/catalogue/records.ts';
import type { EpisodeItem } from '#sources/catalogue/series_detail.ts';
import { markedEpisodes } from '../../data/episode_rules.ts';
import { Inset, ProgressBar, Strip } from '../../parts/sections.tsx';
import styles from './episode_cards.module.css';

/** The episodes of one season with their progress. Give it the season as its `key`. */
export function EpisodeCardRow({
  series,
  episodes,
  onPlay,
}: {
  series: SeriesItem;
  /**
   * The order matters, because progress and marks are matched to the episodes by position.
   */
  episodes: readonly EpisodeItem[];
  onPlay: (episode: EpisodeItem) => void;
}) {
  const { t } = useTranslation();
  const { cardWidth } = useDetailLayout();
  // Reads the progress through the notifier, so that the marks follow changes to the library.
  const items = useNotifier(useLibrary().watchProgress, (progress) => progress.items);
  // This return has to stay below the hooks, since React needs the same hooks in each render, with
  // or without episodes.
  if (episodes.length === 0)
    return (
      <Inset>
        <p className={styles.empty}>{t('series.noEpisodes')}</p>
      </Inset>
    );
  // Runs parallel to `episodes`: `entries[2]` belongs to `episodes[2]`, and is empty if that
  // episode has no progress. Filtering or sorting one list alone would put marks on the wrong
  // cards.
  const entries = episodes.map((episode) => findEpisodeProgress(items, series, episode));
  const { inProgress, nextUp } = markedEpisodes(entries);
  return (
    <Strip gap={tvScaled(20)}>
      <GrowingList items={episodes}>
        {(episode, at) => {
          const entry = entries[at];
          // `inProgress` and `nextUp` are positions in `entries`. If both were 3, card 3 would be
          // in progress, because that is tested first.
          const mark = at === inProgress ? 'inProgress' : at === nextUp ? 'nextUp' : null;
          // A positional mark wins over the watched one, so a completed episode that is next up
          // shows as next up. Without an entry the fraction is 0, which hides the bar.
          return (
            <EpisodeCard
              key={episode.id}
              episode={episode}
              progress={entry ? progressFraction(entry) : 0}
              mark={mark ?? (entry && isCompleted(entry) ? 'watched' : undefined)}
              width={cardWidth * 2.2}
              onTap={() => onPlay(episode)}
            />
          );
        }}
      </GrowingList>
    </Strip>
  );
}

/**
 * Draws one card from finished values. The still is 16:9, so a width of 480 gives a height of 270,
 * and the episode number stands in as the picture's fallback. An episode without a title gets a
 * numbered one, and one without a plot has no paragraph.
 */
function EpisodeCard({
  episode: { season, episodeNum, title, movieImage, plot },
  progress,
  mark,
  width,
  onTap,
}: {
  episode: EpisodeItem;
  progress: number;
  /**
   * A watched card shows a check mark and no progress bar, even if its fraction is above 0.
   * Undefined means no badge beyond the season and episode number.
   */
  mark: 'inProgress' | 'nextUp' | 'watched' | undefined;
  width: number;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  return (
    <PressableSurface shape="button" showRing={false} cornerRadius={14} onTap={onTap}>
      {(focused) => (
        <div className={styles.card} style={{ width }} data-mark={mark} data-focused={focused || undefined}>
          <div className={styles.still}>
            <NetworkImage
              address={movieImage}
              width={width}
              height={(width * 9) / 16}
              fallback={<span className={styles.number} aria-hidden>{`E${episodeNum}`}</span>}
            />
            <div className={styles.badges}>
              <span>{`S${season}E${episodeNum}`}</span>
              {mark === 'inProgress' && <span>{t('series.episodeInProgress')}</span>}
              {mark === 'nextUp' && <span className={styles.nextUp}>{t('series.episodeNextUp')}</span>}
              {mark === 'watched' && (
                <span className={styles.watched} role="img" aria-label={t('series.episodeWatched')}>
                  <AppIcon glyph="check" size="1.3em" />
                </span>
              )}
            </div>
            {progress > 0 && mark !== 'watched' && (
              <ProgressBar fraction={progress} className={styles.progress} />
            )}
          </div>
          <b dir="auto">{title || t('contentMessages.episodeNumber', { num: episodeNum })}</b>
          {plot && <p dir="auto">{plot}</p>}
        </div>
      )}
    </PressableSurface>
  );
}
