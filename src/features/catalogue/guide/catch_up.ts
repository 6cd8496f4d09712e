import type { Programme } from './programme.ts';

/** A past programme as menus offer it, and as its replay is asked for. */
export interface CatchUpEntry {
  readonly title: string;
  readonly description: string;
  /** By the viewer's clock: "22:30 – 23:15". */
  readonly timeLabel: string;
  /** By the provider's clock: "2026-05-01:20-00". */
  readonly start: string;
  readonly durationMin: number;
  /** Which of the channel's streams is kept, when it is not the first one. */
  readonly streamId?: number | undefined;
}

const MOST = 30;
const LONGEST_MINUTES = 1440;

export function catchUpEntries(programmes: readonly Programme[], yesterday: string, now = new Date()) {
  const entries = programmes.flatMap(({ title, description, start, startTime, endTime }): CatchUpEntry[] => {
    if (!startTime || !endTime || startTime >= endTime) return [];
    const minutes = Math.floor((+endTime - +startTime) / 60_000);
    const day = startTime.toDateString() === now.toDateString() ? '' : `${yesterday} `;
    return [
      {
        title,
        description,
        timeLabel: `${day}${clockText(startTime)} – ${clockText(endTime)}`,
        start: replayStart(start, startTime),
        durationMin: Math.min(Math.max(minutes, 1), LONGEST_MINUTES),
      },
    ];
  });
  return entries.slice(0, MOST);
}

const two = (value: number) => String(value).padStart(2, '0');
const clockText = (time: Date) => `${two(time.getHours())}:${two(time.getMinutes())}`;

function replayStart(written: string | null, time: Date) {
  const [, day, hour, minute] = /^(\d{4}-\d\d-\d\d)[T ](\d\d):(\d\d)/.exec(written ?? '') ?? [];
  if (day) return `${day}:${hour}-${minute}`;
  // The guide gave no more than the instant.
  const date = [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join('-');
  return `${date}:${two(time.getHours())}-${two(time.getMinutes())}`;
}
