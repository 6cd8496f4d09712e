/*
 * Tests reminders, syncing, live scores and the calendar screens with a signed-in demo account.
 * `weather.on` replaces the backend's response for matching requests, and `weather.clear` takes
 * the replacement away. Most tests start with `renderCalendar`, then change the response and force
 * another load, so the order of these two steps matters.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { film } from '#local-services/world.ts';
import { calendarEventFromJson } from './data/calendar_event.ts';
import { MatchDetailScreen } from './screens/match/match_detail_screen.tsx';
import { NextUpScreen } from './screens/next_up/next_up_screen.tsx';
import { useReminder } from './screens/use_reminder.ts';

/**
 * The question mark keeps this from matching '/calendar/m1' and '/calendar/today', which are
 * separate requests.
 */
const LIST = '/calendar?';
/**
 * `more` replaces the default instead of being merged with it, so passing `{}` gives a response
 * without a UTC offset.
 */
const calendarOf = (events: object[], more: object = { utcOffsetMinutes: 0 }) => ({
  body: JSON.stringify({ success: true, data: { events, ...more } }),
});
/**
 * A negative number puts the start in the past. There is no `matchStatus` unless `metadata` brings
 * one.
 */
const match = (startsInMinutes: number, metadata: object = {}) => ({
  id: 'm1',
  eventType: 'MATCH',
  title: 'Alder - Birch',
  eventDate: new Date(Date.now() + startsInMinutes * 60_000).toISOString(),
  metadata: { homeTeam: 'Alder', awayTeam: 'Birch', ...metadata },
});

/**
 * The list response is set before the render, because `prepare` already loads the calendar.
 */
async function renderCalendar(page: React.ReactNode, events: object[]) {
  const account = await openDemoAccount();
  account.weather.on(LIST, calendarOf(events));
  return renderSignedIn(page, { account, prepare: ({ calendar }) => calendar.loadCalendarEvents() });
}

const unlisted = film(10_000);
function ReminderButton() {
  const { label, toggleReminder } = useReminder({
    kind: 'movie',
    tmdbId: unlisted.tmdbId,
    title: unlisted.names.en,
  });
  return (
    <button type="button" onClick={toggleReminder}>
      {label}
    </button>
  );
}

// The film is missing from the provider's list when the reminder is set. It is then added while
// the backend refuses the report, and the refusal is lifted last, so that both the failed and the
// repeated report are seen.
it('reports a reminded film once the provider lists it, and again only if the report failed', async () => {
  const { services, weather, call } = await renderSignedIn(<ReminderButton />);
  const { calendar, calendarService, films } = services;
  const report = vi.spyOn(calendarService, 'reportFoundReminder');
  await films.loadMovies();
  fireEvent.click(screen.getByText('Remind me'));
  await screen.findByText('Reminder on');
  const [reminder] = calendar.events;
  expect(reminder).toMatchObject({ tmdbId: unlisted.tmdbId, hasNotified: false });
  expect(report).not.toHaveBeenCalled();

  // Carries the same TMDB id as the reminder. The numeric `stream_id` is expected as a number in
  // the event but as the string '987654' in the report.
  const added = {
    stream_id: 987_654,
    name: unlisted.names.en,
    tmdb: unlisted.tmdbId,
    category_id: films.categories[0]?.id,
  };
  weather.on('action=get_vod_streams', { body: JSON.stringify([added]) });
  weather.on('/reminders/found', { status: 500 });
  // The loads of the start-up may still deliver the former list, so the refresh is repeated until it shows.
  const refreshUntil = (check: () => void) =>
    vi.waitFor(() => films.loadMovies({ force: true }).then(check), { timeout: 15_000, interval: 200 });
  await refreshUntil(() => expect(report.mock.settledResults[0]?.type).toBe('rejected'));
  weather.clear('/reminders/found');
  await refreshUntil(() =>
    expect(calendar.events).toMatchObject([{ hasNotified: true, streamId: 987_654, iptvSource: 'Home' }]),
  );
  // Each refresh during the refusal may add a rejected report, so their number is open. Only the
  // one that was not rejected must be unique.
  expect(report.mock.settledResults.filter(({ type }) => type !== 'rejected')).toHaveLength(1);
  expect(report).toHaveBeenLastCalledWith(reminder!.id, '987654', 'Home');
  expect((await call('GET /calendar/today')).data.events).toHaveLength(1);
});

it('keeps events and zone through bad responses, and shows a late response to no other profile', async () => {
  const { services, weather } = await renderCalendar(null, [match(600)]);
  const { calendar, calendarService } = services;
  // A response without success must leave the loaded event in place and only set the error.
  weather.on(LIST, { body: '{"success":false}' });
  await calendar.loadCalendarEvents({ force: true });
  expect([calendar.events.length, calendar.error?.code]).toEqual([1, 'format']);
  // Valid, but without an offset: the known offset of 0 must survive, and the earlier error must
  // go.
  weather.on(LIST, calendarOf([match(600)], {}));
  await calendar.loadCalendarEvents({ force: true });
  expect([calendar.utcOffsetMinutes, calendar.error]).toEqual([0, null]);

  const { events } = calendar;
  let respond = () => {};
  // Only the next fetch hangs. Later ones, such as the load for the new profile, reach the service
  // again.
  vi.spyOn(calendarService, 'fetchCalendar').mockReturnValueOnce(
    new Promise((resolve) => {
      // The promise runs this function at once, so `respond` is already the real one when the load
      // begins.
      respond = () => resolve({ events: [...events], timezone: null, utcOffsetMinutes: 0 });
    }),
  );
  const hanging = calendar.loadCalendarEvents({ force: true });
  weather.clear();
  const kid = await services.profiles.createProfile('Kid');
  expect(await services.profileSwitcher.switchProfile(kid!.id)).toBe(true);
  // The first profile's events arrive after the switch. Awaiting the old load makes sure that they
  // have been dealt with before the list is checked.
  respond();
  await hanging;
  await calendar.loadCalendarEvents();
  expect(calendar.events).toEqual([]);
});

it('shows a goal by itself, even of a match that had no status when the screen opened', async () => {
  const { services, weather } = await renderCalendar(<NextUpScreen isActive />, [match(-1)]);
  const { calendar } = services;
  await screen.findByText('In progress');
  await waitFor(() => expect([calendar.lastSyncAt === null, calendar.isSyncing]).toEqual([false, false]));
  // Polling is started again, so that its timer can be fired by hand.
  await act(() => calendar.resetCalendarProvider());
  // The spy has to be in place before the load that starts polling; it records the timers and
  // still sets them.
  const timers = vi.spyOn(globalThis, 'setTimeout');
  await act(() => calendar.loadCalendarEvents({ force: true }));
  // Picks out the callback of the five-minute timer. If no such timer was set, the destructuring
  // throws and the test fails here.
  const [poll] = timers.mock.calls.find(([, delayMs]) => delayMs === 5 * 60_000)!;
  timers.mockRestore();

  weather.on('/refresh-live', { body: JSON.stringify({ success: true, data: { matchesUpdated: 1 } }) });
  weather.on(LIST, calendarOf([match(-6, { matchStatus: '1H', homeScore: 1, awayScore: 0 })]));
  // Stands in for the five minutes passing. The test asks for no load itself, so the score can
  // only come from the poll.
  poll();
  await screen.findByText('1 - 0');
});

it('filters the list, keeps finished matches for the month view, and recovers from a failed load', async () => {
  const release = {
    id: 'f',
    eventType: 'MOVIE_RELEASE',
    title: 'Low Tide',
    eventDate: '2099-01-05T00:00:00Z',
  };
  const finished = match(0, { matchStatus: 'FT', homeScore: 2, awayScore: 1 });
  const { services, weather } = await renderCalendar(<NextUpScreen isActive />, [finished, release]);
  await screen.findByText('MONDAY 5 JANUARY 2099');
  expect(screen.queryByText('2 - 1')).toBeNull();
  fireEvent.click(screen.getByText('Sports'));
  // The film is no sports event and the finished match is left out of the list, so nothing
  // remains.
  screen.getByText('No events for this filter');

  // Otherwise a sync still under way could meet the failing response in place of the load below.
  await waitFor(() => expect(services.calendar.isSyncing).toBe(false));
  weather.on(LIST, { status: 500 });
  await act(() => services.calendar.loadCalendarEvents({ force: true }));
  const retry = await screen.findByText('Try again');
  weather.on(LIST, calendarOf([finished, release]));
  fireEvent.click(retry);
  fireEvent.click(await screen.findByRole('button', { name: 'Month view' }));
  // UTC agrees with the offset of 0 in the response, so a match near midnight falls on the same
  // day in both. Some runtimes write "Monday, 5 January", hence the comma is removed for the
  // button's name.
  const day = new Date(finished.eventDate).toLocaleDateString('en-GB', {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    timeZone: 'UTC',
  });
  fireEvent.click(screen.getByRole('button', { name: day.replace(',', '') }));
  screen.getByText('2 - 1');
});

it('finds channels that are announced while the page is open, and puts a refused reminder time back', async () => {
  const unannounced = match(600);
  const { services, weather } = await renderCalendar(
    <MatchDetailScreen event={calendarEventFromJson(unannounced)!} />,
    [unannounced],
  );
  // The screen keeps the event it was opened with, so the new channels have to reach it through
  // the store.
  const row = { ...unannounced, iptvChannels: ['Belragard Sport 1', 'Belragard Sport 77'] };
  weather.on(LIST, calendarOf([row]));
  await act(() => services.calendar.loadCalendarEvents({ force: true }));
  const tune = vi.spyOn(services.liveTuner, 'tune').mockResolvedValue('opened');
  fireEvent.click(await screen.findByText('Watch on Belragard Sport 1'));
  expect(tune.mock.calls).toMatchObject([[{ name: expect.stringMatching(/Belragard Sport 1/i) }]]);

  // Throws unless exactly one button is pressed, so it also checks that there is a single choice.
  const chosen = () => screen.getByRole('button', { pressed: true }).textContent;
  weather.on('/calendar/m1', { method: 'PUT', status: 500 });
  fireEvent.click(screen.getByText('15 min'));
  // Clicked while the first change is still being saved, this must have no effect. After the
  // failure the choice returns to '1 h', which is shown for an event without `notifyBefore`.
  fireEvent.click(screen.getByText('2 h'));
  expect(chosen()).toBe('15 min');
  await waitFor(() => expect(chosen()).toBe('1 h'));
  await screen.findByText('The reminder could not be changed');
  weather.on('/calendar/m1', {
    method: 'PUT',
    body: JSON.stringify({ success: true, data: { ...row, notifyBefore: 30 } }),
  });
  fireEvent.click(screen.getByText('30 min'));
  await waitFor(() => expect(services.calendar.events[0]?.notifyBefore).toBe(30));
  expect(chosen()).toBe('30 min');
});
