/*
 * Shows a series of the playlist on the shared explorer page, with a season picker and the
 * episodes of the selected season. The outer component holds the series on screen, and the inner
 * one loads it. Selecting a season may start loading another version, during which the detail is
 * absent. The inner page therefore keeps a copy of the last seasons to bridge that gap.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { SeriesItem } from '#sources/catalogue/records.ts';
import { useSeriesDetail } from '../../data/use_playlist_title.ts';
import { useSimilarItems } from '../../data/use_similar_items.ts';
import { seriesWatchState } from '../../data/watch_labels.ts';
import { SeasonPicker, showSeasonPicker } from '../../parts/season_picker.tsx';
import { TitleSection } from '../../parts/sections.tsx';
import { useTitles } from '../../titles_services.ts';
import { EpisodeCardRow } from './episode_cards.tsx';
import { ExplorerPlaylistPage } from './explorer_playlist_page.tsx';

/** The page of a playlist's series behind collections and filmographies. A similar series of the playlist takes its place. */
export function ExplorerSeriesDetail({ series }: { series: SeriesItem }) {
  // Only the first series comes from the prop; later ones come through `replaceSeries`.
  const [shown, replaceSeries] = useState(series);
  // A new key discards the inner page, and with it the seasons remembered from the previous
  // series.
  return <SeriesPage key={shown.seriesId} opened={shown} replaceSeries={replaceSeries} />;
}

function SeriesPage({
  opened,
  replaceSeries,
}: {
  opened: SeriesItem;
  replaceSeries: (series: SeriesItem) => void;
}) {
  const { t } = useTranslation();
  const services = useTitles();
  const title = useSeriesDetail(opened);
  const { page, series, detail } = title;
  const similar = useSimilarItems('series', series.tmdbId, opened.seriesId);
  // The picker stays while another version loads, so that the remote does not lose its place.
  const [lastSeasons, setLastSeasons] = useState(page.seasonPickerEntries);
  // Current entries count only while there is a detail. Suppose three seasons are shown and a
  // choice makes the detail go away: the three remembered ones keep the section and picker in
  // place, only the episode row disappears, and fresh entries take over once the detail is back.
  const seasons = detail ? page.seasonPickerEntries : lastSeasons;
  // Returns false when the playlist lacks the series, so that the shared page opens it separately.
  const showInPlace = (tmdbId: number) => {
    const other = services.series.match({ tmdbId })?.entry;
    if (other) replaceSeries(other);
    return other !== undefined;
  };
  return (
    <ExplorerPlaylistPage
      title={title}
      watchState={seriesWatchState(t, title.resumeEntry)}
      similar={similar}
      showInPlace={showInPlace}
    >
      {(detail || seasons.length > 0) && (
        <TitleSection title={t('playerControls.episodes')}>
          {showSeasonPicker(seasons) && (
            <SeasonPicker
              entries={seasons}
              current={page.selectedSeason}
              detail={detail}
              onSelect={(entry) => {
                // Saves the seasons on screen together with the selection. Once the detail is
                // gone, the page's own entries are no longer used, so a later save would miss
                // them.
                setLastSeasons(seasons);
                page.selectSeason(entry);
              }}
            />
          )}
          {detail && (
            <EpisodeCardRow
              key={page.selectedSeason}
              series={series}
              episodes={page.episodes}
              onPlay={(episode) => title.play(episode)}
            />
          )}
        </TitleSection>
      )}
    </ExplorerPlaylistPage>
  );
}
