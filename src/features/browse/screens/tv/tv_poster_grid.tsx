import type { ReactNode } from 'react';
import type { CatalogueTitle } from '#features/catalogue';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import type { HubEntry } from '../../hub_data/hub.ts';
import { CAPTION_HEIGHT, TvHubPosterTile } from './tv_hub_row.tsx';
import { PAGE_MARGIN } from './tv_parts.tsx';

const GAP = 16;

/** A grid as wide as the window. It is the page's scroller, so whatever scrolls with it goes into `header`. */
export function TvPosterGrid({
  count,
  entryAt,
  onOpen,
  focusesFirst = false,
  ...grid
}: {
  count: number;
  entryAt: (index: number) => HubEntry;
  onOpen: (title: CatalogueTitle) => void;
  focusesFirst?: boolean;
  section: number;
  header: ReactNode;
  footer: ReactNode;
  onVisibleChange?: (first: number, last: number) => void;
}) {
  const scale = useTvScaleFactor();
  const available = useWindowSize().width / scale - 2 * PAGE_MARGIN;
  return (
    <LazyGrid
      {...grid}
      columns={Math.min(10, Math.max(4, Math.floor((available + GAP) / 128)))}
      mainSpacing={8 * scale}
      crossSpacing={GAP * scale}
      aspectRatio={2 / 3}
      textHeight={CAPTION_HEIGHT * scale}
      padding={{ horizontal: PAGE_MARGIN * scale, top: 14 * scale, bottom: 0 }}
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
