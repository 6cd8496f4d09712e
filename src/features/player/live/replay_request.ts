import type { CatchUpEntry } from '#features/catalogue';

/** What a provider has to know to send a programme again. */
export type ReplayRequest = Pick<CatchUpEntry, 'title' | 'start' | 'durationMin' | 'streamId'>;

const MINUTE_MS = 60_000;

/** What is left of it after so many whole minutes; null when it is as good as over. */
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
