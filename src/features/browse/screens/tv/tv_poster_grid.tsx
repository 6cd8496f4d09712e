import type { ReactNode } from 'react';
import type { CatalogueTitle } from '#features/catalogue';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import { TV_GRID_COLUMNS, TV_RAIL } from '#kit/tv_detail/tv_rail.tsx';
import type { HubEntry } from '../../hub_data/hub.ts';
import { TvHubPosterTile } from './tv_hub_row.tsx';

interface TvPosterGridProps {
  count: number;
  entryAt: (index: number) => HubEntry;
  onOpen: (title: CatalogueTitle) => void;
  focusesFirst?: boolean;
  header: ReactNode;
  footer: ReactNode;
  onVisibleChange?: (first: number, last: number) => void;
}

/** A grid as wide as the window. It is the page's scroller, so whatever scrolls with it goes into `header`. */
export const TvPosterGrid = ({ header, footer, ...grid }: TvPosterGridProps) => (
  <TvMagnified factor={1}>
    <Grid
      {...grid}
      header={<TvMagnified>{header}</TvMagnified>}
      footer={<TvMagnified>{footer}</TvMagnified>}
    />
  </TvMagnified>
);

function Grid({ count, entryAt, onOpen, focusesFirst = false, ...grid }: TvPosterGridProps) {
  const scale = useTvScaleFactor();
  return (
    <LazyGrid
      {...grid}
      columns={TV_GRID_COLUMNS}
      mainSpacing={TV_RAIL.gap * scale}
      crossSpacing={TV_RAIL.gap * scale}
      aspectRatio={2 / 3}
      textHeight={captionHeight() * scale}
      padding={{ horizontal: TV_RAIL.margin * scale, top: TV_RAIL.top * scale, bottom: 0 }}
      itemCount={count}
      itemBuilder={(index, node, cell) => (
        <TvHubPosterTile
          entry={entryAt(index)}
          width={cell.width / scale}
          focusNode={node}
          autofocus={focusesFirst && index === 0}
          scrollAlignment={0.3}
          onOpen={onOpen}
        />
      )}
    />
  );
}
