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
/** The widest layout minus the category panel. */
const WIDEST_GRID = 1600 - 230;
/** How many tiles before and after the view also have their programmes requested. */
const TILE_MARGIN = 12;
/** Keeps the refresh spinner up long enough not to flash. */
const REFRESH_MS = 500;

export interface ShownChannels extends ChannelActions {
  channels: readonly LiveChannel[];
  now: number;
}

/** Lists channels with their current programme, as rows or, in wide windows, as tiles. */
export function LiveChannelList({ channels, now, onOpen, onLongPress }: ShownChannels) {
  const { liveTv, liveView } = useLive();
  const { isWideLayout, width, bottomBarClearance } = useLayoutMetrics();
  const isFavorites = useNotifier(liveTv, (live) => live.selectedCategoryId === 'favorites');
  const margin = isWideLayout ? TILE_MARGIN : guideRequestMargin(false);
  const { onVisibleChange: handleVisible, requestAgain } = useGuideInView({
    channels,
    now,
    margin,
    cap: guideRequestCap(false),
  });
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
    requestAgain();
  };
  return (
    <PullToRefresh onRefresh={refresh}>
      {isWideLayout ? (
        <LazyGrid
          columns={Math.ceil((gridWidth + TILE_SPACING) / (WIDEST_TILE + TILE_SPACING))}
          mainSpacing={TILE_SPACING}
          crossSpacing={TILE_SPACING}
          // The height stays fixed at any width.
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
