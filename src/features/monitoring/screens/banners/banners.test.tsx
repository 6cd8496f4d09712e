/*
 * Renders the whole set of banners on a simulated television and changes the state they read, then
 * looks at what is on screen. One `Flags` object plays provider health, reachability, playlists,
 * playback and the outage, so a single `set` reaches all their subscribers together.
 */
import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { ReachabilityBanners } from './reachability_banners.tsx';

/** Stands in for every notifier that the banners read. */
class Flags extends ChangeNotifier {
  providerUnreachable = false;
  backendUnreachable = false;
  vpnDetected = false;
  degraded = false;
  isPlaying = false;
  /**
   * Being empty, the list makes the backend banner show its steps unfolded, which the lookup of
   * list items below depends on.
   */
  playlists = [];
  detectVpn = async () => this.vpnDetected;
  clearBackendAlert = vi.fn();

  /**
   * Await this. The async `act` lets the promise of `detectVpn` settle and its result render
   * before the test goes on. The fields change before listeners are told, because selectors read
   * them at that moment.
   */
  set(changes: Partial<Flags>) {
    return act(async () => {
      Object.assign(this, changes);
      this.notifyListeners();
    });
  }
}

async function renderOnTelevision() {
  const flags = new Flags();
  const services = {
    providerHealth: flags,
    reachability: flags,
    playlists: flags,
    playback: flags,
    session: { outage: flags },
  };
  await renderWith(<ReachabilityBanners />, { ...services, device: { isTvDevice: true } });
  return flags;
}

it('warns of an unreachable provider once per run, and points at a VPN', async () => {
  const flags = await renderOnTelevision();
  await flags.set({ providerUnreachable: true, vpnDetected: true });
  screen.getByText(/A VPN is active/);
  await flags.set({ providerUnreachable: false });
  // The second failure must stay silent. The wait covers the exit animation, during which the old
  // alert is still in the document.
  await flags.set({ providerUnreachable: true });
  await vi.waitFor(() => expect(screen.queryByRole('alert')).toBeNull());
});

it('puts the VPN step first when one is active, and leaves a television after 30 s', async () => {
  const flags = await renderOnTelevision();
  // The clock has to be replaced before `set` makes the banner appear, since that starts the
  // timer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await flags.set({ backendUnreachable: true, vpnDetected: true });
  expect(screen.getAllByRole('listitem')[0]?.textContent).toContain('VPN');
  expect(screen.queryByRole('button')).toBeNull();
  vi.advanceTimersByTime(30_000);
  expect(flags.clearBackendAlert).toHaveBeenCalledOnce();
});

it('makes the pages smaller while the accounts are away, but not a player', async () => {
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(40);
  const room = () => document.documentElement.style.getPropertyValue('--notice-height');
  const flags = await renderOnTelevision();
  await flags.set({ degraded: true });
  screen.getByText('The account service is having trouble');
  expect(room()).toBe('40px');
  await flags.set({ isPlaying: true });
  // Playback changes the key of the notice, so the old element is unmounted and its ref cleanup
  // removes the property.
  expect(room()).toBe('');
  await flags.set({ isPlaying: false, degraded: false });
  expect([room(), screen.queryByRole('alert')]).toEqual(['', null]);
});
