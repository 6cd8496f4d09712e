/*
 * Answers the calendar requests of a profile from one list, which `eventsOf` builds anew each
 * time: title events are moved to their expected day, matches are added, stored notice times are
 * laid over them, and the whole is sorted by day. The routes then cut, count or search that list.
 * Notice times are stored with the profile, while the moment of the last read is held in memory
 * only. `GET /calendar` writes that moment and `refresh-live` compares against it.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Context } from 'hono';
import { integerOf } from '../../unknown.ts';
import { missing, profileListOf, profileOf, type SignedIn } from '../calls.ts';
import { filmsFor } from '../explorer/title_view.ts';
import type { BackendParts } from '../parts.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, routes } from '../routes.ts';
import { openSportsView } from '../sports/sports_view.ts';
import { type CalendarEvent, dayOf, localDay } from './calendar_event.ts';
import { expectFilms } from './expected_films.ts';
import { followedFixtures, liveStateOf, matchEventsOf } from './match_events.ts';
import { followedBy, titleEventsOf } from './title_events.ts';

const DEFAULT_NOTICE_MINUTES = 60;
/**
 * Notices are not removed when their event disappears, so this limit is what bounds the list.
 */
const KEPT_NOTICES = 200;

/** A profile's calendar. Events are computed for each call; only reminders and notice times are stored. */
export function calendarRoutes(parts: BackendParts) {
  /** When each sign-in last read a profile's calendar. */
  const readAt = new Map<string, number>();
  // Two devices on one profile may have read at different moments, so the sign-in is part of the
  // key.
  const readerOf = (context: Context<SignedIn>) => `${context.var.sessionId}/${profileOf(context).id}`;
  const noticesOf = (context: Context<SignedIn>) =>
    profileListOf<{ eventId: string; minutes: number }>(context, 'calendar-notices');

  // Films must be moved before `isPast` looks at them. With a delay of 20 days, a favourite
  // released 5 days ago is still to come, but its release date alone would remove it.
  async function eventsOf(context: Context<SignedIn>) {
    const titles = await expectFilms(context, parts, await titleEventsOf(context, parts));
    const events = [...titles.filter((event) => !isPast(event)), ...matchEventsOf(context, parts)];
    const notices = new Map(noticesOf(context).rows.map(({ eventId, minutes }) => [eventId, minutes]));
    // The day is compared before the instant because matches count by local day and releases by
    // their written day. At UTC-5, a match at 02:00Z on 11 March belongs to 10 March and precedes
    // a release dated 11 March, although that release's midnight is the earlier instant.
    return events
      .map((event) => {
        // `??` lets a stored 0 stand, which means a notice at the start itself.
        const notifyBefore = notices.get(event.id) ?? event.notifyBefore ?? DEFAULT_NOTICE_MINUTES;
        return { ...event, notifyBefore };
      })
      .sort((a, b) => dayOf(a).localeCompare(dayOf(b)) || a.eventDate.localeCompare(b.eventDate));
  }

  return (
    routes()
      .get('/calendar', async (context) => {
        const query = (name: string, fallback: number) =>
          integerOf(Number(context.req.query(name))) ?? fallback;
        const [first, last] = [localDay(-query('includePastDays', 0)), localDay(query('daysAhead', 365))];
        // Noted before the events are computed, so a change in the meantime is reported by the
        // next refresh rather than missed.
        readAt.set(readerOf(context), Date.now());
        const films = filmsFor(context, parts);
        // Copied now because the counter goes on rising while `eventsOf` looks titles up. A higher
        // count afterwards means that some lookup failed.
        const { failures } = films;
        const all = await eventsOf(context);
        // The limit applies to the dated events only; open reminders come on top of it.
        const listed = all
          .filter((event) => dayOf(event) >= first && dayOf(event) <= last)
          .slice(0, query('limit', 50));
        // Devices look for the titles of open reminders, so these are sent whatever
        // their date, after the others.
        const waiting = all.filter((event) => isOpenReminder(event) && !listed.includes(event));
        return answer(context, {
          events: [...listed, ...waiting],
          timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
          utcOffsetMinutes: -new Date().getTimezoneOffset(),
          ...(films.failures > failures && { followed: followedBy(context, parts) }),
        });
      })
      .get('/calendar/today', async (context) =>
        answer(context, { events: (await eventsOf(context)).filter((event) => dayOf(event) === localDay()) }),
      )
      .post('/calendar/sync', async (context) =>
        answer(context, { eventsCreated: 0, eventsUpdated: (await eventsOf(context)).length }),
      )
      .post('/calendar/refresh-live', (context) => {
        const view = openSportsView(context, parts);
        // Without an earlier read, 0 stands for 1970, so a started match is compared with a time
        // before its kick-off.
        const since = readAt.get(readerOf(context)) ?? 0;
        const started = followedFixtures(view).filter(({ startsAt }) => startsAt <= view.now);
        const changed = started.filter(
          (fixture) => !isDeepStrictEqual(liveStateOf(fixture, since), liveStateOf(fixture, view.now)),
        );
        return answer(context, { matchesChecked: started.length, matchesUpdated: changed.length });
      })
      // The invented matches have the same broadcaster in every country.
      .post('/calendar/refresh-channels', (context) =>
        answer(context, { updated: 0, total: matchEventsOf(context, parts).length }),
      )
      .put('/calendar/:id', async (context) => {
        const minutes = integerOf((await bodyOf(context)).notifyBefore) ?? missing('notifyBefore');
        if (minutes < 0) missing('notifyBefore');
        // Searches all computed events, including those outside the days or limit of a listing.
        const event = (await eventsOf(context)).find(({ id }) => id === context.req.param('id'));
        if (!event) throw new Refused(404, 'No such event', { code: 'NOT_FOUND' });
        const { rows, put } = noticesOf(context);
        const others = rows.filter(({ eventId }) => eventId !== event.id);
        // The newest notice goes first, so the cut drops the one set longest ago.
        await put([{ eventId: event.id, minutes }, ...others].slice(0, KEPT_NOTICES));
        return answer(context, { ...event, notifyBefore: minutes });
      })
  );
}

/** Of favourites that the playlist should have by now. Reminders stay until the title has been found. */
const isPast = (event: CalendarEvent) =>
  (event.eventType === 'MOVIE_RELEASE' || event.eventType === 'STAR_APPEARANCE') &&
  event.metadata.source !== 'reminder' &&
  dayOf(event) < localDay();

const isOpenReminder = ({ metadata, hasNotified }: CalendarEvent) =>
  metadata.source === 'reminder' && !hasNotified;
