/*
 * Stores a profile's reminders of titles and records when a device has found one. The routes read
 * through `remindersOf` and write the complete list back, newest first, with at most one reminder
 * per title. Reporting a title as found stamps the reminder and then notifies the household. The
 * stamp also starts the period after which the reminder is hidden.
 */
import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { DAY_MS } from '../../durations.ts';
import { integerOf, oneOf, textOf, trimmedTextOf } from '../../unknown.ts';
import { missing, profileListOf, profileOf, type SignedIn } from '../calls.ts';
import type { Notifier } from '../notifications/notifier.ts';
import { playlistFor } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, done, queryOf, routes } from '../routes.ts';

export interface Reminder {
  /**
   * Serves as the id of the calendar event too, which is why the `found` route receives it as
   * `eventId`.
   */
  id: string;
  tmdbId: number;
  mediaType: 'movie' | 'series';
  title: string;
  /**
   * Used when the film database gives no date.
   */
  releaseDate: string | undefined;
  poster: string | undefined;
  /**
   * The day of the event when no release date is known at all.
   */
  createdAt: string;
  /** Set when a device has found the title in a playlist. */
  found?: { at: string; streamId: string; playlistId: string | undefined; playlistName: string | undefined };
}

const KEPT_REMINDERS = 200;

/** Reminders of titles that have arrived leave the calendar after this time. */
const FOUND_KEPT_MS = 30 * DAY_MS;

/**
 * Expired rows are only hidden here. They are really deleted by the next `put`, since callers
 * write back the filtered rows. A reminder that was never found does not expire.
 */
export function remindersOf(context: Context<SignedIn>) {
  const { rows, put } = profileListOf<Reminder>(context, 'reminders');
  const isKept = ({ found }: Reminder) => !found || Date.now() - Date.parse(found.at) < FOUND_KEPT_MS;
  return { rows: rows.filter(isKept), put };
}

export function reminderRoutes(notifier: Notifier) {
  return routes()
    .get('/calendar/reminders', (context) => {
      const { tmdbId, mediaType } = queryOf(context);
      const isMeant = isReminderOf(readTitle({ tmdbId: Number(tmdbId), mediaType }));
      // A found reminder counts as off, so the same title can be asked for again.
      return answer(context, { on: remindersOf(context).rows.some((row) => isMeant(row) && !row.found) });
    })
    .post('/calendar/reminders', async (context) => {
      const body = await bodyOf(context);
      const reminder: Reminder = {
        id: randomUUID(),
        ...readTitle(body),
        title: trimmedTextOf(body.title) ?? missing('title'),
        releaseDate: /^\d{4}-\d\d-\d\d/.exec(textOf(body.releaseDate) ?? '')?.[0],
        poster: textOf(body.poster),
        createdAt: new Date().toISOString(),
      };
      const { rows, put } = remindersOf(context);
      // Setting a reminder again replaces the old one: it gets a new id, loses its `found` mark
      // and moves to the front. Beyond 200, the oldest are dropped.
      await put([reminder, ...rows.filter((row) => !isReminderOf(reminder)(row))].slice(0, KEPT_REMINDERS));
      return answer(context, { on: true });
    })
    .delete('/calendar/reminders', async (context) => {
      const isMeant = isReminderOf(readTitle(await bodyOf(context)));
      const { rows, put } = remindersOf(context);
      await put(rows.filter((row) => !isMeant(row)));
      return answer(context, { on: false });
    })
    .post('/calendar/reminders/found', async (context) => {
      const body = await bodyOf(context);
      // The playlist is recorded because the stream id is only offered while that same playlist is
      // active.
      const found = {
        at: new Date().toISOString(),
        streamId: trimmedTextOf(body.streamId) ?? missing('streamId'),
        playlistId: playlistFor(context)?.id,
        playlistName: trimmedTextOf(body.playlistName),
      };
      const { rows, put } = remindersOf(context);
      const reminder = rows.find(({ id }) => id === body.eventId);
      if (!reminder) throw new Refused(404, 'No such reminder', { code: 'NOT_FOUND' });
      // A second device may report the same title. The first stream is kept and no second
      // notification goes out.
      if (reminder.found) return done(context);
      // Stored before notifying, so a notification that fails does not leave the reminder open to
      // be announced again.
      await put(rows.map((row) => (row === reminder ? { ...row, found } : row)));
      const { tmdbId, title, mediaType: type, poster: imageUrl } = reminder;
      await notifier.notify(context.var.household, {
        type: 'CONTENT_AVAILABLE',
        choice: 'pushContentAlerts',
        title,
        message: ({ available }) => available,
        deepLink: {
          screen: 'media_detail',
          params: { itemId: `tmdb_lookup_${tmdbId}`, title, type, imageUrl },
        },
        profileId: profileOf(context).id,
      });
      return done(context);
    });
}

const readTitle = ({ tmdbId, mediaType }: Record<string, unknown>) => ({
  tmdbId: integerOf(tmdbId) ?? missing('tmdbId'),
  mediaType: oneOf(['movie', 'series'] as const, mediaType) ?? missing('mediaType'),
});

/**
 * Both parts must agree, since a film and a series can have the same number.
 */
const isReminderOf = (title: ReturnType<typeof readTitle>) => (row: Reminder) =>
  row.tmdbId === title.tmdbId && row.mediaType === title.mediaType;
