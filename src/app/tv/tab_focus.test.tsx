import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useTabFocus } from './tab_focus.ts';

function Shell({ isLoaded, hasSections = false }: { isLoaded: boolean; hasSections?: boolean }) {
  const openRail = () => screen.getByText('Home').focus();
  const { page } = useTabFocus({ selected: 'home', choice: 0, isRailActive: false, openRail });
  return (
    <>
      <button type="button">Home</button>
      <button type="button">Films</button>
      <div ref={page}>
        {hasSections && <button type="button">Account</button>}
        {isLoaded && <button type="button">Watch</button>}
        <i tabIndex={-1} data-focus-rest data-testid="rest" />
      </div>
    </>
  );
}

it.each([
  ['returns the focus from the rail once a slow page has content', false, 'Watch'],
  ['leaves the focus with a viewer who has moved on meanwhile', true, 'Films'],
])('%s', async (_, hasMoved, expected) => {
  vi.useFakeTimers();
  const { rerender } = render(<Shell isLoaded={false} />);
  act(() => vi.advanceTimersByTime(8000));
  expect(document.activeElement?.textContent).toBe('Home');
  if (hasMoved) {
    vi.advanceTimersByTime(100);
    fireEvent.keyDown(document.activeElement!, { key: 'ArrowDown' });
    screen.getByText('Films').focus();
  }
  rerender(<Shell isLoaded />);
  await act(() => Promise.resolve());
  expect(document.activeElement?.textContent).toBe(expected);
});

it('leaves the focus with a part of the page that is still loading', () => {
  vi.useFakeTimers();
  render(<Shell isLoaded={false} hasSections />);
  screen.getByTestId('rest').focus();
  act(() => vi.advanceTimersByTime(8000));
  expect(document.activeElement).toBe(screen.getByTestId('rest'));
});
