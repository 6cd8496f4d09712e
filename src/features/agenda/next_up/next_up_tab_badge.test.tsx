import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { HOUR_MS } from '#core/days.ts';
import { NextUpTabBadge } from './next_up_tab_badge.tsx';

class Calendar extends ChangeNotifier {
  events: object[] = [];
  todayEvents = [{}, {}];
  lastUpdatedAt = Date.now();
  refreshIfStale = vi.fn(async () => {});
  show(events: object[]) {
    this.events = events;
    this.notifyListeners();
  }
}

it('says when a match begins and ends while the application is open, and follows the day', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 20), shouldAdvanceTime: true });
  const calendar = new Calendar();
  const match = (matchStatus: string | null) => ({
    eventType: 'match',
    eventDate: +new Date(2026, 4, 1, 21),
    metadata: { matchStatus },
  });
  calendar.events = [match(null)];
  const { container } = await renderWith(<NextUpTabBadge />, { calendar, navigator: new ChangeNotifier() });
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  expect(container.textContent).toBe('2');
  expect(calendar.refreshIfStale).not.toHaveBeenCalled();
  await wait(HOUR_MS + 60_000);
  expect(container.textContent).toBe('LIVE');
  expect(calendar.refreshIfStale).toHaveBeenCalled();
  act(() => calendar.show([match('FT')]));
  expect(container.textContent).toBe('2');
  calendar.refreshIfStale.mockClear();
  await wait(HOUR_MS);
  expect(calendar.refreshIfStale).not.toHaveBeenCalled();
  await wait(2 * HOUR_MS);
  expect(calendar.refreshIfStale).toHaveBeenCalled();
});
