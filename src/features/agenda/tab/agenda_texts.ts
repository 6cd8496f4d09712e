import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { formatList } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { sportLabelKey } from '../data/event_presentation.ts';
import type { FollowEntity } from '../data/records.ts';
import { shortTeamName } from '../data/sports_names.ts';

const MOST_NAMES = 3;

/** Whether matches can appear in the agenda of the playlist in use. */
export const useHasMatchSchedule = () =>
  useNotifier(useAgenda().playlists, ({ activePlaylist }) => activePlaylist?.hasMatchSchedule ?? true);

/** Opens the channels, where neither matches nor releases can appear in the agenda. Null elsewhere. */
export function useLiveTvInstead(follows: readonly FollowEntity[]) {
  const { destinations, playlists } = useAgenda();
  const hasSchedule = useHasMatchSchedule();
  const hasFilmData = useNotifier(playlists, (p) => p.hasFilmData);
  return hasSchedule || hasFilmData || follows.length > 0 ? null : () => destinations.open('liveTv');
}

/** What an agenda without rows says: what is followed, or an invitation to follow something. */
export function useEmptyTexts(follows: readonly FollowEntity[]) {
  const { t } = useTranslation();
  const hasSchedule = useHasMatchSchedule();
  if (useLiveTvInstead(follows))
    return {
      title: t('discovery.agenda.emptyTitleWithoutDates'),
      body: t('discovery.agenda.emptyBodyWithoutDates'),
    };
  if (follows.length === 0)
    return {
      title: t('discovery.agenda.emptyTitle'),
      body: t(`discovery.agenda.${hasSchedule ? 'emptyBody' : 'emptyBodyWithoutSchedule'}`),
    };
  const names = follows.slice(0, MOST_NAMES).map((follow) => shortTeamName(follow.name, follow.entityType));
  if (follows.length > MOST_NAMES) names.push('…');
  const list = formatList(t, names);
  const mayFill = follows.some(({ hasSchedule }) => hasSchedule);
  return {
    title: t('discovery.agenda.emptyFollowedTitle'),
    body: t(`discovery.agenda.${mayFill ? 'emptyFollowedBody' : 'emptyWithoutSchedule'}`, { names: list }),
  };
}

export function agendaFilterLabel(t: TFunction, option: string | null) {
  if (option === null) return t('discovery.agenda.all');
  if (option === 'series') return t('discovery.agenda.filterSeries');
  return t(option === 'movies' ? 'discovery.agenda.filterMovies' : sportLabelKey(option));
}
