import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { COMPETITIONS, fixtureState, fixturesBetween } from '../../fixtures.ts';
import { type Services, startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';
import { together } from '../routes.ts';
import { imageProxyRoutes } from './image_proxy.ts';

let services: Services;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore() });
});
afterAll(() => services.close());

let accounts = 0;
async function openViewer(playlist: object = demoPlaylist(services.provider.address)) {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-10T20:40:00Z') });
  const { call } = await openTestAccount(services, `fan${accounts++}@example.org`);
  await addTestPlaylist(call, playlist);
  const live = fixturesBetween(Date.now(), Date.now() + 1).find(({ competition }) => competition.channel)!;
  const follow = (entityType: string, externalId: string, name: string) =>
    call('POST /follows', { entityType, sport: 'football', source: 'thesportsdb', externalId, name });
  const agenda = async () => (await call('GET /agenda')).data.buckets.flatMap(({ events }: never) => events);
  return { call, live, follow, agenda };
}

it('lists a followed match on the channel whose guide shows it', async () => {
  const { call, live, follow, agenda } = await openViewer();
  const { data } = await follow('competition', live.competition.id, live.competition.name);
  const event = (await agenda()).find(({ status }: { status: string }) => status === 'live');
  expect(event.followedBy).toEqual([
    { name: live.competition.name, followId: data.follow.id, entityType: 'competition' },
  ]);

  const query = `username=demo&password=demo&action=get_short_epg&stream_id=${event.broadcast.channels[0].streamId}`;
  const guide = (await (await fetch(`${services.provider.address}/player_api.php?${query}`)).json()) as {
    epg_listings: { title: string }[];
  };
  expect(Buffer.from(guide.epg_listings[0]!.title, 'base64').toString()).toContain(event.title);
  expect((await call('GET /explorer/all')).data.liveHero).toMatchObject({
    reason: 'followed',
    event: { id: event.id },
  });
  expect((await call(`GET /live/match/${encodeURIComponent(event.id)}`)).data.why[0].code).toBe(
    'followed_competition',
  );
});

it('invents nothing about a real club or a playlist of the viewer', async () => {
  const { call, live, follow, agenda } = await openViewer({
    name: 'Own',
    type: 'M3U',
    url: 'http://127.0.0.1:9/list.m3u',
  });
  expect((await follow('team', '133738', 'Real Madrid')).status).toBe(201);
  expect(await agenda()).toEqual([]);
  expect((await call('GET /follows/search?q=real')).data.results).toMatchObject([
    { name: 'Real Madrid', followed: true },
  ]);
  expect((await call('GET /live/events')).data.events).toEqual([]);

  // One of the demo's, from before that playlist was deleted.
  await follow('competition', live.competition.id, live.competition.name);
  await services.checkMatches(live.startsAt - 60_000);
  expect(await agenda()).toEqual([]);
  expect((await call('GET /system/notifications')).data.notifications).toEqual([]);
});

it('suggests films that are still to come', async () => {
  const { call } = await openViewer();
  const suggestions = async () => (await call('GET /agenda')).data.suggestions;
  await vi.waitFor(async () => expect(await suggestions()).not.toEqual([]));
  for (const film of await suggestions())
    expect(film).toMatchObject({ type: 'MOVIE', date: expect.stringMatching(/^2027-0[3-9]/) });
});

it('keeps follows and their alerts, and shows favourite teams among them', async () => {
  const { call, follow } = await openViewer();
  const { id } = (await follow('team', 'demo-t0', 'A')).data.follow;
  expect((await follow('team', 'demo-t0', 'A')).data.follow.id).toBe(id);
  await call(`PATCH /follows/${id}`, { settings: { alertBefore: null } });
  await call(`PATCH /follows/${id}`, { settings: { finalScore: true } });
  expect((await call(`PATCH /follows/${id}`, { settings: { alertBefore: 'soon' } })).status).toBe(400);
  const [team] = (await call('GET /favorites/search/teams?q=benfica')).data.teams;
  const favourite = (await call('POST /favorites/teams', team)).data;
  expect((await call('GET /follows')).data.follows).toMatchObject([
    { id, settings: { alertBefore: null, alertStart: false, finalScore: true } },
    { id: `legacy:team:${favourite.id}`, legacy: true, name: 'Benfica' },
  ]);
  expect((await call('GET /follows/suggestions')).data.suggestions[0].reason.code).toBe('related_follow');
  expect((await call(`DELETE /follows/${id}`)).status).toBe(200);
  expect(await call(`DELETE /follows/${id}`)).toMatchObject({ status: 404, code: 'FOLLOW_NOT_FOUND' });
});

it('always has a match on air, and no score ever goes down', () => {
  const start = Date.UTC(2027, 0, 1);
  const fixtures = fixturesBetween(start, start + 28 * 86_400_000).filter(
    ({ competition }) => competition.channel,
  );
  for (const [at, fixture] of fixtures.entries()) {
    expect(fixture.startsAt).toBe(fixtures[at - 1]?.endsAt ?? start);
    if (!fixture.teams) continue;
    const early = fixtureState(fixture, fixture.startsAt + 3_600_000).score!;
    expect(fixtureState(fixture, fixture.endsAt).score!.home).toBeGreaterThanOrEqual(early.home);
  }
  const season = fixtures.filter(({ competition }) => competition === COMPETITIONS[0]);
  expect(new Set(season.map(({ title }) => title)).size).toBe(8 * 7);
});

it.each([
  ['https://media.api-sports.io/teams/1.png', 200],
  ['https://media.api-sports.io.example.org/1.png', 403],
  ['https://media.api-sports.io@example.org/1.png', 403],
  ['https://media.api-sports.io:8443/1.png', 403],
  ['http://127.0.0.1/media.api-sports.io', 403],
])('the image proxy answers %s with %i', async (url, status) => {
  const png = async () => new Response('png', { headers: { 'Content-Type': 'image/png' } });
  const proxy = together(imageProxyRoutes(png));
  const response = await proxy
    .onError(() => new Response(null, { status: 403 }))
    .request(`/proxy/image?url=${encodeURIComponent(url)}`);
  expect(response.status).toBe(status);
});
