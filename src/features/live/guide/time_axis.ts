import { formatClock, MINUTE_MS } from '#core/days.ts';
import type { Programme } from '#features/catalogue';

export const AXIS_MINUTES = 240;
/** How much of the past the axis includes. */
export const PAST_MINUTES = 30;
const RENEWED_AFTER_MINUTES = 50;
const HALF_HOUR = 30;

/** The part of the day that the guide shows. Both ends are whole minutes since 1970, in milliseconds. */
export interface GuideWindow {
  readonly start: number;
  readonly end: number;
}

export function guideWindowAt(now: number): GuideWindow {
  const start = now - (now % MINUTE_MS) - PAST_MINUTES * MINUTE_MS;
  return { start, end: start + AXIS_MINUTES * MINUTE_MS };
}

/**
 * Keeps the same window for as long as possible, so that programmes do not move under the viewer's finger.
 */
export const followClock = (window: GuideWindow, now: number) =>
  now - window.start > RENEWED_AFTER_MINUTES * MINUTE_MS || now < window.start ? guideWindowAt(now) : window;

/** Positions are whole minutes, so that marks, programmes and the "now" line align exactly. */
export const minutesInto = ({ start }: GuideWindow, time: number) => Math.trunc((time - start) / MINUTE_MS);

const minutesPastHalfHour = (time: number) => new Date(time).getMinutes() % HALF_HOUR;

/** The full and half hours of the viewer's clock. */
export function halfHourMarks({ start, end }: GuideWindow) {
  const past = minutesPastHalfHour(start);
  const marks: number[] = [];
  const first = start + ((HALF_HOUR - past) % HALF_HOUR) * MINUTE_MS;
  for (let mark = first; mark < end; mark += HALF_HOUR * MINUTE_MS) marks.push(mark);
  return marks;
}

/** Where a programme stands on the axis, in minutes; null when nothing of it can be seen. */
export function placeOnAxis(
  window: GuideWindow,
  { startTime, endTime }: Pick<Programme, 'startTime' | 'endTime'>,
) {
  if (!startTime || !endTime) return null;
  const start = Math.max(+startTime, window.start);
  const end = Math.min(+endTime, window.end);
  const minutes = Math.trunc((end - start) / MINUTE_MS);
  return minutes > 0 ? { start: minutesInto(window, start), minutes } : null;
}

/**
 * The part without a programme that the cursor is on. It ends with the half hour, as the cursor moves by half
 * hours there.
 */
export function gapAround(programmes: readonly Programme[], time: number, { start, end }: GuideWindow) {
  const ends = programmes.flatMap(({ endTime }) => (endTime && +endTime <= time ? +endTime : []));
  const starts = programmes.flatMap(({ startTime }) => (startTime && +startTime > time ? +startTime : []));
  const mark = time - (time % MINUTE_MS) - minutesPastHalfHour(time) * MINUTE_MS;
  return {
    startTime: new Date(Math.max(start, mark, ...ends)),
    endTime: new Date(Math.min(end, mark + HALF_HOUR * MINUTE_MS, ...starts)),
  };
}

export const isAiringAt = ({ startTime, endTime }: Programme, now: number) =>
  !!startTime && !!endTime && +startTime < now && now < +endTime;

export const hasEndedBy = ({ endTime }: Programme, now: number) => !!endTime && +endTime <= now;

/** "20:00 - 21:30"; empty when one of the two is not known. */
export const timeRangeLabel = ({ startTime, endTime }: Programme, dash = ' - ') =>
  startTime && endTime ? formatClock(startTime) + dash + formatClock(endTime) : '';
