/*
 * Puts together the page of a playlist's film from the shared `PlaylistTitlePage` and the sections
 * below its actions. `useMovieDetail` gives one title object, which the frame, the buttons and the
 * sections all read. The synopsis, cast and related films wait for `detail`, as they take their
 * content from it or belong beneath it.
 */
import { useTranslation } from 'react-i18next';
import { DownloadButton, useDownloads } from '#features/downloads';
import { progressFraction } from '#features/library';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { VodMovie } from '#sources/catalogue/records.ts';
import { useMovieDetail } from '../../data/use_playlist_title.ts';
import { CastSection } from '../../parts/cast.tsx';
import { HeaderSlot } from '../../parts/header/header_parts.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { RelatedTitles } from '../../parts/related_titles.tsx';
import { Inset } from '../../parts/sections.tsx';
import { SynopsisCard } from '../../parts/synopsis.tsx';
import { XrayHighlights } from '../../parts/title_states.tsx';
import { WatchButton } from '../../parts/watch_button.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './playlist_title.module.css';
import { PlaylistTitlePage } from './playlist_title_page.tsx';

/** The page of a playlist's film, for touch and mouse. */
export function MovieDetailScreen({ movie: opened }: { movie: VodMovie }) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const { launcher } = useTitles();
  const { isWideLayout } = useLayoutMetrics();
  const title = useMovieDetail(opened);
  // Made here and handed to the frame, because the `HeaderSlot` around the synopsis needs the same
  // header object.
  const header = useDetailHeader(title.headerData);
  // The download button depends on `version.item`, so it can come or go when another version is
  // chosen.
  const { page, movie, detail, resumeEntry, version } = title;
  // Asks for a completed download, so one that is still running does not bring the offline action
  // to the failure view.
  const isDownloaded = useNotifier(useDownloads().downloads, (d) =>
    d.isDownloadCompleted(movie.streamId, 'movie'),
  );
  // The offline action, the watch button and the finished download all call the same
  // `title.play()`, so the choice of what to play is not made here. Without a resume entry
  // `progress` is undefined and not 0, which keeps a film with nothing to resume apart from one at
  // its very start. The synopsis appears if there is a plot or a director; with neither, its inset
  // is left out too, so no empty space remains.
  return (
    <PlaylistTitlePage
      title={title}
      header={header}
      failureTitle={t('movieDetail.loadFailedTitle')}
      offlineAction={isDownloaded && { label: t('downloads.playOffline'), onPress: () => title.play() }}
      mainButton={
        <WatchButton
          label={t('common.watch')}
          progress={resumeEntry ? progressFraction(resumeEntry) : undefined}
          isBusy={title.isLaunching}
          onPress={() => title.play()}
        />
      }
      download={
        // Downloads are filed under the ids of the active playlist.
        page.catalogueId(version.item) !== null && (
          <DownloadButton
            kind="movie"
            vodId={movie.streamId}
            variant={isWideLayout ? 'desktopPill' : 'iconLabel'}
            buildRequest={() => launcher.buildDownloadRequest(page.request)}
            onPlay={() => title.play()}
          />
        )
      }
    >
      {detail && (
        <>
          <div className={`${styles.column} ${isWideLayout ? styles.narrow : ''}`}>
            {(detail.plot || detail.director) && (
              <Inset>
                <HeaderSlot header={header} part="body" staggerIndex={2}>
                  <SynopsisCard overview={detail.plot} director={detail.director} />
                </HeaderSlot>
              </Inset>
            )}
            <XrayHighlights xray={detail.xray} />
          </div>
          <CastSection cast={detail.tmdbCast} names={detail.cast} />
          <RelatedTitles
            title={t('vod.moreLikeThis')}
            items={page.relatedMovies}
            mostInGrid={15}
            onOpen={(other) => void navigator.push(<MovieDetailScreen movie={other} />, fadeInRoute)}
          />
        </>
      )}
    </PlaylistTitlePage>
  );
}
