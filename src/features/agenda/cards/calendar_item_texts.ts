/*
 * Builds the texts that agenda rows and the details pane show for an item, so that both word its
 * title and status alike.
 */
import type { TFunction } from 'i18next';
import { formatLine } from '#kit/theme/formats.ts';
import type { CalendarAgendaItem } from '../data/calendar_agenda_item.ts';
import { KIND_COLOURS } from './small_views.tsx';

/**
 * Compares with null, so season 0 or episode 0 still yields a code.
 */
export const episodeCode = (t: TFunction, { kind, season, episode }: CalendarAgendaItem) =>
  kind === 'episode' && season !== null && episode !== null
    ? t('discovery.agenda.episodeCode', { season, episode })
    : null;

export const calendarItemTitle = (t: TFunction, item: CalendarAgendaItem) =>
  formatLine([item.title, episodeCode(t, item)]);

/** Whether the title is available or expected, or which star appears in it. */
export function calendarItemStatus(
  t: TFunction,
  { kind, available, isNew, starNames, title }: CalendarAgendaItem,
) {
  // Comes first because a star's line ignores availability. Without any star names, the item's own
  // title is named.
  if (kind === 'star')
    return {
      text: t('discovery.agenda.starWith', { names: starNames.length > 0 ? starNames : [title] }),
      colour: KIND_COLOURS.star,
    };
  if (!available) return { text: t(`discovery.agenda.${kind}Expected`), colour: KIND_COLOURS[kind] };
  // `isNew` matters for movies alone: a new episode still gets `episodeAvailable`.
  const key = kind === 'movie' && isNew ? 'movieNew' : (`${kind}Available` as const);
  return { text: t(`discovery.agenda.${key}`), colour: 'var(--good-colour)' };
}
