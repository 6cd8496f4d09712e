/*
 * Checks that a failed write of the last playlist stays contained: choosing a playlist makes
 * CatalogueStart call a `set` that rejects, and the run stays green only if that rejection is
 * caught.
 */
import { expect, it, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { pause } from '#core/wait_at_most.ts';
import { Failure } from '#platform/contract.ts';
import { CatalogueStart, type CatalogueStartOptions } from './catalogue_start.ts';

class Playlists extends ChangeNotifier {
  activePlaylist: { id: string } | null = null;
  choose(id: string) {
    this.activePlaylist = { id };
    this.notifyListeners();
  }
}

// Vitest reports a rejection that nobody handles.
it('goes on when the device cannot note which playlist was the last', async () => {
  const playlists = new Playlists();
  const set = vi.fn().mockRejectedValue(new Failure('unavailable', 'no such file'));
  const preferences = { getText: () => undefined, set };
  const start = new CatalogueStart({
    playlists,
    preferences,
    userId: () => 'ada',
  } as unknown as CatalogueStartOptions);
  playlists.choose('home');
  // The write is started without being awaited, so its rejection needs a moment to surface before
  // the test ends.
  await pause(0);
  expect(set).toHaveBeenCalledOnce();
  start.dispose();
});
