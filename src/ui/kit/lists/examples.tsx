import { useCallback } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { TvFocusScope } from '../focus/tv_focus_list.tsx';
import { useExamplePictures } from '../gallery/example_pictures.ts';
import type { Examples } from '../gallery/examples.ts';
import { NetworkImage } from '../images/network_image.tsx';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from '../layout/layout_metrics.ts';
import { showInfoToast } from '../overlays/toasts.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { useScreen } from '../screen_context.ts';
import styles from './examples.module.css';
import { type CellSize, LazyGrid } from './lazy_grid.tsx';
import { LazyList } from './lazy_list.tsx';

const SHELF_CELL = { width: 120, height: 180 };
const keyOfFilm = (index: number) => `film ${index}`;

function usePoster(first = 0) {
  const screen = useScreen();
  const picture = useExamplePictures();
  const open = useCallback((index: number) => showInfoToast(screen, `Film ${index + 1}`), [screen]);
  return useCallback(
    (index: number, focusNode: FocusNode, cell: CellSize = SHELF_CELL) => (
      <PressableSurface
        focusNode={focusNode}
        shape="poster"
        label={`Film ${first + index + 1}`}
        onTap={() => open(first + index)}
      >
        {() => (
          <NetworkImage
            address={picture(`f${first + index}p.jpg`, 'w342')}
            {...cell}
            className={styles.poster}
            fallback={<span className={styles.title}>{first + index + 1}</span>}
          />
        )}
      </PressableSurface>
    ),
    [picture, open, first],
  );
}

/** The whole page: `&example=Posters`. */
function Posters() {
  const { isTvDevice } = useKit().device;
  const { posterGrid } = useLayoutMetrics();
  const itemBuilder = usePoster();
  return (
    <div className={styles.posters}>
      <LazyGrid
        columns={isTvDevice ? 6 : posterGrid.columnCount}
        mainSpacing={isTvDevice ? 24 : posterGrid.rowSpacing}
        crossSpacing={isTvDevice ? 24 : posterGrid.columnSpacing}
        aspectRatio={2 / 3}
        padding={{ horizontal: posterGrid.horizontalPadding, top: 12, bottom: 40 }}
        itemCount={30_000}
        itemKey={keyOfFilm}
        itemBuilder={itemBuilder}
        header={<h1 className={styles.heading}>30,000 films</h1>}
      />
    </div>
  );
}

function Shelf({ first }: { first: number }) {
  const itemBuilder = usePoster(first);
  return (
    <LazyList
      axis="horizontal"
      height={210}
      itemCount={1000}
      itemKey={keyOfFilm}
      itemExtent={SHELF_CELL.width}
      spacing={14}
      padding={{ start: 16, end: 16 }}
      itemBuilder={itemBuilder}
    />
  );
}

const Shelves = () => (
  <TvFocusScope>
    <Shelf first={0} />
    <Shelf first={1000} />
  </TvFocusScope>
);

const Channels = () => (
  <div className={styles.channels}>
    <LazyList
      itemCount={20_000}
      itemKey={(index) => `channel ${index}`}
      itemExtent={64}
      spacing={8}
      padding={{ start: 8, end: 8 }}
      itemBuilder={(index, focusNode) => (
        <TvFocusCard shape="list" focusNode={focusNode}>
          <div className={styles.channel}>Channel {index + 1}</div>
        </TvFocusCard>
      )}
    />
  </div>
);

export default { Posters, Shelves, Channels } satisfies Examples;
