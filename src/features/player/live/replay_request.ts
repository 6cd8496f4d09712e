import { MINUTE_MS } from '#core/days.ts';
import type { CatchUpEntry } from '#features/catalogue';

/** What the provider needs to play a past programme. */
export type ReplayRequest = Pick<CatchUpEntry, 'title' | 'start' | 'durationMin' | 'streamId'>;

/** Returns the request for the rest of the programme after `minutes`; null when it is nearly over. */
export function restOfReplay(request: ReplayRequest, minutes: number): ReplayRequest | null {
  if (minutes >= request.durationMin - 1) return null;
  const [day, time = ''] = request.start.split(':');
  const start = new Date(Date.parse(`${day}T${time.replace('-', ':')}Z`) + minutes * MINUTE_MS);
  return {
    ...request,
    start: start
      .toISOString()
      .slice(0, 16)
      .replace(/T(\d\d):/, ':$1-'),
    durationMin: request.durationMin - minutes,
  };
}
