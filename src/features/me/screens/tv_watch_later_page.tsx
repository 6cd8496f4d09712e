import { useTranslation } from 'react-i18next';
import { type Bookmark, bookmarkLink, titleOfBookmark } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { useDetailLayout } from '#kit/layout/detail_layout.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvPosterTile, type TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TV_GRID_COLUMNS, TV_RAIL } from '#kit/tv_detail/tv_rail.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMe } from '../me_services.ts';
import styles from './library_pages.module.css';

export const showTvWatchLater = ({ navigator }: ScreenContext) =>
  navigator.push(<TvWatchLaterPage />, fadeInRoute);

/** The whole watch-later list, of which the television's home shows the start. */
function TvWatchLaterPage() {
  const { t } = useTranslation();
  const { bookmarks, titleLinks, catalogueMatcher } = useMe();
  const scale = useTvScaleFactor();
  const { sidePadding } = useDetailLayout();
  const list = useNotifier(bookmarks, (store) => store.bookmarks);
  return (
    <TrackedScreen name="bookmarks">
      <TvFocusScope>
        <div className={styles.tvPage}>
          <LazyGrid
            columns={TV_GRID_COLUMNS}
            aspectRatio={2 / 3}
            textHeight={captionHeight({ hasDetail: true }) * scale}
            mainSpacing={TV_RAIL.gap * scale}
            crossSpacing={TV_RAIL.gap * scale}
            padding={{ horizontal: sidePadding, top: 20 * scale, bottom: 40 * scale }}
            header={<h1 style={{ paddingInline: sidePadding }}>{t('me.watchLater')}</h1>}
            footer={list.length === 0 && <EmptyState glyph="watchLaterOff" text={t('me.emptyBookmarks')} />}
            itemCount={list.length}
            itemBuilder={(index, focusNode, cell) => (
              <Tile
                bookmark={list[index]!}
                width={cell.width / scale}
                autofocus={index === 0}
                focusNode={focusNode}
                onActivate={() => void titleLinks.open('title', bookmarkLink(list[index]!, catalogueMatcher))}
              />
            )}
          />
        </div>
      </TvFocusScope>
    </TrackedScreen>
  );
}

function Tile({ bookmark, width, ...tile }: TvTileProps & { bookmark: Bookmark; width: number }) {
  const { name, label, posterUrl } = useShownTitle(titleOfBookmark(bookmark));
  return (
    <TvPosterTile
      {...tile}
      imageUrl={posterUrl ?? bookmark.backdropUrl}
      title={name ?? ''}
      label={label}
      subtitle={bookmark.year}
      width={width}
      height={1.5 * width}
    />
  );
}
