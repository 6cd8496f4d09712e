import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { renderWith } from '../testing/render_with.tsx';
import { TvShellBanners } from './tv_shell_banners.tsx';

const ENDED = { status: 'offline', statusReason: 'subscription_expired' };

class Playlists extends ChangeNotifier {
  activePlaylist = { name: 'New', status: 'online', statusReason: '' };
  error: string | null = null;
  checks = { watch: () => () => {} };
  show(changes: Partial<Pick<Playlists, 'activePlaylist' | 'error'>>) {
    act(() => {
      Object.assign(this, changes);
      this.notifyListeners();
    });
  }
}

it('tells of an expired playlist once, and of each new error for a moment', async () => {
  const playlists = new Playlists();
  await renderWith(<TvShellBanners />, { navigator: new AppNavigator(), playlists });
  vi.useFakeTimers();
  const shown = () => screen.queryAllByRole('status').map(({ textContent }) => textContent);
  const pass = (seconds: number) => act(() => vi.advanceTimersByTime(seconds * 1000));
  expect(shown()).toEqual([]);
  playlists.show({ activePlaylist: { name: 'Mine', ...ENDED } });
  expect(shown()).toEqual([expect.stringContaining('“Mine” has ended')]);

  playlists.show({ error: 'A' });
  expect(shown()).toHaveLength(2);
  pass(6);
  playlists.show({ error: 'A' });
  expect(shown()).toHaveLength(1);
  playlists.show({ error: null });
  playlists.show({ error: 'A' });
  expect(shown()).toHaveLength(2);

  pass(12);
  playlists.show({ activePlaylist: { name: 'Other', ...ENDED } });
  expect(shown()).toEqual([]);
});
