import { beforeEach, expect, it, vi } from 'vitest';
import { CatalogueRefresh } from './catalogue_refresh.ts';
import { PlaylistSetup } from './playlist_setup.ts';

beforeEach(() => void vi.useFakeTimers());

function open({ completeAfter = 0, titlesAfter = 0 }) {
  const getValidationStatus = vi.fn(async () => ({
    success: true as const,
    data: { status: 'VALIDATING', isComplete: getValidationStatus.mock.calls.length > completeAfter },
  }));
  const countTitles = vi.fn(async () => (countTitles.mock.calls.length > titlesAfter ? 9 : 0));
  const loadPlaylists = vi.fn(async () => {});
  const options = { service: { getValidationStatus }, playlists: { loadPlaylists }, countTitles };
  const setup = new PlaylistSetup(options, 'a');
  return { setup, getValidationStatus, countTitles, loadPlaylists };
}

it('goes on only when the backend has come that far', async () => {
  const { setup, loadPlaylists } = open({ completeAfter: 4, titlesAfter: 1 });
  await vi.advanceTimersByTimeAsync(39_000);
  expect(setup.state).toMatchObject({ currentStep: 0, offersSkip: true });
  expect(loadPlaylists).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(3000);
  expect([setup.state.currentStep, loadPlaylists.mock.calls.length]).toEqual([1, 1]);
  await vi.advanceTimersByTimeAsync(7000);
  expect(setup.state).toMatchObject({ currentStep: 3, isReady: true, isFinished: false });
  await vi.advanceTimersByTimeAsync(3000);
  expect(setup.state.isFinished).toBe(true);
});

it('asks nothing more once it was skipped, and ends by itself after five minutes', async () => {
  const skipped = open({ completeAfter: 1000 });
  await vi.advanceTimersByTimeAsync(11_000);
  skipped.setup.finish();
  const waiting = open({ completeAfter: 1000 });
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  expect(skipped.getValidationStatus).toHaveBeenCalledTimes(2);
  expect(waiting.setup.state.isFinished).toBe(true);
});

it('refreshes one list after the other, and none after a failure', async () => {
  let finish = () => {};
  const [first, second] = [vi.fn(() => new Promise<void>((end) => (finish = end))), vi.fn(async () => {})];
  const reloadLists = async () => {
    await first();
    await second();
    return null;
  };
  const refresh = new CatalogueRefresh(reloadLists, async () => {});
  void refresh.refreshCatalogueNow();
  void refresh.refreshCatalogueNow();
  await vi.advanceTimersByTimeAsync(1000);
  expect([first.mock.calls.length, second.mock.calls.length, refresh.state]).toEqual([1, 0, 'refreshing']);
  finish();
  await vi.advanceTimersByTimeAsync(3999);
  expect([second.mock.calls.length, refresh.state]).toEqual([1, 'done']);
  await vi.advanceTimersByTimeAsync(1);
  expect(refresh.state).toBe('idle');

  first.mockRejectedValueOnce(new Error('full'));
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  await refresh.refreshCatalogueNow();
  expect([second.mock.calls.length, refresh.state]).toEqual([1, 'idle']);
});
