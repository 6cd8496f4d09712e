/*
 * Replaces the clock and the channel to the host, then reads from the root element whether the
 * pointer is hidden.
 */
import { expect, it, vi } from 'vitest';
import { hidePointer } from './hidden_pointer.ts';

it('shows a pointer only while a mouse moves it, and not when the host nudges it', () => {
  vi.useFakeTimers();
  const nudge = vi.fn(async () => {});
  hidePointer({ channel: () => ({ invoke: nudge, handle() {} }) });
  expect(nudge).toHaveBeenCalled();
  const isHidden = () => document.documentElement.matches('[data-hides-pointer]');
  const move = (movementX: number) =>
    dispatchEvent(Object.assign(new Event('pointermove'), { pointerType: 'mouse', movementX, movementY: 0 }));
  move(0);
  expect(isHidden()).toBe(true);
  move(1);
  vi.advanceTimersByTime(2000);
  // Restarts the 3000 ms, so 2000 ms later the pointer still shows, although 4000 have passed
  // since the first move.
  move(-1);
  vi.advanceTimersByTime(2000);
  expect(isHidden()).toBe(false);
  vi.advanceTimersByTime(1000);
  expect(isHidden()).toBe(true);
});
