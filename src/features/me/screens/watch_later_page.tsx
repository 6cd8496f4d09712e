import { useTranslation } from 'react-i18next';
import { type Bookmark, bookmarkLink, keyOfBookmark, titleOfBookmark } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { type CellSize, LazyGrid } from '#kit/lists/lazy_grid.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { formatList } from '#kit/theme/formats.ts';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMe } from '../me_services.ts';
import styles from './library_pages.module.css';
import { MeEmptyState } from './me_empty_state.tsx';

export const showWatchLater = ({ navigator }: ScreenContext) =>
  navigator.push(<WatchLaterPage />, fadeInRoute);

function WatchLaterPage() {
  const { t } = useTranslation();
  const { bookmarks, titleLinks, catalogueMatcher } = useMe();
  const { width, pageEdgePadding } = useLayoutMetrics();
  const list = useNotifier(bookmarks, (b) => b.bookmarks);
  const state = useNotifier(bookmarks, (b) => b.state.kind);
  const openBookmark = (bookmark: Bookmark) => {
    lightHaptic();
    void titleLinks.open('title', bookmarkLink(bookmark, catalogueMatcher));
  };
  return (
    <TrackedScreen name="bookmarks">
      <PageFrame title={t('me.watchLater')} isFlush>
        <div className={styles.body}>
          {list.length === 0 ? (
            <MeEmptyState
              icon="watchLaterOff"
              message={t('me.emptyBookmarks')}
              loading={state === 'loading'}
              onRetry={state === 'failed' && (() => bookmarks.loadBookmarks())}
            />
          ) : (
            <LazyGrid
              columns={width >= 700 ? 5 : 3}
              mainSpacing={14}
              crossSpacing={10}
              aspectRatio={2 / 3}
              textHeight={54}
              padding={{ horizontal: pageEdgePadding, top: 0, bottom: 24 }}
              itemCount={list.length}
              itemKey={(index) => keyOfBookmark(list[index]!)}
              itemBuilder={(index, _, cell) => (
                <WatchLaterTile
                  bookmark={list[index]!}
                  cell={cell}
                  onTap={() => openBookmark(list[index]!)}
                />
              )}
            />
          )}
        </div>
      </PageFrame>
    </TrackedScreen>
  );
}

function WatchLaterTile({
  bookmark,
  cell,
  onTap,
}: {
  bookmark: Bookmark;
  cell: CellSize;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  const shown = useShownTitle(titleOfBookmark(bookmark));
  return (
    <button
      type="button"
      aria-label={formatList(t, [shown.label, bookmark.year])}
      className={styles.bookmark}
      onClick={onTap}
    >
      <TitlePicture title={shown} frame="upright" {...cell} className={styles.poster} />
      <strong dir="auto">{shown.name}</strong>
      <small>{bookmark.year}</small>
    </button>
  );
}
