import { startOfDay } from '#core/days.ts';
import type { CalendarAgendaItem } from '../data/calendar_agenda_item.ts';
import type { MatchedEntry, WhereToWatch } from '../data/channels/where_to_watch.ts';
import { AGENDA_BUCKET_KEYS, type AgendaBucketKey, agendaBucketKey, isNightTime } from '../data/days.ts';
import { firstOfEach } from '../data/event_presentation.ts';

/** One row of an agenda: a match or a title. */
export type AgendaListItem = { readonly key: string; readonly date: number } & (
  | { readonly entry: MatchedEntry; readonly title?: undefined }
  | { readonly entry?: undefined; readonly title: CalendarAgendaItem }
);

export interface AgendaSection {
  readonly key: AgendaBucketKey;
  readonly items: readonly AgendaListItem[];
}

const KEPT_DAYS = 7;

/** Leaves out matches without a start, recommendations, and repeats. */
export function agendaListItems(entries: readonly MatchedEntry[], titles: readonly CalendarAgendaItem[]) {
  const items: AgendaListItem[] = [
    ...entries.flatMap((entry) =>
      entry.event.startsAt === null ? [] : { key: entry.event.id, date: entry.event.startsAt, entry },
    ),
    ...titles.flatMap((title) =>
      title.recommendation ? [] : { key: `vod:${title.id}`, date: title.date, title },
    ),
  ];
  return firstOfEach(items, ({ key }) => key);
}

export const isLiveEntry = ({ entry }: AgendaListItem) => entry?.event.status === 'live';
export const isFinishedEntry = ({ entry }: AgendaListItem) => entry?.event.status === 'finished';
const agendaItemPriority = (item: AgendaListItem) => (isLiveEntry(item) ? 0 : isFinishedEntry(item) ? 2 : 1);

const sportOf = ({ event }: MatchedEntry) => event.sport ?? 'other';
const categoryOf = ({ kind }: CalendarAgendaItem) => (kind === 'movie' ? 'movies' : 'series');

/** Groups by the device's clock. `filter` is one of `agendaFilterOptions`. */
export function groupAgendaSections(
  entries: readonly MatchedEntry[],
  now: number,
  titles: readonly CalendarAgendaItem[],
  filter: string | null = null,
): AgendaSection[] {
  const oldest = startOfDay(now, -KEPT_DAYS);
  const items = agendaListItems(
    entries,
    titles.filter(({ reminder, date }) => reminder || date >= oldest),
  )
    .filter((item) => !filter || filter === (item.entry ? sportOf(item.entry) : categoryOf(item.title)))
    .sort((a, b) => agendaItemPriority(a) - agendaItemPriority(b) || a.date - b.date);
  // After midnight, the night comes before the rest of the day.
  const order = isNightTime(now)
    ? new Set<AgendaBucketKey>(['tonight', ...AGENDA_BUCKET_KEYS])
    : AGENDA_BUCKET_KEYS;
  return [...order]
    .map((key) => ({
      key,
      items: items.filter(({ date }) => agendaBucketKey(date, now) === key),
    }))
    .filter(({ items }) => items.length > 0);
}

/**
 * The sports, most frequent first, then "series" and "movies". A single option is no choice, and gives none.
 */
export function agendaFilterOptions(entries: readonly MatchedEntry[], titles: readonly CalendarAgendaItem[]) {
  const counts = new Map<string, number>();
  for (const sport of entries.map(sportOf)) counts.set(sport, (counts.get(sport) ?? 0) + 1);
  const categories = titles.filter(({ recommendation }) => !recommendation).map(categoryOf);
  const options = [
    ...[...counts].sort((a, b) => b[1] - a[1]).map(([sport]) => sport),
    ...(['series', 'movies'] as const).filter((category) => categories.includes(category)),
  ];
  return options.length > 1 ? options : [];
}

/** What the rows of matches say about their channels, by event id. "Announced later" is said only once. */
export function watchLines(sections: readonly AgendaSection[]) {
  const lines = new Map<string, WhereToWatch>();
  let wasAnnounced = false;
  for (const { entry } of sections.flatMap(({ items }) => items)) {
    if (!entry || entry.event.status === 'finished') continue;
    const { id, watch } = entry.event;
    if (watch.kind !== 'unannounced' || !wasAnnounced) lines.set(id, watch);
    wasAnnounced ||= watch.kind === 'unannounced';
  }
  return lines;
}
