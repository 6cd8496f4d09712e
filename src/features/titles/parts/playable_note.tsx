import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { type SeriesDetail, sortedSeasonNumbers } from '#provider/catalogue/series_detail.ts';
import type { TmdbTitlePage } from '../data/use_tmdb_title.ts';

/**
 * Names the playlists that the title plays from, which need not be the active one, and
 * the last episode there is.
 */
export function PlayableNote({ page: { state } }: { page: TmdbTitlePage }) {
  const { t } = useTranslation();
  // A playlist is listed once for each of its versions.
  const playlists = new Set(state.item?.availablePlaylists.map(({ playlistName }) => playlistName));
  const episode = state.episodes && lastEpisodeLabel(state.episodes);
  const parts = [...playlists, episode && t('seriesDetail.lastAvailable', { episode })].filter(Boolean);
  if (parts.length === 0) return null;
  return (
    <>
      <AppIcon glyph="check" size={16} />
      <span>{formatLine(parts)}</span>
    </>
  );
}

function lastEpisodeLabel(detail: SeriesDetail) {
  const last = sortedSeasonNumbers(detail)
    .flatMap((season) => detail.episodesBySeason.get(season)!.slice(-1))
    .at(-1);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return last && `S${twoDigits(last.season)} E${twoDigits(last.episodeNum)}`;
}
