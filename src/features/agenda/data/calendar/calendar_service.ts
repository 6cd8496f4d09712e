import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkGone, checkSuccess, readData, readMembers } from '#core/net/response_envelope.ts';
import { retryTransient } from '#core/net/retry_transient.ts';
import { textsOf, wholeNumberOf } from '#core/read_values.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import { Failure } from '#platform/contract.ts';
import { calendarEventFromJson, readCalendarEvents } from './calendar_event.ts';
import { readCalendarZone } from './calendar_zone.ts';

export interface ReminderKey {
  readonly tmdbId: number;
  readonly kind: TitleKind;
}
export const reminderKeyOf = ({ kind, tmdbId }: ReminderKey) => `${kind}:${tmdbId}`;

/** A title with a TMDB id. */
export interface ReminderTitle extends ReminderKey, Pick<KnownTitle, 'title' | 'posterUrl'> {
  /** As in "2027-03-14". */
  readonly releaseDate?: string | null | undefined;
}

const timeoutMs = 30_000;
const SYNC_TIMEOUT_MS = 120_000;
const REMINDERS = '/calendar/reminders';

/** The backend's calendar calls. Every method rejects with a `Failure`. */
export class CalendarService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'put' | 'delete'>) {}

  async fetchCalendar(signal: AbortSignal) {
    const path = pathTo('/calendar', { limit: 50, daysAhead: 365, includePastDays: 1 });
    const data = readMembers(await retryTransient(() => this.http.get(path, { timeoutMs, signal }), signal));
    return {
      events: eventsOf(data),
      zone: readCalendarZone(data),
      followed: data.followed ? textsOf(data.followed) : null,
    };
  }

  async fetchTodayEvents(signal: AbortSignal) {
    return eventsOf(readMembers(await this.http.get('/calendar/today', { timeoutMs, signal })));
  }

  /** Returns the number of matches whose score or status has changed. */
  async refreshLiveMatches(signal: AbortSignal) {
    const answer = await this.http.post('/calendar/refresh-live', undefined, { timeoutMs, signal });
    return wholeNumberOf(readMembers(answer).matchesUpdated) ?? 0;
  }

  async requestCalendarSync(signal?: AbortSignal) {
    const options = { timeoutMs: SYNC_TIMEOUT_MS, signal };
    const send = () => this.http.post('/calendar/sync', { forceRefreshTv: false }, options);
    readData(await retryTransient(send, signal));
  }

  async refreshEventChannels(signal: AbortSignal) {
    readData(await this.http.post('/calendar/refresh-channels', undefined, { timeoutMs, signal }));
  }

  async updateEventNotifyBefore(eventId: string, notifyBefore: number) {
    const answer = await this.http.put(
      pathTo('/calendar/:id', { id: eventId }),
      { notifyBefore },
      { timeoutMs },
    );
    const event = calendarEventFromJson(readData(answer));
    if (!event) throw new Failure('format');
    return event;
  }

  async fetchReminderStatus({ tmdbId, kind }: ReminderKey) {
    const path = pathTo(REMINDERS, { tmdbId, mediaType: kind });
    return readMembers(await retryTransient(() => this.http.get(path, { timeoutMs }))).on === true;
  }

  /** Returns whether the reminder is now set. */
  async postReminder({ tmdbId, kind, title, releaseDate, posterUrl: poster }: ReminderTitle) {
    const body = {
      tmdbId,
      mediaType: kind,
      title,
      ...(releaseDate && { releaseDate }),
      ...(poster && { poster }),
    };
    return readMembers(await this.http.post(REMINDERS, body, { timeoutMs })).on === true;
  }

  async deleteReminder({ tmdbId, kind }: ReminderKey) {
    checkGone(await this.http.delete(REMINDERS, { tmdbId, mediaType: kind }, { timeoutMs }));
  }

  async reportFoundReminder(eventId: string, streamId: string, playlistName: string | null) {
    const body = { eventId, streamId, ...(playlistName && { playlistName }) };
    checkSuccess(await this.http.post('/calendar/reminders/found', body, { timeoutMs }));
  }
}

function eventsOf({ events }: { readonly events?: unknown }) {
  if (!Array.isArray(events)) throw new Failure('format');
  return readCalendarEvents(events);
}
