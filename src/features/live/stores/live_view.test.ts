import { expect, it, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveTvStore } from '#features/catalogue';
import { LiveView } from './live_view.ts';

class Channels extends ChangeNotifier {
  loadGeneration = 0;
  categories = [];
  channels = [];
  loadCategories = vi.fn();
  loadChannels = vi.fn();
  loadFavouriteChannels = vi.fn();
  favouriteChannels = () => [];
  reset() {
    this.loadGeneration++;
    this.notifyListeners();
  }
}

it('loads what is missing, with a playlist only', () => {
  const liveTv = new Channels();
  const playlists = { activePlaylist: null as unknown };
  const view = new LiveView({ liveTv: liveTv as unknown as LiveTvStore, playlists: playlists as never });
  const loads = [liveTv.loadCategories, liveTv.loadChannels, liveTv.loadFavouriteChannels];
  view.loadMissing();
  expect(loads.map((load) => load.mock.calls.length)).toEqual([0, 0, 0]);
  playlists.activePlaylist = {};
  view.loadMissing();
  expect(loads.map((load) => load.mock.calls.length)).toEqual([1, 1, 1]);
});

it('goes back to the list of channels for another playlist', () => {
  const liveTv = new Channels();
  const view = new LiveView({ liveTv: liveTv as unknown as LiveTvStore, playlists: {} as never });
  view.setLiveViewMode('epgGrid');
  liveTv.reset();
  expect(view.viewMode).toBe('channels');
});

it('loads the playlist that another device has switched to while the screen was open', () => {
  vi.useFakeTimers();
  const liveTv = new Channels();
  const playlists = { activePlaylist: {} } as never;
  const view = new LiveView({ liveTv: liveTv as unknown as LiveTvStore, playlists });
  view.loadMissing();
  liveTv.reset();
  vi.advanceTimersByTime(3000);
  expect(liveTv.loadChannels).toHaveBeenCalledTimes(2);
});
