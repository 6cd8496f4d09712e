import { MINUTE_MS } from '#core/days.ts';
import type { Programme } from '#features/catalogue';
import type { GuideWindow } from '../guide/time_axis.ts';

const HALF_HOUR_MS = 30 * MINUTE_MS;

/**
 * Moves a cursor in a fixed window to the programme beside the one that it is on, or by half an hour where
 * none is known. Returns null at the beginning of the window, where the focus may leave the guide.
 */
export function stepInTime(
  step: 1 | -1,
  { time, programme, window }: { time: number; programme: Programme | null; window: GuideWindow },
) {
  const next = step > 0 ? after(time, programme, window) : before(time, programme, window);
  return next === null ? null : Math.min(Math.max(next, window.start), window.end - MINUTE_MS);
}

function after(time: number, programme: Programme | null, { end }: GuideWindow) {
  if (!programme) return time + HALF_HOUR_MS;
  const programmeEnd = +(programme.endTime ?? end);
  return programmeEnd < end ? programmeEnd : time;
}

function before(time: number, programme: Programme | null, { start }: GuideWindow) {
  const programmeStart = +(programme?.startTime ?? start);
  if (programmeStart > start) return programmeStart - MINUTE_MS;
  if (time <= start) return null;
  return programme ? start : time - HALF_HOUR_MS;
}
