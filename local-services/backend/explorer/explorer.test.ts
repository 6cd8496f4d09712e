/*
 * Tests the explorer through the calls of a client, against services started afresh by the
 * helpers, with a demo provider or small servers of the test's own. A typical test opens an
 * account with a playlist, waits until the playlist has been matched where availability matters,
 * and then compares the answers with the catalogue or world behind them. Outages are made by
 * changing the weather of the services, or the state of a film database that the test holds. The
 * last tests separate three cases: film data that are away, that come late, and that are refused
 * for good.
 */
import { Hono } from 'hono';
import { expect, it, onTestFinished, vi } from 'vitest';
import { FILMS } from '#text/testing/real_films.ts';
import { type ServicesOptions, startServices } from '../../index.ts';
import { listen } from '../../listen.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';
import { serveRealFilms } from '../../titles/testing/real_film_server.ts';
import { airedSeasons, castOf, film, series } from '../../world.ts';

// biome-ignore lint/suspicious/noExplicitAny: tests look into responses of all forms
type Json = any;

/** An account whose playlist has been matched. */
async function open(
  type: 'XTREAM' | 'M3U' | 'MAC_PORTAL' = 'XTREAM',
  { ownPlaylist, ...options }: Partial<ServicesOptions> & { ownPlaylist?: object } = {},
) {
  // The given options come last, so a test can replace the store or the account settings.
  const services = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false },
    ...options,
  });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const playlistId = await addTestPlaylist(
    call,
    ownPlaylist ?? demoPlaylist(services.settings.KORVELLO_DEMO_ADDRESS, { type }),
  );
  const get = async (path: string): Promise<Json> => (await call(`GET ${path}`)).data;
  // Matching runs in the background, so this asks for its progress again and again until it has
  // the wanted status. Without this wait, a title could still be unchecked when a test looks at
  // it.
  const matched = async (status = 'COMPLETED') => {
    await get('/explorer/because-you-watched');
    await vi.waitFor(async () => expect((await get('/explorer/matching-progress')).status).toBe(status));
  };
  return { services, call, get, playlistId, matched };
}

/**
 * Takes the first of 40 films from the given place that came out before 2020, so that neither
 * constant below is a recent or coming film.
 */
const released = (from: number) =>
  Array.from({ length: 40 }, (_, at) => film(from + at)).find(({ year }) => year < 2020)!;
const LISTED = released(0);
const UNLISTED = released(10_000);

it.each(['XTREAM', 'M3U'] as const)(
  'finds the versions that the %s playlist really lists, and plays them',
  async (type) => {
    const { services, call, get, playlistId, matched } = await open(type);
    await matched();
    const { catalogue } = services.provider;
    const streams = [...catalogue.films()];
    // Looks for a French stream whose title already occurred earlier in the catalogue. This makes
    // sure that the film has at least two versions to find.
    const { title } = streams.find(
      (stream, at) =>
        stream.language === 'fr' &&
        streams.slice(0, at).some((other) => other.title.index === stream.title.index),
    )!;
    const ids = streams
      .filter((stream) => stream.title.index === title.index)
      .map((stream) => String(catalogue.filmId(stream)));
    const { versions } = await get(`/explorer/item/tmdb_lookup_${title.tmdbId}/versions`);
    // Both sides are sorted, because only the set of versions matters here and not its order.
    expect(versions.map(({ streamId }: Json) => streamId).sort()).toEqual(ids.sort());
    expect((await get(`/explorer/item/${ids[0]}`)).item).toMatchObject({
      tmdbId: title.tmdbId,
      isAvailableInPlaylist: true,
    });
    // Checked and absent is a different answer from not knowing, for which wasChecked is false
    // too.
    expect((await get(`/explorer/tmdb-item/${UNLISTED.tmdbId}?type=movie`)).item).toMatchObject({
      isAvailableInPlaylist: false,
      wasChecked: true,
    });

    // The viewer's language is English, but most names are French.
    const { items } = await get(`/explorer/item/tmdb_lookup_${title.tmdbId}/similar`);
    const french = streams.filter(({ language }) => language === 'fr').map((stream) => stream.title.tmdbId);
    const similar = items.filter(({ tmdbId }: Json) => french.includes(tmdbId));
    const { filmography } = await get(`/explorer/actor/${castOf(title)[0]!.person.tmdbId}/filmography`);
    const role = filmography.find(({ tmdbId }: Json) => tmdbId === title.tmdbId);
    // Keeps only the items that are wrongly unavailable, so a failure shows them. If the film were
    // missing from the filmography, role would be undefined and the filter would throw, which
    // fails the test as well.
    expect([role, ...similar].filter((item: Json) => !item.isAvailableInPlaylist)).toEqual([]);

    const { streamUrl } = (
      await call('POST /explorer/stream-url', { playlistId, streamId: versions[0].streamId })
    ).data;
    const { details } = (
      await call('POST /explorer/stream-details', { playlistId, recommendationItemId: `${title.tmdbId}` })
    ).data;
    // The stream id and the film's number in the database must lead to the same address.
    expect(details.streamUrl).toBe(streamUrl);
    // A range includes both ends, so bytes 0 to 9 are 10 bytes. That is enough to show that the
    // address plays without loading a film.
    const response = await fetch(streamUrl, { headers: { Range: 'bytes=0-9', 'User-Agent': 'VLC' } });
    expect([response.ok, (await response.arrayBuffer()).byteLength]).toEqual([true, 10]);
    expect((await call('POST /explorer/stream-url', { playlistId: 'foreign', streamId: '1' })).status).toBe(
      404,
    );
  },
);

it('has the episodes of every series, however its server files them', async () => {
  const { services, get, playlistId } = await open('XTREAM', { provider: { entries: 600 } });
  const { catalogue } = services.provider;
  // Pairs the episode counts by season in the answer with those that have aired in the world, for
  // each series of the catalogue.
  const numbers = await Promise.all(
    Array.from(catalogue.series(), async (entry) => {
      const path = `/explorer/series-info?playlistId=${playlistId}&seriesId=${catalogue.seriesId(entry)}`;
      const { episodes } = await get(path);
      return [Object.values<Json[]>(episodes).map(({ length }) => length), airedSeasons(entry.title)];
    }),
  );
  for (const [found, listed] of numbers) expect(found).toEqual(listed);
});

it('finds what only another playlist has, if it can be played from there', async () => {
  const { services, call, get, playlistId } = await open('M3U');
  const portal = demoPlaylist(services.settings.KORVELLO_DEMO_ADDRESS, { type: 'MAC_PORTAL' });
  await addTestPlaylist(call, portal);
  const { item } = await get(`/explorer/tmdb-item/${LISTED.tmdbId}?type=movie`);
  // An expected array matches only one of the same length, so the M3U list must be the only
  // playlist named. The portal is not, though it comes from the same demo provider.
  expect(item).toMatchObject({ isAvailableInPlaylist: true, availablePlaylists: [{ playlistId }] });
  const { streamId } = item.availablePlaylists[0];
  expect((await call('POST /explorer/stream-url', { playlistId, streamId })).data.streamUrl).toContain(
    streamId,
  );
  // Only devices read the episodes of an M3U list.
  const show = await get(`/explorer/tmdb-item/${series(3).tmdbId}?type=tv`);
  expect(show.item.isAvailableInPlaylist).toBe(false);
});

it('claims nothing about a portal until a device reports a match, nor when the provider is down', async () => {
  const portal = await open('MAC_PORTAL');
  const path = `/explorer/item/tmdb_lookup_${LISTED.tmdbId}`;
  // All three are false when nothing is known: not found, not being looked for, and not looked for
  // before.
  const unknown = { isAvailableInPlaylist: false, isChecking: false, wasChecked: false };
  expect((await portal.get(path)).item).toMatchObject(unknown);
  // The device names a stream although serverAvailable is false, and its report must still make
  // the film available.
  const items = [{ tmdbId: LISTED.tmdbId, type: 'movie', serverAvailable: false, streamId: '77' }];
  await portal.call('POST /explorer/client-matches', { playlistId: portal.playlistId, items });
  expect((await portal.get(path)).item).toMatchObject({ isAvailableInPlaylist: true, streamId: '77' });

  // A second account on services of its own, so the outage below does not touch the portal.
  const { services, get, call, matched } = await open();
  services.weather.on('player_api.php', { status: 500 });
  await matched('FAILED');
  expect((await get(path)).item).toMatchObject(unknown);
  services.weather.clear();
  // Matching has failed by now. With the provider back, a forced refresh comes before the wait for
  // a completed match.
  await call('GET /explorer/all', undefined, { 'x-force-refresh': 'true' });
  await matched();
  expect((await get(path)).item.wasChecked).toBe(true);
});

it('builds a feed that follows what the profile marks and watches', async () => {
  const { get, call, matched } = await open();
  await matched();
  // No feed has been made yet, and a request for the cache only must not make one.
  expect((await call('GET /explorer/all', undefined, { 'x-cache-only': 'true' })).status).toBe(404);
  const first = await get('/explorer/all');
  expect(first.heroes).toHaveLength(5);
  expect(first.lists.length).toBeGreaterThanOrEqual(8);
  // As many different covers as lists means that no two lists share a picture.
  expect(new Set(first.lists.map(({ backdropUrl }: Json) => backdropUrl)).size).toBe(first.lists.length);
  const inSpanish = await call('GET /explorer/all', undefined, { 'Accept-Language': 'es-ES' });
  // The title stays French in a Spanish answer, while titleEn and the tags are Spanish.
  expect(inSpanish.data.lists.find(({ id }: Json) => id === 'comedy')).toMatchObject({
    title: 'Fous rires garantis',
    titleEn: 'Risas aseguradas',
    tags: ['Películas', 'Comedia'],
  });
  const statuses = first.lists.flatMap(({ items }: Json) =>
    items.map((item: Json) => item.availabilityStatus),
  );
  // Once the match is complete, no item may be left with a third status such as one still being
  // checked.
  expect(new Set(statuses)).toEqual(new Set(['AVAILABLE', 'UNAVAILABLE']));
  expect(first.forYou.items).toEqual([]);
  const { items: wished } = await get('/explorer/mood-pick?prompt=a+comedy');
  expect(wished.map((item: Json) => item.isAvailableInPlaylist)).toEqual(Array(10).fill(true));

  const star = castOf(series(3))[0]!.person;
  await call('POST /favorites/stars', { starName: star.name, tmdbId: star.tmdbId });
  await call('PUT /watch-progress', {
    streamId: 1,
    mediaType: 'movie',
    title: 'x',
    tmdbId: LISTED.tmdbId,
    positionMs: 1,
    durationMs: 9,
  });
  // The same feed is asked for again after a favourite and a watched film, so it must not come
  // unchanged from the cache.
  const feed = await get('/explorer/all');
  expect(feed.hero.personalized).toBe(true);
  expect(feed.favoriteActors).toMatchObject([{ actorId: star.tmdbId }]);
  expect(feed.forYou.items[0].genres.some((id: number) => LISTED.genreIds.includes(id))).toBe(true);
  // The watched film shapes the suggestions by its genres, but must not be suggested itself.
  expect(feed.forYou.items.map(({ tmdbId }: Json) => tmdbId)).not.toContain(LISTED.tmdbId);
  expect((await get('/explorer/because-you-watched')).sections).toMatchObject([
    { source: { tmdbId: LISTED.tmdbId } },
  ]);
  expect((await get('/explorer/with-favorite-actors')).actors[0].items[0].reason).toMatchObject({
    code: 'favorite_actor',
    actor: star.name,
  });
  expect((await get('/explorer/community-trending')).source).toBe('tmdb');
});

it('knows the sagas and colleagues of an actor, and the titles of each platform', async () => {
  const { get } = await open();
  const first = [0, 40, 80, 120].map(film).find(({ genreIds }) => !genreIds.includes(99))!;
  const [lead, colleague] = castOf(first);
  const { filmography, frequentCollaborators } = await get(
    `/explorer/actor/${lead!.person.tmdbId}/filmography`,
  );
  const saga = filmography.filter(({ collectionId }: Json) => collectionId === first.collectionId);
  // Fixes two things at once: the filmography has exactly three films of the saga, and the lead
  // plays the same character in them.
  expect(saga.map(({ character }: Json) => character)).toEqual(Array(3).fill(lead!.character));
  expect(frequentCollaborators.map(({ id }: Json) => id)).toContain(colleague!.person.tmdbId);
  const shared = await get(`/explorer/shared-films/${lead!.person.tmdbId}/${colleague!.person.tmdbId}`);
  // The second person in the path is the colleague, so person2Role must be the colleague's
  // character.
  expect(shared.sharedFilms).toContainEqual(
    expect.objectContaining({ tmdbId: first.tmdbId, person2Role: colleague!.character }),
  );

  const { platforms, genres } = await get('/catalog/platforms?type=tv');
  // Compares with seven times true, so it fails for another number of platforms as well as for one
  // with fewer than ten titles.
  expect(platforms.map(({ items }: Json) => items.length >= 10)).toEqual(Array(7).fill(true));
  expect(genres[18]).toBe('Drama');
});

it('adds credits to the details of a series, and counts the channels that are playing', async () => {
  const { get, call, playlistId, services } = await open();
  const { catalogue } = services.provider;
  const [entry] = catalogue.series();
  const info = await get(
    `/explorer/series-info?playlistId=${playlistId}&seriesId=${catalogue.seriesId(entry!)}&tmdbId=${entry!.title.tmdbId}`,
  );
  expect(info.seasons).toHaveLength(airedSeasons(entry!.title).length);
  expect(info.xray.cast[0].name).toBe(castOf(entry!.title)[0]!.person.name);
  expect(info.xray.trivia.map(({ type }: Json) => type)).toEqual([
    'tagline',
    'productionCompany',
    'languages',
  ]);
  expect(info.xray.keywords).toHaveLength(3);

  // Devices a and b play the same channel under different names. "FR| Arena HD" and "Arena 4K"
  // must both become "arena" and count as 2 viewers, while the film on device c is not a channel.
  for (const [device, streamType, streamName] of [
    ['a', 'live', 'FR| Arena HD'],
    ['b', 'live', 'Arena 4K'],
    ['c', 'movie', 'Dune'],
  ])
    await call(
      'POST /player/stream-sentrel',
      { playlistId, streamType, streamName },
      { 'X-Device-Id': device! },
    );
  expect((await get('/explorer/live-trending')).channels).toEqual([{ key: 'arena', viewers: 2 }]);
});

/** An M3U list of one film, described by a film database that the test can hold up. */
async function openWithDatabase(key = 'own-key') {
  const title = { id: 77, title: 'Another World', release_date: '2001-01-01', backdrop_path: '/b.jpg' };
  // The server reads this object for each request, so a test can change the answers while it runs.
  const database = { status: 200, whenOpen: Promise.resolve(), isRankingLost: false };
  const other = await listen(
    new Hono()
      .get('/3/*', async ({ req, json }) => {
        // Answers are held until this promise resolves. It is resolved from the start, and a test
        // replaces it to make the database slow.
        await database.whenOpen;
        if (req.query('api_key') !== 'own-key') return json({}, 401);
        // Loses the rankings alone, with status 503, while other requests get the general status.
        // The body is both a title and a list of that title, so one answer serves both kinds of
        // request.
        const isLost = database.isRankingLost && req.path.includes('top_rated');
        return json({ ...title, results: [title] }, (isLost ? 503 : database.status) as 200);
      })
      .get('/list.m3u', ({ text }) => text('#EXTM3U\n#EXTINF:-1,It (2017)\nhttp://own.example/movie/1.mkv')),
  );
  onTestFinished(() => other.close());
  // The film list and the film database come from the same small server, so closing it ends both.
  const opened = await open('M3U', {
    ownPlaylist: { name: 'Own', type: 'M3U', url: `${other.address}/list.m3u` },
    tmdb: { url: other.address, imagesUrl: 'https://pictures.example', key },
  });
  return { ...opened, database };
}

it('takes its titles from the configured film database, and from the list while that is away', async () => {
  const { get, database, call } = await openWithDatabase();
  database.status = 503;
  const standIn = await get('/explorer/all');
  expect(standIn).toMatchObject({ isStandIn: true, isPartial: true, heroes: [{ title: 'It' }] });
  expect((await get('/explorer/mood-pick?prompt=a+film')).items).toMatchObject([{ title: 'It' }]);
  expect((await call('GET /explorer/all', undefined, { 'x-cache-only': 'true' })).status).toBe(404);

  Object.assign(database, { status: 200, isRankingLost: true });
  const withoutRanking = await get('/explorer/all');
  expect([withoutRanking.isStandIn, withoutRanking.isPartial]).toEqual([undefined, true]);
  database.isRankingLost = false;
  // The database is whole again, and so must be the feed: the partial one from before may not be
  // served in its place.
  const { heroes, trending, lists, forYou, isStandIn, isPartial } = await get('/explorer/all');
  expect(new Set(heroes.map(({ title }: Json) => title))).toEqual(new Set(['Another World']));
  // The list fills up what film data leave free.
  expect(trending.map(({ title }: Json) => title)).toEqual(['It']);
  const others = [...lists.flatMap(({ items }: Json) => items), ...forYou.items];
  expect(new Set(others.map((item) => item.title))).toEqual(new Set(['Another World']));
  expect([isStandIn, isPartial]).toEqual([undefined, false]);
  expect(heroes[0]).toMatchObject({
    backdropUrl: 'https://pictures.example/t/p/w1280/b.jpg',
    isAvailableInPlaylist: false,
  });
});

it('makes a whole home and actor pages of a film database that answers 40 requests a second', async () => {
  // Keeps the real fetch before it is replaced, as the stub still needs it to pass requests on.
  const ask = fetch;
  let times: number[] = [];
  vi.stubGlobal('fetch', (url: string | URL, init?: RequestInit) => {
    if (!String(url).includes('/3/')) return ask(url, init);
    // Holds the times of the last second. A refused request is counted too, so asking again at
    // once keeps the window full: the 41st request within a second gets 429, and so does each one
    // after it until older ones drop out.
    times = [...times.filter((time) => Date.now() - time < 1000), Date.now()];
    return times.length > 40 ? Promise.resolve(new Response(null, { status: 429 })) : ask(url, init);
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const { get } = await open();
  const { heroes, lists } = await get('/explorer/all');
  expect(heroes).toHaveLength(5);
  // Shows only heroes without a picture, so refused requests must not leave gaps in the first
  // answer.
  expect(heroes.filter(({ backdropUrl }: Json) => !backdropUrl)).toEqual([]);
  // The same number of lists the second time shows that the first home was already complete.
  expect((await get('/explorer/all')).lists).toHaveLength(lists.length);
  const actors = [film(3), film(4), film(5)].map((title) => castOf(title)[0]!.person.tmdbId);
  for (const id of actors)
    expect((await get(`/explorer/actor/${id}/filmography`)).filmography).not.toEqual([]);
});

it('says that it does not know the rows of a viewer while film data are away', async () => {
  const { services, call, get } = await open();
  const star = castOf(series(3))[0]!.person;
  await call('POST /favorites/stars', { starName: star.name, tmdbId: star.tmdbId });
  const watched = { streamId: 1, mediaType: 'movie', title: 'x', tmdbId: LISTED.tmdbId };
  await call('PUT /watch-progress', { ...watched, positionMs: 1, durationMs: 9 });
  const rows = ['/explorer/because-you-watched', '/explorer/with-favorite-actors'];
  services.weather.on('/3/', { status: 503 });
  // Empty rows would claim that the viewer has watched nothing and has no favourites, so an error
  // is wanted here. The path stands in the pair to show which row failed.
  for (const row of rows) expect([row, (await call(`GET ${row}`)).status]).toEqual([row, 502]);
  services.weather.clear();
  expect((await get(rows[0]!)).sections).toHaveLength(1);
  expect((await get(rows[1]!)).actors).toHaveLength(1);
});

it('waits five seconds for film data, and has what comes later the next time', async () => {
  const { get, database } = await openWithDatabase();
  // Hides the helper of the same name within this test. The promise below sets it at once, so it
  // can release the database later.
  let open = () => {};
  database.whenOpen = new Promise((resolve) => {
    open = resolve;
  });
  const hero = async () => (await get('/explorer/all')).heroes[0].title;
  // The database still holds its answers, so the first feed falls back to the film of the list.
  // Later requests must pick up the film data once they arrive.
  expect(await hero()).toBe('It');
  open();
  await vi.waitFor(async () => expect(await hero()).toBe('Another World'));
});

it('has no film data for anybody with a key that the database refuses', async () => {
  const { get, services } = await openWithDatabase('a longer token');
  expect(await services.filmKey.refusal).toBe(true);
  const { heroes, isPartial, isStandIn } = await get('/explorer/all');
  expect([heroes[0].title, isPartial, isStandIn]).toEqual(['It', false, undefined]);
  expect(await get('/playlists')).toMatchObject({ playlists: [{ hasFilmData: false }], hasFilmData: false });
});

it.each(['an own list without a key', 'the demo with a key'])(
  'tells %s of no film from the other world',
  async (name) => {
    const real = await serveRealFilms();
    onTestFinished(() => real.close());
    const isDemo = name.startsWith('the demo');
    // The demo gets the real film database, while the own list has real films but no key.
    const { call, get, matched, playlistId } = await open(
      'XTREAM',
      isDemo ? { tmdb: real.tmdb } : { ownPlaylist: real.playlist },
    );
    await matched();
    // A film of the world that the playlist does not belong to: a real one for the demo, and a
    // made-up one for the real list.
    const foreign = isDemo
      ? { tmdbId: FILMS.dune2021.id, name: 'Dune' }
      : { ...LISTED, name: LISTED.names.en };
    for (const path of [
      `/explorer/tmdb-item/${foreign.tmdbId}?type=movie`,
      `/explorer/item/tmdb_lookup_${foreign.tmdbId}/similar`,
      `/explorer/tmdb-images/${foreign.tmdbId}`,
      `/explorer/actor/${castOf(LISTED)[0]!.person.tmdbId}/filmography`,
    ])
      expect([path, (await call(`GET ${path}`)).status]).toEqual([path, 404]);
    const { suggestions } = await get('/agenda');
    const { results: trending } = await get('/favorites/trending?type=movie');
    const { items: found } = await get(`/favorites/search/vod?type=movie&q=${foreign.name}`);
    const { platforms } = await get('/catalog/platforms?type=movie');
    const shown = platforms.flatMap(({ items }: Json) => items);
    // Rows that are not tied to one film stay empty, where the paths above answer 404.
    expect([suggestions, trending, found, shown]).toEqual([[], [], [], []]);
    expect((await call(`GET /playlists/${playlistId}/content-speed`)).status).toBe(403);
  },
);
