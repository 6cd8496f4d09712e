import { addTo } from '#core/add_to.ts';
import { formatClock, MINUTE_MS, startOfDay } from '#core/days.ts';
import { isolate } from '#kit/theme/formats.ts';
import type { Programme } from './programme.ts';

/** A past programme, with what a menu shows and what the replay request needs. */
export interface CatchUpEntry {
  readonly title: string;
  readonly description: string;
  readonly startTime: Date;
  /** In the viewer's time zone: "22:30 – 23:15". */
  readonly timeLabel: string;
  /** In the provider's time zone: "2026-05-01:20-00". */
  readonly start: string;
  readonly durationMin: number;
  /** The stream that has the archive, when it is not the channel's first. */
  readonly streamId?: number | undefined;
}

const MOST = 30;
const LONGEST_MINUTES = 1440;

export function catchUpEntries(programmes: readonly Programme[]) {
  const entries = programmes.flatMap(({ title, description, start, startTime, endTime }): CatchUpEntry[] => {
    if (!startTime || !endTime || startTime >= endTime) return [];
    const minutes = Math.floor((+endTime - +startTime) / MINUTE_MS);
    return [
      {
        title,
        description,
        startTime,
        timeLabel: isolate(`${formatClock(startTime)} – ${formatClock(endTime)}`),
        start: replayStart(start, startTime),
        durationMin: Math.min(Math.max(minutes, 1), LONGEST_MINUTES),
      },
    ];
  });
  return entries.slice(0, MOST);
}

/** The entries under a heading for each day, in their order. */
export function replayDays(entries: readonly CatchUpEntry[]) {
  const days = new Map<number, CatchUpEntry[]>();
  for (const entry of entries) addTo(days, startOfDay(+entry.startTime), entry);
  return [...days].map(([day, entries]) => ({ day, entries }));
}

const two = (value: number) => String(value).padStart(2, '0');

function replayStart(written: string | null, time: Date) {
  const [, day, hour, minute] = /^(\d{4}-\d\d-\d\d)[T ](\d\d):(\d\d)/.exec(written ?? '') ?? [];
  if (day) return `${day}:${hour}-${minute}`;
  // The guide gave only a timestamp, so the provider's local time is unknown.
  const date = [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-');
  return `${date}:${two(time.getHours())}-${two(time.getMinutes())}`;
}
