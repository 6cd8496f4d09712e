/*
 * Checks that the banner depends on the reason as well as the status: an offline playlist shows it
 * for an expired subscription but not for a timeout.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '../testing/render_signed_in.tsx';
import { ExpiredPlaylistBannerSlot } from './expired_playlist_banner_slot.tsx';

it.each([
  ['offline', 'subscription_expired', 1],
  ['offline', 'timeout', 0],
  ['online', null, 0],
] as const)('of a playlist that is %s (%s) it shows %d banner', async (status, statusReason, count) => {
  await renderSignedIn(<ExpiredPlaylistBannerSlot />, {
    prepare: async ({ playlists }) => {
      const playlist = { ...playlists.activePlaylist!, status, statusReason };
      // The getter is replaced after sign-in but before rendering, so the first render already
      // sees the altered playlist.
      vi.spyOn(playlists, 'activePlaylist', 'get').mockReturnValue(playlist);
    },
  });
  expect(screen.queryAllByText('Your provider refuses this account')).toHaveLength(count);
});
