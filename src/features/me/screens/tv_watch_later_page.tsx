import { useTranslation } from 'react-i18next';
import { type Bookmark, bookmarkLink, keyOfBookmark, titleOfBookmark } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { TvPosterTile, type TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import { TvTitleGrid } from '#kit/tv_detail/tv_title_grid.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMe } from '../me_services.ts';
import styles from './library_pages.module.css';

export const showTvWatchLater = ({ navigator }: ScreenContext) =>
  navigator.push(<TvWatchLaterPage />, fadeInRoute);

/** The whole watch-later list, of which the television's home shows the start. */
function TvWatchLaterPage() {
  const { t } = useTranslation();
  const { bookmarks, titleLinks, catalogueMatcher } = useMe();
  const list = useNotifier(bookmarks, (store) => store.bookmarks);
  return (
    <TrackedScreen name="bookmarks">
      <TvFocusScope>
        <div className={styles.tvPage}>
          <TvTitleGrid
            hasDetail
            endSpace={40}
            header={<h1>{t('me.watchLater')}</h1>}
            footer={list.length === 0 && <EmptyState glyph="watchLaterOff" text={t('me.emptyBookmarks')} />}
            itemCount={list.length}
            itemKey={(index) => keyOfBookmark(list[index]!)}
          >
            {(index, cell) => (
              <Tile
                {...cell}
                bookmark={list[index]!}
                autofocus={index === 0}
                onActivate={() => void titleLinks.open('title', bookmarkLink(list[index]!, catalogueMatcher))}
              />
            )}
          </TvTitleGrid>
        </div>
      </TvFocusScope>
    </TrackedScreen>
  );
}

function Tile({ bookmark, ...tile }: TvTileProps & { bookmark: Bookmark; width: number; height: number }) {
  const shown = useShownTitle(titleOfBookmark(bookmark));
  return (
    <TvPosterTile
      {...tile}
      look={shown}
      title={shown.name ?? ''}
      label={shown.label}
      subtitle={bookmark.year}
    />
  );
}
