/*
 * Signs in with a demo portal and waits until the backend both counts its films and has been asked
 * for the newest titles. It then deletes the portal, adds it anew, and finally changes its
 * address, waiting for the same two signs after each step. The steps build on each other: the
 * update needs the portal that was added again.
 */
import { expect, it, vi } from 'vitest';
import { demoPlaylist } from '#local-services/testing.ts';
import { openDemoAccount, renderSignedIn } from './testing/render_signed_in.tsx';

it('tells the backend again what a portal lists when it was added anew or has another address', async () => {
  const account = await openDemoAccount({ demo: { type: 'MAC_PORTAL' } });
  const strike = vi.spyOn(account.weather, 'strike');
  const { services, call } = await renderSignedIn(null, { account });
  const isTold = async () => {
    await vi.waitFor(async () => {
      const [playlist] = (await call('GET /playlists')).data.playlists;
      expect(playlist.movieCount).toBeGreaterThan(0);
      expect(strike.mock.calls.some(([, path]) => path.includes('/newest-titles'))).toBe(true);
    });
    // Without this, the requests of the former step would satisfy the next wait at once.
    strike.mockClear();
    // No viewer is as quick as this test.
    services.playlistHealth.resetPlaylistHealthThrottle();
  };
  await isTold();

  const { playlistSwitcher, playlistAdder, playlists } = services;
  const { url, macAddress = '' } = demoPlaylist(account.embedded.settings.KORVELLO_DEMO_ADDRESS, {
    type: 'MAC_PORTAL',
  });
  // Read before the deletion, as the portal added anew must get the same id.
  const { id } = playlists.activePlaylist!;
  await playlistSwitcher.deletePlaylist(id);
  const draft = { type: 'macPortal', name: 'Home', link: url, macAddress } as const;
  expect(await playlistAdder.add({ ...draft, username: '', password: '' })).toMatchObject({ kind: 'added' });
  await isTold();
  expect(playlists.activePlaylist!.id).toBe(id);

  const address = { type: 'macPortal', name: 'Home', url: `${url}index.html`, macAddress } as const;
  expect(await playlists.updatePlaylist(id, address)).toMatchObject({ success: true });
  await isTold();
});
