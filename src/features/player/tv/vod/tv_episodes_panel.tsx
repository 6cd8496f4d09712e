/*
 * Shows the episodes of a series in a side panel, sorted by season and number, and opens it at the
 * playing one. The panel takes the cursor from the page and hands a sorted copy to the list, which
 * works out item heights, scroll position and focus. Headings and cards are drawn with the same
 * scaled constants that the list measures with, so the two must change together. Choosing an
 * episode returns to the controls and starts it unless it is already playing.
 */
import { useLayoutEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { useVirtualListFocus } from '#kit/focus/virtual_list_focus.ts';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { SidePanel } from '../side_panel.tsx';
import styles from './tv_episodes_panel.module.css';
import type { VodRemote } from './vod_remote.ts';

/**
 * Unscaled, like the other sizes here. It sets both the drawn card and the extent given to the
 * list.
 */
const CARD_HEIGHT = 88;
const GAP = 10;
/** Above the first episode of each season. */
const HEADING_HEIGHT = 32;
/**
 * Keeps earlier episodes visible, so the viewer sees that the list goes on upwards.
 */
const CARDS_ABOVE_CURRENT = 2;

/** The episodes by season, opened on the playing one. */
export function TvEpisodesPanel({ remote }: { remote: VodRemote }) {
  const { t } = useTranslation();
  const { page } = remote;
  const cursor = useNotifier(page, ({ view }) => view.episodeCursor);
  const specialsName = useNotifier(page, ({ view }) => view.specialsName);
  // The index belongs to the cursor's own order, so the episode is looked up there and not in the
  // sorted copy.
  const current = cursor?.episodes[cursor.index];
  // toSorted leaves the cursor's array untouched. The memo keeps the copy's identity, on which
  // extentOf depends, until the cursor changes.
  const episodes = useMemo(
    () =>
      (cursor?.episodes ?? []).toSorted(
        (one, other) => one.season - other.season || one.episodeNum - other.episodeNum,
      ),
    [cursor],
  );
  const select = (episode: EpisodeItem) => {
    // Leaves the panel for the playing episode too, whose playback then goes on undisturbed.
    remote.showControls();
    if (episode.id !== current?.id) void page.parts.episodes.playEpisode(episode);
  };
  return (
    <SidePanel
      variant="wide"
      caption={t('playerControls.episodes')}
      title={t('playerControls.episodeCount', { count: episodes.length })}
      focusesClose={!current}
      hasOwnScroller
      onClose={() => remote.showControls()}
    >
      <EpisodeList
        episodes={episodes}
        specialsName={specialsName}
        currentId={current?.id}
        onSelect={select}
      />
    </SidePanel>
  );
}

interface EpisodeListProps {
  /** In the order of their seasons. */
  episodes: readonly EpisodeItem[];
  /**
   * Used for season 0 only. Null or empty falls back to the ordinary season label.
   */
  specialsName: string | null;
  /**
   * When undefined, the list neither scrolls nor takes the focus on opening.
   */
  currentId: string | undefined;
  onSelect: (episode: EpisodeItem) => void;
}

/** Starts with the focus on the playing episode. */
export function EpisodeList({ episodes, specialsName, currentId, onSelect }: EpisodeListProps) {
  const { t } = useTranslation();
  const scale = useTvScaleFactor();
  // findIndex gives -1 for an unknown id, which becomes the first item.
  const first = Math.max(
    0,
    episodes.findIndex(({ id }) => id === currentId),
  );
  const focus = useVirtualListFocus(first);
  // At scale 1 the first episode of a season takes 120 px and the others 88. The spacing is not
  // part of it.
  const extentOf = useMemo(
    () => (index: number) => (CARD_HEIGHT + (beginsSeason(episodes, index) ? HEADING_HEIGHT : 0)) * scale,
    [episodes, scale],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: later the viewer decides what is in view
  useLayoutEffect(() => {
    // The scroll position belongs to the parent of the element that the focus view exposes.
    const scroller = focus.view?.element.parentElement;
    if (!scroller || currentId === undefined) return;
    let top = 0;
    // Adds up all items before the two that stay above. In a single season at scale 1 with first =
    // 5, items 0 to 2 give 130 + 98 + 98 = 326. Up to first = 2 the loop does not run and the list
    // stays at the top.
    for (let index = 0; index < first - CARDS_ABOVE_CURRENT; index++) top += extentOf(index) + GAP * scale;
    scroller.scrollTop = top;
    // Comes after scrolling, so that the item is already within the visible range when it gets the
    // focus.
    focus.focusItem(first);
  }, []);
  return (
    <LazyList
      itemCount={episodes.length}
      itemKey={(index) => episodes[index]!.id}
      itemExtent={extentOf}
      spacing={GAP * scale}
      focus={focus}
      itemBuilder={(index, focusNode) => {
        const episode = episodes[index];
        return (
          episode && (
            <div className={styles.item}>
              {beginsSeason(episodes, index) && (
                <h3 style={{ height: HEADING_HEIGHT * scale }}>
                  {(episode.season === 0 && specialsName) ||
                    t('playerControls.seasonLabel', { season: episode.season })}
                </h3>
              )}
              <TvEpisodeCard
                episode={episode}
                focusNode={focusNode}
                isCurrent={episode.id === currentId}
                onSelect={() => onSelect(episode)}
              />
            </div>
          )
        );
      }}
    />
  );
}

/**
 * Needs the list sorted by season, or a heading would repeat. Item 0 is compared with undefined
 * and so begins a season.
 */
const beginsSeason = (episodes: readonly EpisodeItem[], index: number) =>
  episodes[index]?.season !== episodes[index - 1]?.season;

interface TvEpisodeCardProps {
  episode: EpisodeItem;
  focusNode: FocusNode;
  isCurrent: boolean;
  onSelect: () => void;
}

function TvEpisodeCard({ episode, focusNode, isCurrent, onSelect }: TvEpisodeCardProps) {
  const { t } = useTranslation();
  const scale = useTvScaleFactor();
  // Pads to at least two digits: S06E01, but S05E100.
  const code = `S${`${episode.season}`.padStart(2, '0')}E${`${episode.episodeNum}`.padStart(2, '0')}`;
  return (
    <TvFocusCard shape="bare" cornerRadius={14} focusNode={focusNode} onSelect={onSelect}>
      {(focused) => (
        <div
          className={styles.card}
          data-focused={focused || undefined}
          data-current={isCurrent || undefined}
          style={{ height: CARD_HEIGHT * scale }}
        >
          <NetworkImage
            address={episode.movieImage}
            width={128 * scale}
            height={72 * scale}
            className={styles.still}
            fallback={<span aria-hidden>{code}</span>}
          />
          <div>
            <small>
              {code}
              {isCurrent && ` · ${t('playerControls.currentlyPlaying')}`}
            </small>
            <bdi>{episode.title || t('contentMessages.episodeNumber', { num: episode.episodeNum })}</bdi>
          </div>
        </div>
      )}
    </TvFocusCard>
  );
}
