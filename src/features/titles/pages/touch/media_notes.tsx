import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { type SeriesDetail, sortedSeasonNumbers } from '#sources/catalogue/series_detail.ts';
import type { TmdbTitle } from '../../data/use_tmdb_title.ts';

const TEXTS = {
  checking: 'checkingPlaylist',
  // The backend can know that a title is there without knowing a stream that plays it.
  available: 'streamUnavailable',
  // Nobody has read the whole playlist, as with most portals.
  pending: 'notFoundInPlaylist',
  expected: 'notAvailableInPlaylist',
  unavailable: 'notAvailableInPlaylist',
} as const;

/** Says why the title cannot be watched, and until when. */
export function MissingNote({
  page: { facts, availability },
  isReminderOn,
}: {
  page: TmdbTitle;
  isReminderOn: boolean;
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { estimatedArrival } = facts;
  return (
    <>
      {availability === 'checking' ? <Spinner size={16} /> : <AppIcon glyph="information" size={16} />}
      <span>
        {t(`mediaDetail.${isReminderOn ? 'remindOn' : TEXTS[availability]}`)}
        {estimatedArrival !== undefined &&
          ` ${t('mediaDetail.estimatedArrival')} ~${formatDateLocalized('yMMMMd', new Date(estimatedArrival))}`}
      </span>
    </>
  );
}

/** Names the playlists that the title plays from, which need not be the active one, and the last episode there is. */
export function PlayableNote({ page: { state } }: { page: TmdbTitle }) {
  const { t } = useTranslation();
  // A playlist is listed once for each of its versions.
  const playlists = new Set(state.item?.availablePlaylists.map(({ playlistName }) => playlistName));
  const episode = state.episodes && lastEpisodeLabel(state.episodes);
  const parts = [...playlists, episode && t('seriesDetail.lastAvailable', { episode })].filter(Boolean);
  if (parts.length === 0) return null;
  return (
    <>
      <AppIcon glyph="check" size={16} />
      <span>{parts.join(' · ')}</span>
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
