/*
 * Renders one season as a virtual list of fixed-height rows that a remote moves through. The list
 * works out which row to play next, and places both the focus and the scroll there until the
 * viewer first enters it; from then on each focus change scrolls the list and reports its index to
 * the page. Progress arrives in a separate array that is matched to the episodes by index, so both
 * must have the same order. Each row then chooses between a progress bar with the time left and
 * the plain running time.
 */
import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import { durationMinutesFromText, type EpisodeNumber, keyOfNumber } from '#features/catalogue';
import { isCompleted, progressFraction, spanMinutes, type WatchProgressItem } from '#features/library';
import { animateScroll } from '#kit/focus/ensure_visible.ts';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TvProgressBar } from '#kit/focus/tv_controls.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useVirtualListFocus } from '#kit/focus/virtual_list_focus.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatTimeLeft } from '#kit/theme/formats.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { episodeMark } from '../../data/episode_rules.ts';
import type { SeriesDetailStore } from '../../data/series_detail_store.ts';
import { tvRuntimeLabel } from '../../data/title_facts.ts';
import styles from './tv_episode_list.module.css';
import { isPartlyWatched } from './tv_title_rules.ts';

/**
 * These sizes are unscaled. The list multiplies them by the scale factor for its extents and
 * offsets, while the row passes the same height to `tvScaled`, so the two must stay in step.
 * Before scaling, one row and its gap take 82 + 8 = 90.
 */
const ROW_HEIGHT = 82;
const ROW_SPACING = 8;
const ROWS_ABOVE_FOCUS = 2;

/**
 * The episodes of one season. The focus enters at the one to watch next. Another season needs a new `key`.
 */
export function TvEpisodeList({
  episodes,
  look,
  entries,
  next,
  onFocus,
  onSelect,
  onLongPress,
}: {
  episodes: readonly EpisodeItem[];
  /** Of the series, whose colours stand in for a still that does not load. */
  look: TitleLook;
  /** The progress of each episode. */
  entries: readonly (WatchProgressItem | null)[];
  /** What the main button plays. */
  next: SeriesDetailStore['mainEpisode'];
  onFocus: (index: number) => void;
  onSelect: (episode: EpisodeItem) => void;
  onLongPress: (episode: EpisodeItem) => void;
}) {
  const scale = useTvScaleFactor();
  const focus = useVirtualListFocus();
  // A ref is enough because nothing drawn depends on it. It starts at false again only when the
  // component is mounted anew, which is what the new `key` achieves.
  const wasEntered = useRef(false);
  const isNext = (episode: EpisodeNumber) => next !== null && keyOfNumber(episode) === keyOfNumber(next);
  // `findIndex` gives -1 when no episode of this season is the next one, or when `next` is null.
  // `Math.max` turns that into the first row.
  const firstIndex = Math.max(episodes.findIndex(isNext), 0);
  // Keeps two rows visible above the focused one. At scale 1, index 5 gives (5 - 2) * 90 = 270,
  // and the indexes 0 to 2 all give 0, so the top of the list never scrolls out of range.
  const offsetOf = (index: number) =>
    Math.max(0, index - ROWS_ABOVE_FOCUS) * (ROW_HEIGHT + ROW_SPACING) * scale;
  const firstOffset = offsetOf(firstIndex);

  // The progress may arrive after the episodes. Once the viewer has been in the list, it keeps their place.
  useLayoutEffect(() => {
    // Runs before the browser paints, so the list does not visibly jump from the top to its first
    // row. The index and the scroll offset are set together, since the focus must land on a row
    // that is in view. Without a mounted view there is nothing to scroll, and the effect stops.
    const scroller = focus.view?.element.parentElement;
    if (wasEntered.current || !scroller) return;
    focus.currentIndex = firstIndex;
    scroller.scrollTop = firstOffset;
  }, [focus, firstIndex, firstOffset]);

  // The flag is set before anything else, so progress that arrives later can no longer move the
  // list. The scroll is animated here, unlike the direct jump of the layout effect.
  function showFocused(index: number) {
    wasEntered.current = true;
    const scroller = focus.view?.element.parentElement;
    if (scroller) animateScroll(scroller, { top: offsetOf(index) }, 150);
    onFocus(index);
  }

  return (
    <LazyList
      focus={focus}
      itemCount={episodes.length}
      itemKey={(index) => episodes[index]!.id}
      itemExtent={ROW_HEIGHT * scale}
      spacing={ROW_SPACING * scale}
      onFocusChange={showFocused}
      itemBuilder={(index, focusNode) => {
        const episode = episodes[index];
        return (
          episode && (
            <TvEpisodeRow
              focusNode={focusNode}
              episode={episode}
              look={look}
              progress={entries[index] ?? null}
              mark={episodeMark(episode, next)}
              onSelect={() => onSelect(episode)}
              onLongPress={() => onLongPress(episode)}
            />
          )
        );
      }}
    />
  );
}

function TvEpisodeRow({
  focusNode,
  episode,
  look,
  progress,
  mark,
  onSelect,
  onLongPress,
}: {
  focusNode: FocusNode;
  episode: EpisodeItem;
  look: TitleLook;
  progress: WatchProgressItem | null;
  mark: ReturnType<typeof episodeMark>;
  onSelect: () => void;
  onLongPress: () => void;
}) {
  const { t } = useTranslation();
  const isSeen = progress !== null && isCompleted(progress);
  // Shown only when the row has no progress bar: a partly watched episode shows its time left
  // instead. A completed episode gets the tick as well as whatever this line yields.
  const duration = tvRuntimeLabel(t, durationMinutesFromText(episode.duration));
  return (
    <TvFocusable variant="row" focusNode={focusNode} onActivate={onSelect} onLongPress={onLongPress}>
      {(focused) => (
        <div
          className={styles.row}
          data-focused={focused || undefined}
          style={{ height: tvScaled(ROW_HEIGHT) }}
        >
          <b className={styles.number}>{episode.episodeNum}</b>
          {episode.movieImage && (
            <TvNetworkImage
              address={episode.movieImage}
              width={110}
              height={62}
              cornerRadius={8}
              fallback={<TitlePicture title={look} frame="ground" />}
              loading={null}
            />
          )}
          <div className={styles.text}>
            <p dir="auto">{episode.title || t('series.episode', { num: episode.episodeNum })}</p>
            {progress && isPartlyWatched(progress) ? (
              <div className={styles.progress}>
                <TvProgressBar
                  value={progressFraction(progress)}
                  height={5}
                  fill="var(--accent-colour)"
                  track="#8888884d"
                />
                <small>{formatTimeLeft(t, spanMinutes(progress))}</small>
              </div>
            ) : (
              duration && <small>{duration}</small>
            )}
          </div>
          {mark && <b className={styles.mark}>{t(mark)}</b>}
          {isSeen && (
            <span className={styles.seen} role="img" aria-label={t('series.episodeWatched')}>
              <AppIcon glyph="checkCircle" size={tvScaled(24)} />
            </span>
          )}
        </div>
      )}
    </TvFocusable>
  );
}
