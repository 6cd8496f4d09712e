/*
 * Runs the calendar routes end to end against services started in this process, with an empty
 * in-memory store and a clock that the tests set. A test opens its own account through
 * `openViewer`, marks or follows something with `call`, and reads the result back through
 * `events`. Titles and matches are searched in the generated world by their properties, and the
 * same world supplies the expected dates. The clock stands still between calls, so a test that
 * needs time to pass moves it with `vi.setSystemTime`.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { fixturesBetween } from '../../fixtures.ts';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';
import { castOf, film, series, titlesWith } from '../../world.ts';
import type { CalendarEvent } from './calendar_event.ts';

const NOW = new Date('2027-03-10T20:40:00Z');

async function openViewer(now = NOW) {
  // Only `Date` is faked. Timers stay real, so the servers and their requests go on working while
  // the date stands still.
  vi.useFakeTimers({ toFake: ['Date'], now });
  // Some tests move months ahead.
  const accounts = { confirmsAddresses: false, tokenSeconds: 1e8 };
  const services = await startServices({ store: new MemoryStore(), accounts });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const playlistId = await addTestPlaylist(call, demoPlaylist(services.provider.address));
  // One past day is asked for so that an event remains in the list just after its day has ended.
  const events = async () => (await call('GET /calendar?includePastDays=1')).data.events;
  return { call, events, playlistId, weather: services.weather };
}

/**
 * Looks through the first 2000 indices. The `!` hides a search without a result, which then shows
 * as an error where the item is first used.
 */
const firstOf = <Item>(describe: (index: number) => Item, fits: (item: Item) => boolean) =>
  Array.from({ length: 2000 }, (_, index) => describe(index)).find(fits)!;
/**
 * Dates compare as text. The range runs from 2027-03-13 to 2027-12-31: after today in any time
 * zone, and within the 365 days that the calendar lists by default.
 */
const isComing = ({ releaseDate }: { releaseDate: string }) =>
  releaseDate > '2027-03-12' && releaseDate < '2028';

it('lists what is to come of favourite series and actors, and then reminders of older titles', async () => {
  const { call, events } = await openViewer();
  const show = firstOf(series, isComing);
  const old = firstOf(film, ({ year }) => year < 2000);
  const { person } = castOf(film(125))[0]!;
  // The actor's own list of titles supplies the expected appearance, so it need not be the film
  // from which the actor was taken.
  const coming = titlesWith(person).findLast(isComing)!;
  await call('POST /calendar/reminders', { tmdbId: old.tmdbId, mediaType: 'movie', title: 'Old' });
  await call('POST /favorites/series', { tmdbId: show.tmdbId, title: 'Show' });
  await call('POST /favorites/stars', { tmdbId: person.tmdbId, starName: person.name });

  // No release delays have been measured for this playlist, so the events stand on the release
  // dates themselves.
  const dated = (eventType: string, { tmdbId, releaseDate }: typeof old) =>
    expect.objectContaining({ eventType, tmdbId: String(tmdbId), eventDate: `${releaseDate}T00:00:00.000Z` });
  const listed = await events();
  expect(listed).toEqual(
    expect.arrayContaining([dated('SERIES_EPISODE', show), dated('STAR_APPEARANCE', coming)]),
  );
  // The old film lies far before the first listed day. It is present only because its reminder is
  // open, and such reminders are appended after the dated events.
  expect(listed.at(-1)).toEqual(dated('MOVIE_RELEASE', old));

  const isOn = async (kind: string) =>
    (await call(`GET /calendar/reminders?tmdbId=${old.tmdbId}&mediaType=${kind}`)).data.on;
  // A film and a series can share a number, so the reminder must be on for the film alone.
  expect([await isOn('movie'), await isOn('series')]).toEqual([true, false]);
  await call('DELETE /calendar/reminders', { tmdbId: old.tmdbId, mediaType: 'movie' });
  expect(await events()).toHaveLength(listed.length - 1);
});

it('describes a film that has arrived until its day is over', async () => {
  // Built from local parts because a found title's day is a local day: 23:40 leaves twenty minutes
  // of it in any time zone.
  const { call, events } = await openViewer(new Date(2027, 2, 10, 23, 40));
  const { tmdbId } = film(3);
  await call('POST /calendar/reminders', { tmdbId, mediaType: 'movie', title: 'Film' });
  await call('POST /calendar/reminders/found', { eventId: (await events())[0].id, streamId: '1' });
  const [today] = await events();
  expect(today).toMatchObject({ hasNotified: true, description: expect.any(String) });
  expect(today.metadata.backdropPath).toBeTruthy();
  // Now it is 00:10 on the next day. The event is still listed thanks to `includePastDays=1`, but
  // its details are no longer looked up.
  vi.setSystemTime(Date.now() + 30 * 60_000);
  expect((await events())[0].description).toBeUndefined();
});

it('says that titles are missing while the film database does not answer', async () => {
  const { call, weather } = await openViewer();
  const [show, coming] = [firstOf(series, isComing), firstOf(film, isComing)];
  await call('POST /favorites/series', { tmdbId: show.tmdbId, title: 'Show' });
  await call('POST /favorites/movies', { ...coming, title: 'Film' });
  // The latest favourites may all have come out long ago.
  for (let tmdbId = 1; tmdbId <= 40; tmdbId++)
    await call('POST /favorites/movies', { tmdbId, title: 'Film', releaseDate: '1999-01-01' });
  // Returns the whole answer, since `followed` stands beside the events.
  const calendar = async () => (await call('GET /calendar')).data;
  weather.on('/3/', { status: 503 });
  // The event ids begin with these entries, so a client can tell titles that could not be looked
  // up from titles that are gone. The forty old films must not crowd out the coming one: the limit
  // of 40 lookups applies after stored dates have been checked.
  expect(await calendar()).toMatchObject({
    events: [],
    followed: expect.arrayContaining([`episode-${show.tmdbId}`, `film-${coming.tmdbId}`]),
  });
  weather.clear();
  expect((await calendar()).followed).toBeUndefined();
});

it('lists favourite films that are still to come, once each', async () => {
  const { call, events } = await openViewer();
  // Splitting by even and odd index guarantees two different films.
  const [coming, another] = [0, 1].map((rest) =>
    firstOf(film, (title) => isComing(title) && title.index % 2 === rest),
  );
  const old = firstOf(film, ({ year }) => year < 2000);
  for (const { tmdbId, releaseDate } of [coming!, another!, old])
    await call('POST /favorites/movies', { tmdbId, title: 'Film', releaseDate });
  // This film is now both a favourite and a reminder. The reminder wins, and the favourite is left
  // out.
  await call('POST /calendar/reminders', { tmdbId: another!.tmdbId, mediaType: 'movie', title: 'Film' });
  const releases = (await events()).map((event: CalendarEvent) => [event.eventType, event.tmdbId]);
  expect(releases.toSorted()).toEqual(
    [coming!, another!].map(({ tmdbId }) => ['MOVIE_RELEASE', String(tmdbId)]).toSorted(),
  );
});

it('expects films as long after their release as the provider usually takes', async () => {
  const { call, events, playlistId } = await openViewer();
  // The remainder of the index by 3 selects the kind of release: 1 gives a film for cinemas, 0 a
  // streamed one.
  const [inCinemas, streamed] = [1, 0].map((rest) =>
    firstOf(film, (title) => isComing(title) && title.index % 3 === rest),
  );
  for (const { tmdbId } of [inCinemas!, streamed!])
    await call('POST /calendar/reminders', { tmdbId, mediaType: 'movie', title: 'Film' });
  // Gives the days between release and event, then the kind and length of the delay that was
  // applied.
  const expected = async (title = inCinemas) => {
    const event = (await events()).find(({ tmdbId }: { tmdbId: string }) => tmdbId === `${title!.tmdbId}`);
    const days = (Date.parse(event.eventDate) - Date.parse(title!.releaseDate)) / 86_400_000;
    return [days, event.metadata.delaySource, event.metadata.delayDays];
  };
  expect(await expected()).toEqual([0, undefined, undefined]);

  const { data } = await call(`GET /playlists/${playlistId}/content-speed/candidates`);
  // `added` is in Unix seconds, whereas `Date.parse` gives milliseconds, hence the division.
  const arrived = (tmdbId: number, days: number) => {
    const released = Date.parse(firstOf(film, (title) => title.tmdbId === tmdbId).releaseDate);
    return { tmdbId, added: released / 1000 + days * 86_400 };
  };
  // A single film that arrived after 20 days is enough to set the delay for cinema releases to 20.
  const movies = [arrived(data.cinema[0].i, 20)];
  await call(`POST /playlists/${playlistId}/content-speed`, { movies, total: 1 });
  expect(await expected()).toEqual([20, 'cinema', 20]);

  // A favourite stays listed between its release and that day, and a reminder after it, too.
  const favourite = firstOf(
    film,
    (title) => isComing(title) && title.index % 3 === 1 && title.index !== inCinemas!.index,
  );
  const { tmdbId, releaseDate } = favourite;
  await call('POST /favorites/movies', { tmdbId, title: 'Film', releaseDate });
  // With a delay of 20 days, the film is expected on day 20 and still listed then. On day 21 the
  // earliest release considered is one day after this film's, so it drops out.
  const isListed = async (days: number) => {
    vi.setSystemTime(Date.parse(`${releaseDate}T12:00`) + days * 86_400_000); // noon in any time zone
    return (await events()).some((event: CalendarEvent) => event.tmdbId === `${tmdbId}`);
  };
  expect([await isListed(1), await isListed(20), await isListed(21)]).toEqual([true, true, false]);
  vi.setSystemTime(NOW);
  // Nothing is known about the other kind of release.
  expect(await expected(streamed)).toEqual([0, undefined, undefined]);
});

it("follows a team's match, and keeps its notice time", async () => {
  const { call, events } = await openViewer();
  // A window of one millisecond finds a match that is being played at `NOW`.
  const live = fixturesBetween(+NOW, +NOW + 1).find(({ teams }) => teams)!;
  const { id: externalId, name } = live.teams!.home;
  await call('POST /follows', {
    entityType: 'team',
    sport: live.competition.sport,
    source: 'thesportsdb',
    externalId,
    name,
  });
  const match = async () => (await events()).find(({ id }: { id: string }) => id === live.id);
  // The alert of the follow.
  expect((await match()).notifyBefore).toBe(15);
  // A notice time stored for the event outranks the one that comes from the follow.
  await call(`PUT /calendar/${live.id}`, { notifyBefore: 30 });
  expect(await match()).toMatchObject({
    notifyBefore: 30,
    iptvChannels: [live.competition.broadcaster],
    metadata: { homeTeam: name, isHomeMatch: true, homeScore: expect.any(Number) },
  });
  const updated = async () => (await call('POST /calendar/refresh-live')).data.matchesUpdated;
  // The calendar was last read at this same frozen instant, so both compared states are equal.
  expect(await updated()).toBe(0);
  // Refreshing does not count as reading, so the state of 45 minutes earlier is compared with the
  // present one.
  vi.setSystemTime(+NOW + 45 * 60_000);
  expect(await updated()).toBe(1);
});

it('leaves out what was marked in a demo that the account no longer has', async () => {
  const { call, events, playlistId } = await openViewer();
  const old = firstOf(film, ({ year }) => year < 2000);
  for (const tmdbId of [old.tmdbId, 603]) {
    await call('POST /favorites/movies', { tmdbId, title: 'Film' });
    await call('POST /calendar/reminders', { tmdbId, mediaType: 'movie', title: 'Film' });
  }
  // Counts favourites and events. A film marked both ways gives one event, so two films make `[2,
  // 2]`.
  const marked = async () => {
    const { movies } = (await call('GET /favorites/vod')).data;
    return [movies.data.length, (await events()).length];
  };
  expect(await marked()).toEqual([2, 2]);
  await call(`DELETE /playlists/${playlistId}`);
  // With the demo playlist gone, the invented film disappears from both lists, while the other id
  // stays.
  await addTestPlaylist(call, { name: 'Own', type: 'M3U', url: 'http://127.0.0.1:1/list.m3u' });
  expect(await marked()).toEqual([1, 1]);
});
