/*
 * Tests `useHold` on a bare element: a long press must not click what lies under the lifted
 * finger, and the keyboard must be able to open the menu repeatedly.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useHold } from './hold.ts';

const Held = ({ onHold }: { onHold: () => void }) => <i {...useHold(onHold)}>held</i>;

it('does not press what a long press has brought under the finger', () => {
  // Has to come before the press, so that the hold timer is a fake one.
  vi.useFakeTimers();
  const press = vi.fn();
  const hold = vi.fn();
  render(
    <>
      <Held onHold={hold} />
      <button type="button" onClick={press}>
        below
      </button>
    </>,
  );
  const below = screen.getByText('below');
  fireEvent.pointerDown(screen.getByText('held'), { button: 0 });
  // Past the 500 ms that a hold takes.
  vi.advanceTimersByTime(600);
  expect(hold).toHaveBeenCalledOnce();
  // The finger lifts over another element, so the held one sees neither event; the click is
  // stopped by a capturing listener on the window.
  fireEvent.pointerUp(below);
  fireEvent.click(below);
  expect(press).not.toHaveBeenCalled();

  // A new touch removes that listener, so this click gets through.
  fireEvent.pointerDown(below);
  fireEvent.click(below);
  expect(press).toHaveBeenCalledOnce();
});

it('opens its menu by keyboard each time', () => {
  const hold = vi.fn();
  render(<Held onHold={hold} />);
  const held = screen.getByText('held');
  // The second round fails unless a key press resets the mark that the first one left.
  for (let time = 0; time < 2; time++) {
    fireEvent.keyDown(held, { key: 'ContextMenu' });
    fireEvent.contextMenu(held);
  }
  expect(hold).toHaveBeenCalledTimes(2);
});
