import type { Viewer } from '#core/auth/viewer.ts';
import { isObject, wholeNumberOf } from '#core/read_values.ts';
import type { StoredCopy } from '#core/resource.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { storedInCache } from '#core/storage/stored_in_cache.ts';
import { type CalendarEvent, calendarEventToJson, readCalendarEvents } from './calendar_event.ts';
import { type CalendarZone, DEVICE_ZONE, readCalendarZone } from './calendar_zone.ts';

export interface CachedCalendarData {
  readonly events: readonly CalendarEvent[];
  readonly todayEvents: readonly CalendarEvent[];
  readonly zone: CalendarZone;
  /** When the backend sent it. */
  readonly savedAt: number;
  /** The backend could not look up some titles. Those that are known from before stand in. */
  readonly areTitlesMissing?: boolean;
}

/** One cache entry per profile. Without a profile nothing is stored. */
export function storedCalendar(
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached'>,
): StoredCopy<CachedCalendarData, Viewer> {
  const copy = storedInCache<CachedCalendarData, Viewer>(cache, 'calendar', {
    id: ({ profileId }) => profileId ?? '',
    read: readStoredCalendar,
    write: (data) => ({
      ...data,
      events: data.events.map(calendarEventToJson),
      todayEvents: data.todayEvents.map(calendarEventToJson),
    }),
  });
  return {
    read: async (viewer) => (viewer.profileId ? copy.read(viewer) : null),
    write: async (viewer, data) => viewer.profileId && copy.write(viewer, data),
  };
}

/** An empty calendar reads as missing, so that it is requested again. */
function readStoredCalendar(json: unknown): CachedCalendarData | null {
  if (!isObject(json)) return null;
  const events = readCalendarEvents(json.events);
  if (events.length === 0) return null;
  return {
    events,
    todayEvents: readCalendarEvents(json.todayEvents),
    zone: (isObject(json.zone) && readCalendarZone(json.zone)) || DEVICE_ZONE,
    savedAt: wholeNumberOf(json.savedAt) ?? 0,
  };
}
