import type { CalendarEvent } from './calendar_event.ts';
import { isEventMatched } from './event_state.ts';

/** The days that a playlist's provider usually needs to list a film, by its kind of release. */
export interface ReleaseDelays {
  readonly cinema: number | null;
  readonly streaming: number | null;
}

export const isWaitingForDelay = (event: CalendarEvent) =>
  event.eventType === 'movieRelease' && event.metadata.delaySource === null && !isEventMatched(event);

export function withReleaseDelays(events: readonly CalendarEvent[], delays: ReleaseDelays) {
  return events.map((event) => {
    const { delaySource } = event.metadata;
    const delayDays = delaySource === 'cinema' || delaySource === 'streaming' ? delays[delaySource] : null;
    return delayDays === null ? event : { ...event, metadata: { ...event.metadata, delayDays } };
  });
}
