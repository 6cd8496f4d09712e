import { expect, it, onTestFinished, vi } from 'vitest';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { openTestAccount } from '#local-services/testing.ts';
import { renderApp } from './testing/render_app.tsx';
import { restartApp } from './testing/render_signed_in.tsx';

const EMAIL = 'ada@example.org';

it.each([
  ['only once a minute', { msBetweenLists: 2500 }],
  ['one at a time, and begins late', { listDelayMs: 1500 }],
])('gets all from one list at each step when the provider sends it %s', async (_, habit) => {
  // A slow machine may need a second from one reader of the list to the next.
  const lists = new SharedLists({ minuteMs: 3000, unreadMs: 10_000 });
  const embedded = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false },
    lists,
    provider: { entries: 600, troubles: { ...habit, lacksApi: true } },
  });
  onTestFinished(() => embedded.close());
  const strike = vi.spyOn(embedded.weather, 'strike');
  const { settings, provider } = embedded;
  const { call } = await openTestAccount(embedded, EMAIL);
  const app = await renderApp(null, { launch: { settings }, lists });
  const { auth, appStart, catalogueRefresh, playlistAdder, playlists } = app.services;
  await auth.signInWithEmail(EMAIL, 'correct horse');
  await appStart.completeSignIn();

  /** Returns how often the list was requested. */
  const showsAll = async ({ services } = app) => {
    const { liveTv, films, series, providerHealth } = services;
    await vi.waitFor(async () => {
      expect([liveTv.channels.length, films.items.length, series.items.length]).not.toContain(0);
      const [playlist] = (await call('GET /playlists')).data.playlists;
      expect(playlist).toMatchObject({ status: 'ONLINE', lastUpdate: expect.any(String) });
      const ids = liveTv.channels.map(({ streamId }) => streamId).slice(0, 30);
      await liveTv.requestEpg(ids);
      expect(ids.some((id) => liveTv.currentProgrammeFor(id))).toBe(true);
    });
    expect([liveTv.failure, films.failure, providerHealth.blocked]).toEqual([null, null, false]);
    return strike.mock.calls.splice(0).filter(([, path]) => path.includes('get.php')).length;
  };
  const listFor = (password: string) => ({
    type: 'm3u' as const,
    name: 'Mine',
    link: `${provider.address}/get.php?username=demo&password=${password}&type=m3u_plus`,
  });
  const login = { username: '', password: '', macAddress: '' };
  expect(await playlistAdder.add({ ...listFor('demo'), ...login })).toMatchObject({ kind: 'added' });
  expect(await showsAll()).toBe(1);

  provider.viewers.change('demo', { password: 'new' });
  // No viewer types as quickly as this test.
  await new Promise((resolve) => setTimeout(resolve, 2500));
  const { link: url, ...edited } = listFor('new');
  const { id } = playlists.activePlaylist!;
  expect(await playlists.updatePlaylist(id, { ...edited, url })).toMatchObject({ success: true });
  expect(await showsAll()).toBe(1);
  for (let refresh = 0; refresh < 2; refresh++) {
    expect(await catalogueRefresh.refreshCatalogueNow()).toBe(true);
    // One that comes too soon is refused, and repeated a minute later.
    expect(await showsAll()).toBeLessThanOrEqual(2);
  }
  const restarted = await restartApp({ ...app, embedded });
  expect(await showsAll(restarted)).toBeLessThanOrEqual(1);
});
