import type { ReactNode } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import type { ItemKey } from '../focus/virtual_list_focus.ts';
import { useTvScaleFactor } from '../layout/tv_scale.ts';
import { LazyGrid } from '../lists/lazy_grid.tsx';
import type { SeenItems } from '../lists/seen_items.ts';
import { captionHeight } from './tv_card_caption.tsx';
import { TV_RAIL } from './tv_rail.tsx';

/** Makes posters about as large as in rails. */
const COLUMNS = 7;

/** Sizes in design units, for the card of one title. */
interface Cell {
  width: number;
  height: number;
  focusNode: FocusNode;
}

/**
 * Posters as wide as the screen. It is the page's scroller, so whatever scrolls with it goes into `header`.
 */
export function TvTitleGrid({
  hasDetail = false,
  endSpace = 0,
  children: renderTitle,
  ...grid
}: {
  itemCount: number;
  itemKey: ItemKey;
  /** The captions have a line below the name. */
  hasDetail?: boolean;
  /** Below the last row. */
  endSpace?: number;
  header: ReactNode;
  footer: ReactNode;
  onVisibleChange?: ((first: number, last: number) => void) | undefined;
  seen?: SeenItems | undefined;
  children: (index: number, cell: Cell) => ReactNode;
}) {
  const scale = useTvScaleFactor();
  const gap = TV_RAIL.gap * scale;
  return (
    <LazyGrid
      {...grid}
      columns={COLUMNS}
      aspectRatio={2 / 3}
      textHeight={captionHeight({ hasDetail }) * scale}
      mainSpacing={gap}
      crossSpacing={gap}
      padding={{ horizontal: TV_RAIL.margin * scale, top: TV_RAIL.top * scale, bottom: endSpace * scale }}
      itemBuilder={(index, focusNode, { width, height }) =>
        renderTitle(index, { width: width / scale, height: height / scale, focusNode })
      }
    />
  );
}
