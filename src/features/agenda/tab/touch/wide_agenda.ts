import { startOfDay, startOfMonth, startOfWeek } from '#core/days.ts';
import { agendaBucketKey, isNightTime } from '../../data/days.ts';
import type { AgendaContent } from '../agenda_model.ts';
import { type AgendaListItem, agendaListItems, isFinishedEntry, isLiveEntry } from '../agenda_sections.ts';

export const AGENDA_RANGES = ['day', 'week', 'month'] as const;
export type AgendaRange = (typeof AGENDA_RANGES)[number];

const AGENDA_DOTS = ['sport', 'episode', 'movie'] as const;
export type AgendaDot = (typeof AGENDA_DOTS)[number];

export interface AgendaDay {
  /** Local midnight. */
  readonly date: number;
  readonly dayItems: readonly AgendaListItem[];
  /** Matches of the small hours that follow the day. */
  readonly nightItems: readonly AgendaListItem[];
}

export const wideAgendaItems = ({
  entries,
  titles,
  now,
}: Pick<AgendaContent, 'entries' | 'titles' | 'now'>) =>
  agendaListItems(
    entries,
    titles.filter(({ date }) => date >= startOfDay(now, -31)),
  ).sort((a, b) => a.date - b.date);

/** The first and the last day, as local midnights. */
export function agendaRangeBounds(day: number, range: AgendaRange): [first: number, last: number] {
  if (range === 'day') return [day, day];
  if (range === 'week') return [startOfWeek(day), startOfDay(startOfWeek(day), 6)];
  return [startOfMonth(day), startOfDay(startOfMonth(day, 1), -1)];
}

/** After midnight, the matches of this night are still today's. */
const isOfThisNight = ({ entry, date }: AgendaListItem, now: number) =>
  entry !== undefined && isNightTime(now) && agendaBucketKey(date, now) === 'tonight';
const isNightItem = (item: AgendaListItem, now: number) =>
  item.entry !== undefined && isNightTime(item.date) && !isOfThisNight(item, now);
const dayOf = (item: AgendaListItem, now: number) =>
  isOfThisNight(item, now) ? startOfDay(now) : startOfDay(item.date, isNightItem(item, now) ? -1 : 0);

/** The days of the range that have items. `items` are sorted by date. */
export function groupAgendaDays(
  items: readonly AgendaListItem[],
  selectedDay: number,
  range: AgendaRange,
  now: number,
): AgendaDay[] {
  const [first, last] = agendaRangeBounds(selectedDay, range);
  const dates = [...new Set(items.map((item) => dayOf(item, now)))].filter(
    (date) => date >= first && date <= last,
  );
  return dates.map((date) => {
    const ofDay = items.filter((item) => dayOf(item, now) === date);
    return {
      date,
      dayItems: ofDay.filter((item) => !isNightItem(item, now)),
      nightItems: ofDay.filter((item) => isNightItem(item, now)),
    };
  });
}

export const defaultAgendaSelection = (items: readonly AgendaListItem[], now: number) =>
  items.find(isLiveEntry) ??
  items.find((item) => item.entry && !isFinishedEntry(item) && item.date > now) ??
  items.find((item) => !isFinishedEntry(item)) ??
  items[0];

/** The markers of each day that has any, by local midnight. A star's appearance marks nothing. */
export function monthDots(items: readonly AgendaListItem[], now: number) {
  const dots = new Map<number, AgendaDot[]>();
  for (const dot of AGENDA_DOTS)
    for (const day of new Set(
      items.filter(({ title }) => (title?.kind ?? 'sport') === dot).map((item) => dayOf(item, now)),
    ))
      dots.set(day, [...(dots.get(day) ?? []), dot]);
  return dots;
}
