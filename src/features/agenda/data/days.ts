import type { TFunction } from 'i18next';
import { startOfDay, startOfWeek } from '#core/days.ts';
import { formatDateLocalized } from '#kit/theme/formats.ts';
import { formatClockTime } from './event_presentation.ts';

/** In the order shown. */
export const AGENDA_BUCKET_KEYS = [
  'today',
  'tonight',
  'tomorrow',
  'this_week',
  'this_weekend',
  'later',
] as const;
export type AgendaBucketKey = (typeof AGENDA_BUCKET_KEYS)[number];

const EVENING_HOUR = 18;
const MORNING_HOUR = 5;

/** The small hours belong to the evening before. */
export const isNightTime = (time: number) => new Date(time).getHours() < MORNING_HOUR;

const eveningDay = (time: number) => startOfDay(time, isNightTime(time) ? -1 : 0);

export function agendaBucketKey(time: number, now: number): AgendaBucketKey {
  const isLate = isNightTime(time) || new Date(time).getHours() >= EVENING_HOUR;
  if (isLate && eveningDay(time) === eveningDay(now)) return 'tonight';
  const day = startOfDay(time);
  if (day <= startOfDay(now)) return 'today';
  if (day === startOfDay(now, 1)) return 'tomorrow';
  const monday = startOfWeek(now);
  if (day < startOfDay(monday, 5)) return 'this_week';
  return day < startOfDay(monday, 7) ? 'this_weekend' : 'later';
}

/** Rows of these sections name their day. */
export const isMultiDaySection = (key: AgendaBucketKey) => AGENDA_BUCKET_KEYS.indexOf(key) > 2;

interface Texts {
  readonly t: TFunction;
  readonly language: string;
}

export function tvAgendaDayLabel({ t, language }: Texts, kickoff: number, now: number) {
  switch (agendaBucketKey(kickoff, now)) {
    case 'today':
      return t('tvV2.agenda.dayToday');
    case 'tonight':
      return t(isNightTime(kickoff) ? 'tvV2.agenda.dayNight' : 'tvV2.agenda.dayTonight');
    case 'tomorrow':
      return t('tvV2.agenda.dayTomorrow');
    default:
      return formatDateLocalized(language, 'EEE d MMM', new Date(kickoff));
  }
}

export const tvAgendaDayTimeLabel = (texts: Texts, kickoff: number, now: number) =>
  `${tvAgendaDayLabel(texts, kickoff, now)} · ${formatClockTime(kickoff)}`;
