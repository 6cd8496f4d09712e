import { type ReactNode, useCallback } from 'react';
import { isLowTierTv } from '#core/device_facts.ts';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { guideRequestCap, guideRequestMargin } from '../../guide/guide_near.ts';
import { useLive } from '../../live_services.ts';
import { useGuideInView } from '../use_guide_in_view.ts';
import type { ChannelActions } from './channel_actions.tsx';
import { PhoneLiveChannelCard } from './channel_card.tsx';
import { EmptyCategory } from './live_notices.tsx';

const ROW_HEIGHT = 106;
const ROW_SPACING = 10;
const TILE_HEIGHT = 216;
const LOW_TIER_TILE_HEIGHT = 176;
const WIDEST_TILE = 340;
const TILE_SPACING = 14;
const TILE_INSET = 20;
const TV_TILE_SPACING = 10;
const PANEL_WIDTH = 222;
/** How many tiles before and after the view also have their programmes requested. */
const TILE_MARGIN = 12;
/** Keeps the refresh spinner up long enough not to flash. */
const REFRESH_MS = 500;

export interface ShownChannels extends ChannelActions {
  channels: readonly LiveChannel[];
  now: number;
}

/**
 * Lists channels with their current programme, as rows or, in wide windows and on televisions, as tiles.
 * `header` is shown above the tiles.
 */
export function LiveChannelList({
  channels,
  now,
  onOpen,
  onLongPress,
  header,
}: ShownChannels & { header?: ReactNode }) {
  const { liveTv, liveView, device } = useLive();
  const { isWideLayout, bottomBarClearance } = useLayoutMetrics();
  const grid = useTileGrid();
  const isLowTier = isLowTierTv(device);
  const isFavourites = useNotifier(liveTv, (live) => live.selectedCategoryId === 'favorites');
  const margin = isWideLayout ? TILE_MARGIN : guideRequestMargin(isLowTier);
  const { onVisibleChange: handleVisible, requestAgain } = useGuideInView({
    channels,
    now,
    margin,
    cap: guideRequestCap(isLowTier),
  });
  const itemBuilder = useCallback(
    (index: number, focusNode: FocusNode) => {
      const channel = channels[index];
      return (
        channel && (
          <PhoneLiveChannelCard
            channel={channel}
            now={now}
            isWideLayout={isWideLayout}
            onOpen={onOpen}
            onLongPress={onLongPress}
            focusNode={focusNode}
          />
        )
      );
    },
    [channels, now, isWideLayout, onOpen, onLongPress],
  );
  const itemKey = useCallback((index: number) => `${channels[index]!.streamId}`, [channels]);
  if (channels.length === 0) return <EmptyCategory isFavourites={isFavourites} />;

  const refresh = async () => {
    liveView.refresh();
    await new Promise((resolve) => setTimeout(resolve, REFRESH_MS));
    requestAgain();
  };
  return (
    <PullToRefresh onRefresh={refresh}>
      {isWideLayout ? (
        <LazyGrid
          {...grid}
          // The height stays fixed at any width.
          aspectRatio={Number.POSITIVE_INFINITY}
          header={header}
          itemCount={channels.length}
          itemKey={itemKey}
          itemBuilder={itemBuilder}
          onVisibleChange={handleVisible}
        />
      ) : (
        <LazyList
          itemExtent={ROW_HEIGHT}
          spacing={ROW_SPACING}
          padding={{ start: 10, end: bottomBarClearance + 16 }}
          itemCount={channels.length}
          itemKey={itemKey}
          itemBuilder={itemBuilder}
          onVisibleChange={handleVisible}
        />
      )}
    </PullToRefresh>
  );
}

function useTileGrid() {
  const { device } = useLive();
  const { width, pageEdgePadding, gridUsableWidth, cardGridColumns } = useLayoutMetrics();
  if (device.isTvDevice)
    return {
      columns: cardGridColumns(gridUsableWidth),
      mainSpacing: TV_TILE_SPACING,
      crossSpacing: TV_TILE_SPACING,
      textHeight: isLowTierTv(device) ? LOW_TIER_TILE_HEIGHT : TILE_HEIGHT,
      padding: { horizontal: 44, top: 12, bottom: 100 },
    };
  const gridWidth = width - 2 * pageEdgePadding - PANEL_WIDTH - TILE_INSET;
  return {
    columns: Math.ceil((gridWidth + TILE_SPACING) / (WIDEST_TILE + TILE_SPACING)),
    mainSpacing: TILE_SPACING,
    crossSpacing: TILE_SPACING,
    textHeight: TILE_HEIGHT,
    padding: { horizontal: TILE_INSET, end: pageEdgePadding, top: TILE_INSET, bottom: 100 },
  };
}
