import { expect, it, onTestFinished, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { FoundReminderChecker, type FoundReminderOptions } from './found_reminder_checker.ts';

class Films extends ChangeNotifier {
  isLoaded = true;
  activePlaylistId = 'home';
  lookupRevision = 1;

  refresh() {
    this.lookupRevision++;
    this.notifyListeners();
  }
}

it('looks for translated names one title at a time, and only in the current list', async () => {
  const events = [1, 2, 3].map((tmdbId) => ({
    id: `${tmdbId}`,
    tmdbId,
    eventType: 'movieRelease',
    metadata: { source: 'reminder' },
  }));
  const ends: (() => void)[] = [];
  const learnNames = vi.fn((_kind: string, _tmdbId: number) => new Promise<void>((end) => ends.push(end)));
  const films = new Films();
  const checker = new FoundReminderChecker({
    calendar: Object.assign(new ChangeNotifier(), { events }),
    films,
    series: new ChangeNotifier(),
    matcher: Object.assign(new ChangeNotifier(), { findCatalogMatch: () => null, learnNames }),
    activePlaylist: () => ({ id: 'home', name: 'Home' }),
  } as unknown as FoundReminderOptions);
  onTestFinished(() => checker.dispose());
  const searched = () => learnNames.mock.calls.map(([, tmdbId]) => tmdbId);

  checker.startCatalogWatch();
  await vi.waitFor(() => expect(searched()).toEqual([1]));
  films.refresh();
  for (const count of [2, 3, 4]) {
    ends.at(-1)!();
    await vi.waitFor(() => expect(searched()).toHaveLength(count));
  }
  expect(searched()).toEqual([1, 1, 2, 3]);
});
