/*
 * Checks the timing rules of the toast and snack bar stores without rendering anything. Messages
 * go in through the same helper functions that pages use, a fake clock moves on, and `shown` tells
 * what would be visible.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { AppNavigator } from '../navigation/navigator.ts';
import type { ScreenContext } from '../screen_context.ts';
import { SnackBars, showSnackBar, showUndoSnackBar } from './snack_bars.ts';
import { showErrorToast, showInfoToast, Toasts } from './toasts.ts';

beforeEach(() => void vi.useFakeTimers());

const createScreen = (isMounted = true): ScreenContext => ({
  navigator: new AppNavigator(),
  toasts: new Toasts(),
  snackBars: new SnackBars(),
  // Passing false stands for a page that has already left, which the helpers must notice.
  isMounted: () => isMounted,
});

it('shows the newest toast for its whole time', () => {
  const screen = createScreen();
  showInfoToast(screen, 'first');
  vi.advanceTimersByTime(2000);
  showErrorToast(screen, 'second');
  // The second toast came at 2000 ms and lasts 4000, so this stops at 5999, one millisecond before
  // its end. The first would have ended at 3000.
  vi.advanceTimersByTime(3999);
  expect(screen.toasts.shown).toMatchObject({ text: 'second', kind: 'error' });
  vi.advanceTimersByTime(1);
  expect(screen.toasts.shown).toBeNull();
});

it('shows snack bars one after the other; one with a button leaves in time or for the next', () => {
  const screen = createScreen();
  showSnackBar(screen, 'first', { durationMs: 2000 });
  showSnackBar(screen, 'second', { durationMs: 4000 });
  vi.advanceTimersByTime(2000);
  expect(screen.snackBars.shown?.text).toBe('second');
  // Takes the place of "second", although that still had its full 4000 ms to go.
  showUndoSnackBar(screen, 'removed', { onPress: () => {} });
  vi.advanceTimersByTime(4999);
  expect(screen.snackBars.shown?.text).toBe('removed');
  vi.advanceTimersByTime(1);
  expect(screen.snackBars.shown).toBeNull();
  showUndoSnackBar(screen, 'removed', { onPress: () => {} });
  // "next" pushes out the bar with a button, while "last" has to wait because "next" has none.
  showSnackBar(screen, 'next', { durationMs: 2000 });
  showSnackBar(screen, 'last', { durationMs: 2000 });
  expect(screen.snackBars.shown?.text).toBe('next');
  // Has to drop the waiting "last" too, not move on to it.
  screen.snackBars.clear();
  expect(screen.snackBars.shown).toBeNull();
});

it('shows nothing for a screen that is gone', () => {
  const screen = createScreen(false);
  showInfoToast(screen, 'late');
  showSnackBar(screen, 'late', { durationMs: 2000 });
  showUndoSnackBar(screen, 'late', { onPress: () => {} });
  expect([screen.toasts.shown, screen.snackBars.shown]).toEqual([null, null]);
});
