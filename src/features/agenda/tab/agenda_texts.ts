import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { formatList } from '#kit/theme/formats.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useAgenda } from '../agenda_services.ts';
import { sportLabelKey } from '../data/event_presentation.ts';
import type { FollowEntity } from '../data/records.ts';
import { shortTeamName } from '../data/sports_names.ts';

const MOST_NAMES = 3;

/**
 * What an agenda that can have no matches offers instead: favourite series, whose episodes appear in it, or
 * without film data the channels. Null where matches can appear, and for a viewer who follows something.
 */
export function useInsteadOfMatches(follows: readonly FollowEntity[]) {
  const { destinations } = useAgenda();
  const hasSchedule = useOffer('matches');
  const hasFilmData = useOffer('filmData');
  if (hasSchedule || follows.length > 0) return null;
  const tab = hasFilmData ? 'series' : 'liveTv';
  const label = hasFilmData ? 'emptyCtaSeries' : 'emptyCtaWithoutDates';
  return { tab, label, open: () => destinations.open(tab) } as const;
}

/** What an agenda without rows says: what is followed, or an invitation to follow something. */
export function useEmptyTexts(follows: readonly FollowEntity[]) {
  const { t } = useTranslation();
  const instead = useInsteadOfMatches(follows);
  if (instead?.tab === 'liveTv')
    return {
      title: t('discovery.agenda.emptyTitleWithoutDates'),
      body: t('discovery.agenda.emptyBodyWithoutDates'),
    };
  if (follows.length === 0)
    return {
      title: t('discovery.agenda.emptyTitle'),
      body: t(`discovery.agenda.${instead ? 'emptyBodyWithoutSchedule' : 'emptyBody'}`),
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
