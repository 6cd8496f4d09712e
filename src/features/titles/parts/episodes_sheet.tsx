/*
 * Lets the viewer pick an episode from a sheet and hands it back through a promise. The sheet
 * receives a series that is already loaded, so changing the season only reads another list from
 * it. The route's `close` ends the sheet, and its argument becomes the result.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { firstSeason, seasonEntries } from '#features/launcher';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';
import { episodeLengthLabel } from '../data/episode_rules.ts';
import styles from './episodes_sheet.module.css';
import { SeasonPicker } from './season_picker.tsx';

/** Resolves with the chosen episode, or with undefined when the viewer dismisses the sheet. */
export const showEpisodesSheet = (screen: ScreenContext, series: SeriesDetail) =>
  showAdaptiveSheet<EpisodeItem>(screen, <EpisodesSheet series={series} />, { heightFactor: 0.7 });

/**
 * Holds the selected season as its only state and derives the rest from the series in each render.
 */
function EpisodesSheet({ series }: { series: SeriesDetail }) {
  const { t } = useTranslation();
  // Called with an episode by a row, and without an argument by the close button, which gives the
  // caller undefined.
  const { close } = useRoute();
  // Falls back to 1 if the series has no first season. If season 1 is not there either, the list
  // is empty and the message about missing episodes shows.
  const [season, setSeason] = useState(firstSeason(series) ?? 1);
  // The null version is added for the picker. The sheet itself reads only the season from the
  // chosen entry.
  const seasons = seasonEntries(series).map((entry) => ({ ...entry, version: null }));
  const episodes = series.episodesBySeason.get(season) ?? [];
  // The picker is left out for a single season, where there is nothing to choose. The list is
  // keyed by season, so a change builds it anew: rows and growth of the old season are dropped,
  // and the first row of the new one is mounted with autofocus. Without the key, React could keep
  // parts of the old list. The length is shown only for episodes that have a duration.
  return (
    <SheetSurface label={t('seriesDetail.episodes')} className={styles.sheet}>
      <header>
        <h2>{t('seriesDetail.episodes')}</h2>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
      </header>
      {seasons.length > 1 && (
        <SeasonPicker
          variant="short"
          entries={seasons}
          current={season}
          onSelect={(entry) => setSeason(entry.season)}
        />
      )}
      <div key={season} className={styles.list}>
        {episodes.length === 0 && <p>{t('seriesDetail.noEpisodesFound')}</p>}
        <GrowingList items={episodes}>
          {(episode, at) => (
            <PressableSurface
              key={episode.id}
              shape="list"
              cornerRadius={12}
              autofocus={at === 0}
              onTap={() => close(episode)}
            >
              {(focused) => (
                <div className={styles.row} data-focused={focused || undefined}>
                  <b>{episode.episodeNum}</b>
                  <span>
                    <span dir="auto">
                      {episode.title || t('contentMessages.episodeNumber', { num: episode.episodeNum })}
                    </span>
                    {episode.duration && <small>{episodeLengthLabel(t, episode)}</small>}
                  </span>
                  <AppIcon glyph="play" size="1.7em" colour="var(--accent-colour)" />
                </div>
              )}
            </PressableSurface>
          )}
        </GrowingList>
      </div>
    </SheetSurface>
  );
}
