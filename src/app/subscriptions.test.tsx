/*
 * Puts one playlist into different states and compares what is made of it: the state of its
 * subscription, its text in the selector, the colour of its light and the banners. The selector
 * and the banners of both layouts are mounted together, so one change reaches them all.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { DAY_MS } from '#core/days.ts';
import { lightOf, type Playlist, showPlaylistSelector, subscriptionOf } from '#features/playlists';
import { useScreen } from '#kit/screen_context.ts';
import { renderSignedIn } from './testing/render_signed_in.tsx';
import { ExpiredPlaylistBannerSlot } from './touch/expired_playlist_banner_slot.tsx';
import { TvShellBanners } from './tv/tv_shell_banners.tsx';

function Screens() {
  const context = useScreen();
  return (
    <>
      <ExpiredPlaylistBannerSlot />
      <TvShellBanners />
      <button type="button" onClick={() => void showPlaylistSelector(context)}>
        Open
      </button>
    </>
  );
}

it('says the same of a subscription in the list, by its light and in the banners of both layouts', async () => {
  const { services } = await renderSignedIn(<Screens />);
  const { playlists } = services;
  const known = playlists.activePlaylist!;
  fireEvent.click(screen.getByText('Open'));
  await screen.findByRole('radio');
  const found = (status: Playlist['status'], statusReason: string | null, days: number | null) => {
    // Days count from now: -10 gives a date ten days past, and null leaves the playlist without
    // one.
    const expirationDate = days === null ? null : new Date(Date.now() + days * DAY_MS).toISOString();
    const playlist = { ...known, status, statusReason, expirationDate };
    vi.spyOn(playlists, 'activePlaylist', 'get').mockReturnValue(playlist);
    vi.spyOn(playlists, 'playlists', 'get').mockReturnValue([playlist]);
    // The getters are replaced from outside the store, so its listeners must be told by hand.
    // `act` lets React draw before the texts are read.
    act(() => (playlists as unknown as { notifyListeners(): void }).notifyListeners());
    const [, colour] = /--(good|error)-colour/.exec(lightOf(playlist, services).colour) ?? [];
    return [
      subscriptionOf(playlist),
      screen.getByRole('radio').textContent.slice(known.name.length),
      colour,
      screen.queryAllByText('Your provider refuses this account').length,
      screen.queryAllByText(/^Your subscription for .* has ended$/).length,
    ];
  };
  expect(found('online', null, 10)).toEqual(['runs', 'Online · Xtream', 'good', 0, 0]);
  // A past date alone does not end a playlist that is still online: its light stays good and
  // neither banner text appears.
  expect(found('online', null, -10)).toEqual(['over', 'Expired · Online · Xtream', 'good', 0, 0]);
  expect(found('online', 'subscription_expired', null)).toEqual(found('online', null, -10));
  expect(found('warning', null, -10).slice(0, 2)).toEqual(['over', 'Expired · Unstable · Xtream']);
  // The same reason gives 'ended' once the playlist is offline, and each banner text is found
  // exactly once.
  expect(found('offline', 'subscription_expired', null)).toEqual([
    'ended',
    'Subscription ended · Xtream',
    'error',
    1,
    1,
  ]);
});
