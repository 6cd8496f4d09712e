import type { ReactNode } from 'react';
import type { CatalogueTitle } from '#features/catalogue';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import type { SeenItems } from '#kit/lists/seen_items.ts';
import { TvTitleGrid } from '#kit/tv_detail/tv_title_grid.tsx';
import { type HubEntry, keyOfEntry } from '../../hub_data/hub.ts';
import { TvHubPosterTile } from './tv_hub_row.tsx';

interface TvPosterGridProps {
  count: number;
  entryAt: (index: number) => HubEntry;
  onOpen: (title: CatalogueTitle) => void;
  focusesFirst?: boolean;
  header: ReactNode;
  footer: ReactNode;
  onVisibleChange?: (first: number, last: number) => void;
  seen?: SeenItems | undefined;
}

/**
 * A grid as wide as the window. It is the page's scroller, so whatever scrolls with it goes into `header`.
 */
export const TvPosterGrid = ({ header, footer, ...grid }: TvPosterGridProps) => (
  <TvMagnified factor={1}>
    <Grid
      {...grid}
      header={<TvMagnified>{header}</TvMagnified>}
      footer={<TvMagnified>{footer}</TvMagnified>}
    />
  </TvMagnified>
);

const Grid = ({ count, entryAt, onOpen, focusesFirst = false, ...grid }: TvPosterGridProps) => (
  <TvTitleGrid {...grid} itemCount={count} itemKey={(index) => keyOfEntry(entryAt(index))}>
    {(index, { width, focusNode }) => (
      <TvHubPosterTile
        entry={entryAt(index)}
        width={width}
        focusNode={focusNode}
        autofocus={focusesFirst && index === 0}
        onOpen={onOpen}
      />
    )}
  </TvTitleGrid>
);
