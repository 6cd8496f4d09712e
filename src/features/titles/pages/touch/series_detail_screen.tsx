import { useTranslation } from 'react-i18next';
import { openDownloadsScreen, useDownloads } from '#features/downloads';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { SeriesItem } from '#sources/catalogue/records.ts';
import { useSeriesDetail } from '../../data/use_playlist_title.ts';
import { seriesWatchState } from '../../data/watch_labels.ts';
import { CastSection } from '../../parts/cast.tsx';
import { HeaderSlot } from '../../parts/header/header_parts.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { RelatedTitles } from '../../parts/related_titles.tsx';
import { Inset } from '../../parts/sections.tsx';
import { SynopsisCard } from '../../parts/synopsis.tsx';
import { XrayHighlights } from '../../parts/title_states.tsx';
import { WatchButton } from '../../parts/watch_button.tsx';
import { useTitles } from '../../titles_services.ts';
import { EpisodeList } from './episode_list.tsx';
import styles from './playlist_title.module.css';
import { PlaylistTitlePage } from './playlist_title_page.tsx';

/** The page of a playlist's series, for touch and mouse. */
export function SeriesDetailScreen({ series: opened }: { series: SeriesItem }) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const services = useTitles();
  const { isWideLayout } = useLayoutMetrics();
  const title = useSeriesDetail(opened);
  const header = useDetailHeader(title.headerData);
  const { series, detail } = title;
  const screen = useScreen();
  const hasDownloads = useNotifier(useDownloads().downloads, (d) => d.hasCompletedDownloads);
  const plot = detail?.plot || series.plot;
  const director = detail?.director || series.director;
  const episodes = <EpisodeList title={title} isWide={isWideLayout} />;
  return (
    <PlaylistTitlePage
      title={title}
      header={header}
      failureTitle={t('common.loadFailedTitle')}
      offlineAction={
        hasDownloads && { label: t('offline.viewMyDownloads'), onPress: () => openDownloadsScreen(screen) }
      }
      mainButton={
        <WatchButton
          {...seriesWatchState(t, title.resumeEntry)}
          isBusy={title.isLaunching}
          onPress={title.page.seasonPickerEntries.length > 0 ? () => title.play() : undefined}
        />
      }
    >
      {detail && (
        <div className={isWideLayout ? styles.columns : undefined}>
          <div className={styles.column}>
            {(plot || director) && (
              <Inset>
                <HeaderSlot header={header} part="body" staggerIndex={2}>
                  <SynopsisCard overview={plot} director={director} />
                </HeaderSlot>
              </Inset>
            )}
            <XrayHighlights xray={detail.xray} />
            <CastSection cast={detail.tmdbCast} names={detail.cast || series.cast} />
            {!isWideLayout && episodes}
            <RelatedTitles
              title={t('series.moreLikeThis')}
              items={services.series.relatedSeries(series)}
              mostInGrid={8}
              onOpen={(other) => void navigator.push(<SeriesDetailScreen series={other} />, fadeInRoute)}
            />
          </div>
          {isWideLayout && episodes}
        </div>
      )}
    </PlaylistTitlePage>
  );
}
