/*
 * Fills the shared title page with the data of one series. The result of `useSeriesDetail` drives
 * the rest: the watch button, the episode list, the related titles and, through `usePlaylistPage`,
 * the loading status and the failure view. Choosing a related series pushes another instance of
 * this same screen.
 */
import { useTranslation } from 'react-i18next';
import { openDownloadsScreen, useDownloads } from '#features/downloads';
import { useKit } from '#kit/kit_services.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Series } from '#provider/catalogue/records.ts';
import { useMoreLikeSeries } from '../../data/use_more_like_this.ts';
import { useSeriesDetail } from '../../data/use_playlist_title.ts';
import { seriesWatchState } from '../../data/watch_labels.ts';
import { EpisodeList } from './episode_list.tsx';
import { TitlePage } from './title_page.tsx';
import { usePlaylistPage } from './use_playlist_page.ts';
import { WatchButton } from './watch_button.tsx';

/** The page of a playlist's series, for touch and mouse. */
export function SeriesDetailScreen({ series: opened }: { series: Series }) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const title = useSeriesDetail(opened);
  // From here on `series` is the one the hook returns, not the `opened` prop. `detail` can still
  // be absent, and its texts can be empty, so the page falls back with `||` to the fields of
  // `series`.
  const { series, detail } = title;
  const related = useMoreLikeSeries(
    title,
    (other) => void navigator.push(<SeriesDetailScreen series={other} />, fadeInRoute),
  );
  const screen = useScreen();
  // While this is false, `offline` below is false too, and the failure view leaves out the way to
  // the downloads.
  const hasDownloads = useNotifier(useDownloads().downloads, (d) => d.hasCompletedDownloads);
  const common = usePlaylistPage(title, {
    title: t('common.loadFailedTitle'),
    offline: hasDownloads && {
      label: t('offline.viewMyDownloads'),
      onPress: () => openDownloadsScreen(screen),
    },
  });
  return (
    <TitlePage
      {...common}
      mainButton={
        <WatchButton
          {...seriesWatchState(t, title.next)}
          isBusy={title.isLaunching}
          onPress={title.page.seasonPickerEntries.length > 0 ? () => title.play() : undefined}
        />
      }
      overview={detail?.plot || series.plot}
      director={detail?.director || series.director}
      castNames={detail?.cast || series.cast}
      episodes={<EpisodeList title={title} />}
      related={detail ? related : []}
    />
  );
}
