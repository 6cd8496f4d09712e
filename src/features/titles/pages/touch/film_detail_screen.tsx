/*
 * Fills the shared title page with what belongs to a playlist's film: the watch and download
 * buttons, the texts and the related films. `useFilmDetail` turns the opened film into one title
 * object, and playback, the download request and the resume state all draw on it. The props from
 * `usePlaylistPage` are spread first, so a prop named here wins over one of the same name.
 */
import { useTranslation } from 'react-i18next';
import { DownloadButton, useDownloads, wantedFilm } from '#features/downloads';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Film } from '#provider/catalogue/records.ts';
import { useMoreLikeFilm } from '../../data/use_more_like_this.ts';
import { useFilmDetail } from '../../data/use_playlist_title.ts';
import { filmWatchState } from '../../data/watch_labels.ts';
import { useTitles } from '../../titles_services.ts';
import { TitlePage } from './title_page.tsx';
import { usePlaylistPage } from './use_playlist_page.ts';
import { WatchButton } from './watch_button.tsx';

/** The page of a playlist's film, for touch and mouse. */
export function FilmDetailScreen({ film: opened }: { film: Film }) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const { launcher } = useTitles();
  const { isWideLayout } = useLayoutMetrics();
  const title = useFilmDetail(opened);
  const { page, film, detail, resumeEntry, version } = title;
  // Another film opens as a new instance of this screen on top, so going back returns to this one.
  // The result reaches the page only once there is a detail; until then an empty list is passed.
  const related = useMoreLikeFilm(
    title,
    (other) => void navigator.push(<FilmDetailScreen film={other} />, fadeInRoute),
  );
  const isDownloaded = useNotifier(useDownloads().downloads, (d) => d.isDownloadCompleted(wantedFilm(film)));
  // `offline` is false, not an action, until the download has completed.
  const common = usePlaylistPage(title, {
    title: t('movieDetail.loadFailedTitle'),
    offline: isDownloaded && { label: t('downloads.playOffline'), onPress: title.playOffline },
  });
  return (
    <TitlePage
      {...common}
      mainButton={
        <WatchButton
          {...filmWatchState(t, resumeEntry)}
          isBusy={title.isLaunching}
          onPress={() => title.play()}
        />
      }
      download={
        // Downloads are filed under the ids of the active playlist.
        page.catalogueId(version.item) !== null && (
          <DownloadButton
            wanted={wantedFilm(film)}
            variant={isWideLayout ? 'desktopPill' : 'iconLabel'}
            buildRequest={() => launcher.buildDownloadRequest(page.request)}
            onPlay={title.playOffline}
          />
        )
      }
      overview={detail?.plot}
      director={detail?.director}
      castNames={detail?.cast}
      related={detail ? related : []}
    />
  );
}
