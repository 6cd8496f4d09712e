/*
 * Renders the agenda tab signed in to a demo account and drives it by taps, keys and direct calls
 * to its services. Answers for a path are set through `weather`, mostly before the render, and
 * replaced later to play a change or an outage. Most tests check the text on screen; the one about
 * the five minutes renders no screen and checks the provider's state and its number of fetches.
 * Where time matters only `Date` is faked, so real timers still run and the waiting helpers work.
 */
import { act, fireEvent, screen, within } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { agendaEntries } from '../data/records.ts';
import { openMatchDetailPage } from '../match_pages.ts';
import { AgendaScreen } from './agenda_screen.tsx';

/**
 * Passed to the first waits after a render, which cover signing in and loading the page as well as
 * the agenda.
 */
const SLOW = { timeout: 20_000 };
// Gives the next test the real clock again, also when a test that faked `Date` has failed halfway.
afterEach(() => void vi.useRealTimers());

/**
 * Every event is put in the bucket `later`, whatever its start. A test that expects another
 * section, such as Tonight, thereby shows that the screen groups by the start time itself.
 */
const agendaOf = (...events: object[]) => ({
  body: JSON.stringify({ success: true, data: { buckets: [{ key: 'later', events }] } }),
});
/**
 * The home team doubles as the id, so two matches in one agenda need different home teams. `more`
 * is spread last and can replace any default, such as the sport.
 */
const match = (home: string, startsAt: number, more: object = {}) => ({
  id: home,
  sport: 'football',
  teams: { home, away: 'Visitors' },
  startsAt: new Date(startsAt).toISOString(),
  ...more,
});
const liveOn = (home: string, streamId: number) =>
  match(home, Date.now(), { status: 'live', channels: [{ streamId, name: `Channel ${streamId}` }] });

it('lists a match at 02:00 under tonight at 20:00, and drops a filter whose sport has gone', async () => {
  // `setHours` returns milliseconds, so `evening` is a number that can serve both as the faked
  // time and as the base of the start times.
  const evening = new Date().setHours(20, 0, 0, 0);
  vi.useFakeTimers({ toFake: ['Date'], now: evening, shouldAdvanceTime: true });
  const account = await openDemoAccount();
  // Hours past 23 roll over into the next day: 26 gives 02:00 tomorrow, and the 34 below gives
  // 10:00 tomorrow. Only the first still belongs to tonight.
  const night = match('Owls', new Date(evening).setHours(26));
  account.weather.on(
    '/api/agenda',
    agendaOf(night, match('Larks', new Date(evening).setHours(34), { sport: 'tennis' })),
  );
  const { services, weather } = await renderSignedIn(<AgendaScreen isActive />, { account });
  within(await screen.findByRole('region', { name: 'Tonight' }, SLOW)).getByText('Owls – Visitors');

  fireEvent.click(screen.getByRole('button', { name: 'Tennis' }));
  expect(screen.queryByText('Owls – Visitors')).toBeNull();
  // The new answer has no tennis match, so the chosen filter loses its sport. If it stayed in
  // force, the list would be empty and the last line would not find the football match.
  weather.on('/api/agenda', agendaOf(night));
  await act(() => services.agendaTab.loadAgendaScreen());
  screen.getByText('Owls – Visitors');
});

it('moves by keys between the sections, their rows and the preview of the focused row', async () => {
  const account = await openDemoAccount();
  // One match is live now and the other starts in five days, so they land in different sections
  // and the keys have a section border to cross.
  account.weather.on(
    '/api/agenda',
    agendaOf(liveOn('Owls', 345), match('Larks', Date.now() + 5 * 86_400_000)),
  );
  await renderSignedIn(<AgendaScreen isActive />, { account, launch: { isTelevision: true } });
  await screen.findByText('Owls – Visitors', {}, SLOW);
  const press = (key: string) => fireEvent.keyDown(document.activeElement!, { key });
  const focused = () => document.activeElement!.textContent;

  // Focus starts on the row of the live match. Down crosses into the next section, and Right from
  // a row enters that row's preview.
  press('ArrowDown');
  expect(focused()).toContain('Larks – Visitors');
  press('ArrowUp');
  press('ArrowRight');
  expect(focused()).toBe('Watch');
  press('ArrowLeft');
  expect(focused()).toContain('Owls – Visitors');
  // The first Left came back from the preview; this one goes on to the section links. Down and
  // Enter choose the second section there, and Right must then land on that section's row, not on
  // the row that had focus before.
  press('ArrowLeft');
  press('ArrowDown');
  press('Enter');
  press('ArrowRight');
  expect(focused()).toContain('Larks – Visitors');
});

it('never offers the channel of the previous playlist', async () => {
  const account = await openDemoAccount();
  const { call, embedded, playlistId, weather } = account;
  const other = await addTestPlaylist(
    call,
    demoPlaylist(embedded.provider.address, { name: 'Other', type: 'M3U' }),
  );
  // The test has to start on the first playlist, so that the later switch to the other one is a
  // real change.
  await call(`PUT /playlists/${playlistId}/set-active`);
  weather.on(`&playlistId=${playlistId}`, agendaOf(liveOn('Owls', 345)));
  // Holds for one request only. The switch uses it up, which lets the test look at the screen
  // before the new playlist's matches are there.
  weather.on(`&playlistId=${other}`, { silent: true, times: 1 });
  const { services } = await renderSignedIn(<AgendaScreen isActive />, { account });
  // The stub keeps playback from starting; only the stream id that it was called with matters.
  const tune = vi.spyOn(services.liveTuner, 'tuneAfterLookup').mockResolvedValue('unavailable');
  fireEvent.click(await screen.findByText('Watch', {}, SLOW));
  expect(tune.mock.lastCall?.[0].streamId).toBe(345);

  await act(() => services.playlistSwitcher.switchPlaylist(other));
  expect(screen.queryByText('Watch')).toBeNull();
  // The same match now has channel 7 in place of 345, so a channel kept from the first playlist
  // would show up as the wrong id.
  weather.on(`&playlistId=${other}`, agendaOf(liveOn('Owls', 7)));
  await act(() => services.agendaTab.loadAgendaScreen());
  fireEvent.click(screen.getByText('Watch'));
  expect(tune.mock.lastCall?.[0].streamId).toBe(7);
});

it('follows the chosen quick picks, and says so when none could be followed', async () => {
  const { weather, call, services } = await renderSignedIn(<AgendaScreen isActive />);
  fireEvent.click(await screen.findByRole('button', { name: 'Benfica' }, SLOW));
  fireEvent.click(screen.getByRole('button', { name: 'NBA' }));
  // Two failures for two picks: `followPicks` sends one request for each, and the message appears
  // only when none succeeds. With `times: 1` the second pick would be followed and no message
  // shown.
  weather.on('/api/follows', { method: 'POST', status: 500, times: 2 });
  fireEvent.click(screen.getByText('Create my agenda'));
  await screen.findByText('Could not follow. Please try again.', {}, SLOW);

  // The picks are not tapped again, so this also checks that the choice outlives the failure. Both
  // failures are used up, and the requests now go through.
  fireEvent.click(await screen.findByText('Create my agenda'));
  await vi.waitFor(() => expect(services.agendaStore.follows).toHaveLength(2), SLOW);
  expect((await call('GET /follows')).data.follows).toMatchObject([
    { name: 'Benfica', meta: { leagueId: '4344' } },
    { name: 'NBA' },
  ]);
});

it('loads again only after five minutes, and keeps the agenda when that fails', async () => {
  const { services, weather } = await renderSignedIn();
  const { agendaTab, discovery } = services;
  const fetchAgenda = vi.spyOn(discovery, 'fetchAgenda');
  // A failure before any answer leaves the availability unknown, and unknown together with a
  // failed state is what makes `showsNextUp` true.
  weather.on('/api/agenda', { status: 500, times: 1 });
  await agendaTab.loadIfStale();
  expect(agendaTab.showsNextUp).toBe(true);
  // This call loads, since a failure leaves nothing fresh. The next one finds a fresh agenda and
  // fetches nothing, hence two fetches after three calls.
  await agendaTab.loadIfStale();
  await agendaTab.loadIfStale();
  expect([agendaTab.showsNextUp, fetchAgenda.mock.calls.length]).toEqual([false, 2]);

  // 301 seconds is just past the five minutes. The third fetch fails, but the backend has answered
  // once, so the agenda stays and Next Up does not return.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 301_000 });
  weather.on('/api/agenda', { status: 500 });
  await agendaTab.loadIfStale();
  expect([agendaTab.showsNextUp, agendaTab.state.kind, fetchAgenda.mock.calls.length]).toEqual([
    false,
    'ready',
    3,
  ]);
});

it('shows a new score by itself while the agenda and the page of the match stay open', async () => {
  const account = await openDemoAccount();
  const live = (goals: number) =>
    agendaOf(match('Owls', Date.now(), { status: 'live', liveScore: { home: goals, away: 0 } }));
  account.weather.on('/api/agenda', live(0));
  // The spy has to be in place before the render, or the screen's intervals would be registered
  // unseen.
  const timers = vi.spyOn(globalThis, 'setInterval');
  const { services } = await renderSignedIn(<AgendaScreen isActive />, { account });
  fireEvent.click(await screen.findByText(/Owls 0/, {}, SLOW));
  await screen.findByText('0 – 0', {}, SLOW);

  account.weather.on('/api/agenda', live(1));
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 301_000 });
  // Picks out the callbacks that run once a minute. They are called by hand below, after the clock
  // has moved past the five minutes, so the test need not wait for them.
  const ticks = timers.mock.calls.filter(([, delayMs]) => delayMs === 60_000);
  timers.mockRestore();
  act(() => {
    for (const [tick] of ticks) tick();
  });
  await screen.findByText(/Owls 1/, {}, SLOW);
  screen.getByText('1 – 0');

  // The search can know a newer score than the agenda.
  const { state } = services.agendaTab;
  const [entry] = agendaEntries(state.kind === 'ready' ? state.value : null);
  const { event } = entry!;
  // The agenda says 1 and this copy says 2. The page has to show the score it was opened with, not
  // fall back to the older one.
  const newer = { ...event, liveScore: { ...event.liveScore!, home: 2 } };
  void openMatchDetailPage(services, { entry: { ...entry!, event: newer } });
  await screen.findByText('2 – 0', {}, SLOW);
});

it('shows Next Up when the backend offers no agenda', async () => {
  const account = await openDemoAccount();
  account.weather.on('/api/agenda', { status: 404, body: JSON.stringify({ code: 'NOT_FOUND' }) });
  const { services } = await renderSignedIn(<AgendaScreen isActive />, { account });
  await screen.findByText(services.texts.t('nextUpScreen.addFavorites'), {}, SLOW);
});

it('brings the agenda back when the viewer tries again after an outage', async () => {
  const account = await openDemoAccount();
  const { weather } = account;
  for (const place of ['/api/agenda', '/api/calendar']) weather.on(place, { status: 500 });
  const { services } = await renderSignedIn(<AgendaScreen isActive />, { account });
  const { calendar } = services;
  // Waits for the calendar to settle too, so that no work begun during the outage is still under
  // way when the answers are restored.
  await vi.waitFor(() => {
    screen.getByText('Try again');
    expect([calendar.isLoading, calendar.isSyncing]).toEqual([false, false]);
  }, SLOW);
  weather.clear();
  fireEvent.click(screen.getByText('Try again'));
  await screen.findByText('Choose what to follow', {}, SLOW);
});
