import { useCallback } from 'react';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { guideRequestCap, guideRequestMargin } from '../../guide/guide_near.ts';
import { useLive } from '../../live_services.ts';
import { useGuideInView } from '../use_guide_in_view.ts';
import type { ChannelActions } from './channel_actions.tsx';
import { PhoneLiveChannelCard } from './channel_card.tsx';
import { EmptyCategory } from './live_notices.tsx';

const ROW_HEIGHT = 100;
const ROW_SPACING = 10;
const TILE_HEIGHT = 200;
const WIDEST_TILE = 340;
const TILE_SPACING = 14;
const TILE_INSET = 20;
/** Beside the tiles stand the categories. */
const WIDEST_GRID = 1600 - 230;
/** Of tiles, before and after those in view. */
const TILE_MARGIN = 12;
/** Until the new list has begun to come, so that the ring does not only flash. */
const REFRESH_MS = 500;

export interface ShownChannels extends ChannelActions {
  channels: readonly LiveChannel[];
  now: number;
}

/** With what is on now: rows, or tiles in wide windows. */
export function LiveChannelList({ channels, now, onOpen, onLongPress }: ShownChannels) {
  const { liveTv, liveView } = useLive();
  const { isWideLayout, width, bottomBarClearance } = useLayoutMetrics();
  const isFavorites = useNotifier(liveTv, (live) => live.selectedCategoryId === 'favorites');
  const margin = isWideLayout ? TILE_MARGIN : guideRequestMargin(false);
  const handleVisible = useGuideInView({ channels, now, margin, cap: guideRequestCap(false) });
  const itemBuilder = useCallback(
    (index: number) => {
      const channel = channels[index];
      return (
        channel && (
          <PhoneLiveChannelCard
            channel={channel}
            now={now}
            isWideLayout={isWideLayout}
            onOpen={onOpen}
            onLongPress={onLongPress}
          />
        )
      );
    },
    [channels, now, isWideLayout, onOpen, onLongPress],
  );
  if (channels.length === 0) return <EmptyCategory isFavorites={isFavorites} />;

  const gridWidth = Math.min(width - 230, WIDEST_GRID) - 2 * TILE_INSET;
  const refresh = async () => {
    liveView.refresh();
    await new Promise((resolve) => setTimeout(resolve, REFRESH_MS));
  };
  return (
    <PullToRefresh onRefresh={refresh}>
      {isWideLayout ? (
        <LazyGrid
          columns={Math.ceil((gridWidth + TILE_SPACING) / (WIDEST_TILE + TILE_SPACING))}
          mainSpacing={TILE_SPACING}
          crossSpacing={TILE_SPACING}
          // As high as that at any width.
          aspectRatio={Number.POSITIVE_INFINITY}
          textHeight={TILE_HEIGHT}
          padding={{ horizontal: TILE_INSET, top: TILE_INSET, bottom: 100 }}
          itemCount={channels.length}
          itemBuilder={itemBuilder}
          onVisibleChange={handleVisible}
        />
      ) : (
        <LazyList
          itemExtent={ROW_HEIGHT}
          spacing={ROW_SPACING}
          padding={{ start: 10, end: bottomBarClearance + 16 }}
          itemCount={channels.length}
          itemBuilder={itemBuilder}
          onVisibleChange={handleVisible}
        />
      )}
    </PullToRefresh>
  );
}
