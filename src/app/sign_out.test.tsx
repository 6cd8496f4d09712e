import { cpSync, existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { pathTo } from '#core/net/path_to.ts';
import { SealedBox } from '#host/storage/sealed_box.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { Failure } from '#platform/contract.ts';
import { createServices } from './services.ts';
import { renderApp } from './testing/render_app.tsx';

let embedded: Services;
beforeAll(async () => {
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
afterAll(() => embedded.close());

const password = 'correct horse';
type App = Awaited<ReturnType<typeof renderApp>>;

/** Everything that is kept in preferences, cache, secure store, subtitle files and the launcher's menu. */
async function allThatIsStored({ platform: { preferences, folders }, services: { cacheManager } }: App) {
  const values: unknown[] = preferences.keys().map((key) => [key, preferences.getText(key)]);
  for (const path of [join(folders.own, 'watch_next.json'), join(folders.support, 'subtitles/_index.json')])
    if (existsSync(path)) values.push(readFileSync(path, 'utf8'));
  for (const key of await cacheManager.allCacheKeys())
    values.push([key, await cacheManager.getCached(key, { ignoreExpiry: true })]);
  // The application has the box locked, so a copy is read.
  const copy = join(folders.own, `secrets-${values.length}`);
  cpSync(join(folders.own, 'secrets'), copy, { recursive: true });
  const secrets = await SealedBox.open(copy, readFileSync(join(folders.own, 'secrets.key')));
  for (const key of secrets.keys()) values.push([key, Buffer.from((await secrets.get(key))!).toString()]);
  await secrets.close();
  return JSON.stringify(values);
}

it('leaves nothing of a user to the next one', async () => {
  const app = await renderApp('', { launch: { settings: embedded.settings } });
  const { auth, session, http, profiles, playlists, hiddenCategories, liveTv } = app.services;
  const load = async () => {
    await Promise.all([profiles.bootstrap(), playlists.loadPlaylists()]);
    profiles.restoreActiveProfile();
  };
  await auth.register('ada@example.org', password);
  const playlist = {
    name: 'Mine',
    url: `${embedded.settings.KORVELLO_API_URL}/generate_204`,
    type: 'M3U' as const,
    preValidated: true,
  };
  expect((await http.post(pathTo('/playlists', { pre_validated: '1' }), playlist)).status).toBe(201);
  await load();
  await hiddenCategories.toggleHiddenCategories('live', '1');
  liveTv.recordRecentChannel({ streamId: 1, name: 'News', formerNames: [] });
  // Written by a run in the television layout.
  await app.platform.channel('korvello/player').invoke('publishWatchNext', {
    internalId: 'movie_7',
    title: 'Film of Ada',
    deeplink: 'korvello://content/movie/7',
  });
  const index = new TextEncoder().encode('{"5":{"name":"Subtitles of Ada","key":"title:a film"}}');
  await app.platform.files.write('support/subtitles/_index.json', index);
  const { refresh_token, user } = session.currentSession()!;
  const ids = [user.id, refresh_token, playlists.playlists[0]!.id, profiles.active!.id];
  const traces = ['ada@example.org', 'Film of Ada', 'Subtitles of Ada', ...ids];
  const before = await allThatIsStored(app);
  expect(traces.filter((trace) => before.includes(trace))).toEqual(traces);

  await auth.signOut();
  await auth.register('bea@example.org', password);
  await load();
  const after = await allThatIsStored(app);
  expect(after).toContain('bea@example.org');
  expect(traces.filter((trace) => after.includes(trace))).toEqual([]);
});

it('clears a feature that nobody has opened, even when another one fails to reset', async () => {
  const app = await renderApp('', { launch: { settings: embedded.settings } });
  const { auth, lifeCycles, platform } = app.services;
  await auth.register('cleo@example.org', password);
  // Stored by an earlier run. This application has not built the service that reads it.
  const earlier = await createServices(platform);
  earlier.services.episodeSeries.rememberEpisodeSeries('playlist-of-cleo', 7, 3);
  earlier.dispose();
  await vi.waitFor(async () => expect(await allThatIsStored(app)).toContain('playlist-of-cleo'));
  lifeCycles.add({ turn: 'first', resetForAccount: () => Promise.reject(new Failure('other')) });

  await auth.signOut();
  expect(await allThatIsStored(app)).not.toContain('playlist-of-cleo');
});

it('finishes a sign-out that was cut off, before anybody can sign in at the next start', async () => {
  const launch = { settings: embedded.settings };
  const { services, platform } = await renderApp('', { launch });
  const { auth, session, episodeSeries } = services;
  await auth.register('dora@example.org', password);
  episodeSeries.rememberEpisodeSeries('playlist-of-dora', 7, 3);
  const { refresh_token, user } = session.currentSession()!;
  // The window is closed while the last requests are under way.
  const token = await new Promise((resolve) => {
    void auth.signOut(() => {
      resolve(session.currentAccessToken());
      return new Promise(() => {});
    });
  });
  expect(token).toEqual(expect.any(String));
  await platform.stop();

  const next = await renderApp('', { launch, data: platform.data });
  expect(next.services.session.hasSession()).toBe(false);
  const left = await allThatIsStored(next);
  const traces = ['dora@example.org', user.id, refresh_token, 'playlist-of-dora'];
  expect(traces.filter((trace) => left.includes(trace))).toEqual([]);
});
