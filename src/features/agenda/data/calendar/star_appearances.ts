import type { CalendarEvent } from './calendar_event.ts';

/**
 * The backend names a title once for each favourite star who appears in it. They become one event, which
 * belongs to the title rather than to one of them.
 */
export function joinAppearances(events: readonly CalendarEvent[]) {
  const joined = new Map<string, CalendarEvent>();
  for (const event of events) {
    const { eventType, tmdbId, id, starNames, metadata } = event;
    const isAppearance = eventType === 'starAppearance' && tmdbId !== null;
    const key = isAppearance ? `${metadata.contentType} ${tmdbId}` : id;
    const first = isAppearance ? joined.get(key) : undefined;
    if (first)
      joined.set(key, {
        ...first,
        starNames: [...new Set([...first.starNames, ...starNames])],
        metadata: { ...first.metadata, actorTmdbId: null, character: null },
      });
    else joined.set(key, event);
  }
  return joined.size === events.length ? events : [...joined.values()];
}
