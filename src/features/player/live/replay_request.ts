import type { CatchUpEntry } from '../../catalogue/index.ts';

/** What a provider has to know to send a programme again. */
export type ReplayRequest = Pick<CatchUpEntry, 'title' | 'start' | 'durationMin'>;

const MINUTE_MS = 60_000;

/** What is left of it after so many whole minutes; null when that is nothing. */
export function restOfReplay(request: ReplayRequest, minutes: number): ReplayRequest | null {
  if (minutes >= request.durationMin) return null;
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
