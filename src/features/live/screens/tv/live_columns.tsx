/*
 * Places categories, channels and the detail of the highlighted channel side by side and moves the
 * focus between the first two. A category is selected in two stages: moving the highlight sets
 * `ahead` at once and starts a timer, and `onCategory` is called when the timer fires or the
 * viewer enters the category. The channels of the new category then come in through the props.
 * `chosen` remembers the category to go back to when the viewer leaves upwards, so that categories
 * merely passed on the way do not stay selected.
 */
import { useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isLowTierTv } from '#core/device_facts.ts';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { directionOf, stepAlong } from '#kit/focus/remote_keys.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { guideRequestCap, guideRequestMargin } from '../../guide/guide_near.ts';
import { useLive } from '../../live_services.ts';
import { useGuideInView } from '../use_guide_in_view.ts';
import { countChannelsByCategory } from './category_counts.ts';
import { TvLiveChannelDetail } from './channel_detail.tsx';
import { HighlightList } from './highlight_list.tsx';
import styles from './live_columns.module.css';
import { type LiveCategoryChoice, TvLiveCategoryRow, TvLiveChannelRow } from './live_rows.tsx';
import { TvEmptyCategoryNote, TvLiveSkeletonList } from './notes.tsx';
import type { ShownTvChannels } from './tv_live_screen.tsx';
import { useHighlight, useHighlightedChannel } from './use_highlighted_channel.ts';

/** Holds a name of two lines, the title of the programme and its progress. */
const CHANNEL_HEIGHT = 74;
/** A category opens once the highlight has rested on it this long, so holding a key opens none on the way. */
const REST_MS = 300;
/** One that was shown for less counts as passed on the way up to the tabs. */
const CHOSEN_MS = 2000;

/** Categories, their channels, and what is on the highlighted one. */
export function TvLiveColumns(props: ShownTvChannels) {
  const { channels, isLoading, nodes, onCategory } = props;
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const choices = useCountedCategories();
  const selectedId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  const hiddenCount = useNotifier(liveTv, (live) => live.hiddenCategoryCount());
  // Asked separately because `choices` holds three fixed entries even before any category has
  // loaded, so its length cannot tell whether to show the skeleton.
  const hasCategories = useNotifier(liveTv, (live) => live.visibleLiveCategories().length > 0);
  // Gives -1 for undefined or an unlisted id, while null finds "All".
  const indexOf = (wanted: string | null | undefined) => choices.findIndex(({ id }) => id === wanted);
  const selected = indexOf(selectedId);
  /**
   * The highlight runs ahead of the category that is shown, until it rests or the viewer leaves. That of "All" is null.
   */
  const [ahead, setAhead] = useState<string | null>();
  // With `ahead` undefined and the selected category at 4, this is 4. If neither is in the list,
  // both are -1 and the first row is highlighted.
  const highlighted = Math.max(0, indexOf(ahead) < 0 ? selected : indexOf(ahead));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops a pending category from being opened after the columns are gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  const chosen = useRef(selectedId);
  // Each new selection restarts the wait. A pause of 500 ms on a category selects it after 300 ms,
  // but if another is selected within the next two seconds, `chosen` keeps its earlier value.
  useEffect(() => {
    const choosing = setTimeout(() => {
      chosen.current = selectedId;
    }, CHOSEN_MS);
    return () => clearTimeout(choosing);
  }, [selectedId]);

  const { categories: column } = nodes;
  // Once the column loses the focus, the highlight falls back to the selected category. The effect
  // returns what `subscribe` returns, which React calls as the cleanup.
  useEffect(() => column.subscribe(() => column.hasFocus || setAhead(undefined)), [column]);

  // The highlight is controlled, so `ahead` must change at once for the key to show any effect.
  // Clearing the timer first means that only the last category of a quick run is opened.
  const moveTo = (index: number) => {
    const { id } = choices[index]!;
    setAhead(id);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => onCategory(id), REST_MS);
  };
  // Opens a category without waiting for the rest. The pending timer is cancelled, since it could
  // otherwise select again after the focus has moved on, and `chosen` is set directly because
  // entering is a clear choice.
  const enter = (index: number) => {
    clearTimeout(timer.current);
    const { id } = choices[index]!;
    chosen.current = id;
    // The category already shown is not selected a second time.
    if (index !== selected) onCategory(id);
    // Asks `liveTv`, as the `channels` prop still belongs to the last render. An empty category
    // has no list to focus, so the focus stays in this column.
    if (liveTv.channelsForSelectedCategory().length > 0) nodes.channels.requestFocus();
  };
  return (
    <TvKeyHandler
      className={styles.columns}
      onKey={(event) => {
        const step = stepAlong('horizontal', event);
        // The list uses up the Up key except for a fresh press on its first row, so here it means
        // leaving the column. The pending category is dropped and the chosen one restored, and as
        // Up gives no horizontal step, the key then passes on.
        if (directionOf(event.key) === 'up' && column.hasFocus) {
          clearTimeout(timer.current);
          onCategory(chosen.current);
        }
        if (!step) return false;
        if (nodes.channels.hasFocus) {
          // The detail column has nothing to focus.
          if (step < 0) column.requestFocus();
          // Also uses up a step to the right, so that the focus stays in the channels.
          return true;
        }
        if (step > 0 && column.hasFocus) enter(highlighted);
        // A step to the right is used up even if the category is empty, while one to the left
        // passes on to whatever surrounds the columns.
        return step > 0;
      }}
    >
      <div className={styles.categories}>
        {isLoading && !hasCategories ? (
          <TvLiveSkeletonList count={9} height={48} gap={4} />
        ) : (
          <HighlightList
            node={column}
            label={t('playerControls.categories')}
            count={choices.length}
            highlighted={highlighted}
            onHighlight={moveTo}
            contentKey={choices.length}
            rowHeight={48}
            gap={4}
            context={2}
            pageStep={7}
            rowBuilder={(index, focused) => (
              <TvLiveCategoryRow choice={choices[index]!} focused={focused} isCurrent={index === selected} />
            )}
            onActivate={enter}
          />
        )}
        {hiddenCount > 0 && <p>{t('tvV2.live.hiddenCount', { n: hiddenCount })}</p>}
      </div>
      <div className={styles.channels}>
        {channels.length > 0 ? (
          <Channels {...props} />
        ) : isLoading ? (
          <TvLiveSkeletonList count={7} height={CHANNEL_HEIGHT} gap={6} />
        ) : (
          <TvEmptyCategoryNote />
        )}
      </div>
      {(channels.length > 0 || isLoading) && <HighlightedDetail {...props} />}
    </TvKeyHandler>
  );
}

function Channels({ channels, now, nodes, positions, onPlay, onOptions }: ShownTvChannels) {
  const { t } = useTranslation();
  const { device } = useLive();
  // `categoryId` serves as the list's content key, so a change of category jumps to its row
  // instead of gliding through unrelated channels.
  const { categoryId, highlighted, moveTo } = useHighlight({ channels, positions }, nodes.channels);
  const isLowTier = isLowTierTv(device);
  const { onVisibleChange: handleVisible } = useGuideInView({
    channels,
    now,
    margin: guideRequestMargin(isLowTier),
    cap: guideRequestCap(isLowTier),
  });
  // Depends on neither the highlight nor the focus, so it stays the same function while the
  // highlight moves and the memoised rows can skip rendering.
  const rowBuilder = useCallback(
    (index: number, focused: boolean) => {
      const channel = channels[index];
      return channel && <TvLiveChannelRow channel={channel} now={now} focused={focused} number={index + 1} />;
    },
    [channels, now],
  );
  return (
    <HighlightList
      node={nodes.channels}
      label={t('playerControls.channels')}
      count={channels.length}
      highlighted={highlighted}
      onHighlight={moveTo}
      contentKey={categoryId}
      rowHeight={CHANNEL_HEIGHT}
      gap={6}
      context={2}
      pageStep={7}
      rowBuilder={rowBuilder}
      onActivate={(index) => onPlay(channels[index]!)}
      onLongPress={(index) => onOptions(channels[index]!)}
      onVisibleChange={handleVisible}
    />
  );
}

/**
 * Reads the highlight in a component of its own, so that its updates do not render all the columns
 * again.
 */
function HighlightedDetail(props: ShownTvChannels) {
  const highlighted = useHighlightedChannel(props);
  // Deferred, so that the list renders first while a key is held.
  const channel = useDeferredValue<LiveChannel | undefined>(props.channels[highlighted]);
  return <TvLiveChannelDetail channel={channel} />;
}

/**
 * Puts favourites, recents and "All" before the visible categories. The order matters, because the
 * columns address categories by their index in this list.
 */
function useCountedCategories() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const categories = useNotifier(liveTv, (live) => live.categories);
  const channels = useNotifier(liveTv, (live) => live.channels);
  const visible = useNotifier(liveTv, (live) => live.visibleLiveCategories());
  const favourites = useNotifier(liveTv, (live) => live.favouriteChannels().length);
  const recents = useNotifier(liveTv, (live) => live.recentChannels().length);
  const all = useNotifier(liveTv, (live) => live.visibleChannels().length);
  // Counts the channels of all categories together and again only when either list changes. A
  // category missing from the result is shown with 0.
  const counts = useMemo(() => countChannelsByCategory(categories, channels), [categories, channels]);
  return useMemo(
    (): readonly LiveCategoryChoice[] => [
      { id: 'favorites', label: t('playerControls.favorites'), count: favourites },
      { id: 'recents', label: t('liveTv.recents'), count: recents },
      { id: null, label: t('playerControls.all'), count: all },
      ...visible.map(({ id, name }) => ({ id, label: name, count: counts.get(id) ?? 0 })),
    ],
    [t, favourites, recents, all, visible, counts],
  );
}
