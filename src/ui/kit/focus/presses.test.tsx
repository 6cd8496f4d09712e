/*
 * Tests how tiles and cards turn key events into presses, long presses and play actions, and in
 * which order Back handlers are asked. The rendering tests go through `show`, which switches to
 * fake timers, then fire keys at a button found by its name and move the clock with `wait`. The
 * mocks are shared by all tests, so their counts are cleared after each.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderWith } from '#app/testing/render_with.tsx';
import { TvBackHandlers } from './back_handlers.ts';
import { PressGuard } from './press_guard.ts';
import { TvFocusCard } from './tv_focus_card.tsx';
import { TvFocusable } from './tv_focusable.tsx';

/**
 * Each call builds a new PressGuard, so a press accepted in one test cannot block the first press
 * of the next.
 */
const services = (isTvDevice = true) => ({
  device: { isTvDevice, performanceTier: 'high' },
  backHandlers: new TvBackHandlers(),
  pressGuard: new PressGuard(),
});
const [onPress, onLongPress, onPlay] = [vi.fn(), vi.fn(), vi.fn()];
afterEach(() => {
  vi.clearAllMocks();
});
async function show(element: ReactNode, isTvDevice?: boolean) {
  const view = await renderWith(element, services(isTvDevice));
  vi.useFakeTimers();
  return view;
}
const button = (name: string) => screen.getByRole('button', { name });
/**
 * Runs the timers inside `act`, so that React applies the state updates they cause before the test
 * goes on.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));

// The limit is 500 ms: at 499 the timer is still pending and the key up counts as a short press,
// at 500 it has already fired.
it.each([
  [499, 1, 0],
  [500, 0, 1],
  [900, 0, 1],
])('a tile held for %i ms is pressed %i times and held %i times', async (heldMs, presses, longPresses) => {
  await show(
    <TvFocusable onActivate={onPress} onLongPress={onLongPress}>
      tile
    </TvFocusable>,
  );
  fireEvent.keyDown(button('tile'), { key: 'Enter' });
  fireEvent.keyDown(button('tile'), { key: 'Enter', repeat: true });
  wait(heldMs);
  fireEvent.keyUp(button('tile'), { key: 'Enter' });
  // A timer that outlived the key up would fire within this second and spoil the counts.
  wait(1000);
  expect([onPress.mock.calls.length, onLongPress.mock.calls.length]).toEqual([presses, longPresses]);
});

it('gives up a long press when the focus goes, and ignores the release of a key pressed elsewhere', async () => {
  await show(
    <>
      <TvFocusable onActivate={onPress} onLongPress={onLongPress}>
        one
      </TvFocusable>
      <TvFocusable onActivate={onPress} onLongPress={onLongPress} onPlay={onPlay}>
        other
      </TvFocusable>
    </>,
  );
  button('one').focus();
  fireEvent.keyDown(button('one'), { key: 'Enter' });
  // The blur releases the held press, which clears its timer. The other tile never saw a key down,
  // so the key up there does nothing either.
  act(() => button('other').focus());
  wait(1000);
  fireEvent.keyUp(button('other'), { key: 'Enter' });
  expect(onPress).not.toHaveBeenCalled();
  expect(onLongPress).not.toHaveBeenCalled();
  // Without `onPlay`, the play key activates the tile.
  fireEvent.keyDown(button('one'), { key: 'MediaPlay' });
  expect(onPress).toHaveBeenCalledOnce();
  fireEvent.keyDown(button('other'), { key: 'MediaPlayPause' });
  expect(onPlay).toHaveBeenCalledOnce();
});

it('drops the second of two presses of cards within 350 ms, and renews the time with accepted ones only', async () => {
  const onJump = vi.fn();
  await show(
    <>
      <TvFocusCard onSelect={onJump} isRepeatable>
        jump
      </TvFocusCard>
      <TvFocusCard onSelect={onPress}>one</TvFocusCard>
      <TvFocusCard onSelect={onPress}>other</TvFocusCard>
    </>,
  );
  const press = (name: string) => fireEvent.keyDown(button(name), { key: ' ' });
  press('one');
  wait(300);
  press('other');
  expect(onPress).toHaveBeenCalledTimes(1);
  // Now 350 ms have passed since the accepted press, which is just enough. Had the dropped one at
  // 300 ms renewed the interval, this press would come only 50 ms into it.
  wait(50);
  press('other');
  expect(onPress).toHaveBeenCalledTimes(2);
  // Repeatable cards skip the guard: all four presses count, though no time passes between them or
  // since the last accepted one.
  for (let time = 0; time < 4; time++) press('jump');
  expect(onJump).toHaveBeenCalledTimes(4);
});

it('a card with a long press acts when the key is let go, or once with the first repeat', async () => {
  await show(
    <TvFocusCard onSelect={onPress} onLongPress={onLongPress} onKey={({ key }) => key === 'x'}>
      card
    </TvFocusCard>,
  );
  const card = button('card');
  fireEvent.keyDown(card, { key: 'Enter' });
  expect(onPress).not.toHaveBeenCalled();
  fireEvent.keyUp(card, { key: 'Enter' });
  expect(onPress).toHaveBeenCalledOnce();

  fireEvent.keyDown(card, { key: 'Enter' });
  // The first repeat ends the held press, so the other four and the key up find nothing to act on.
  for (let i = 0; i < 5; i++) fireEvent.keyDown(card, { key: 'Enter', repeat: true });
  fireEvent.keyUp(card, { key: 'Enter' });
  expect(onLongPress).toHaveBeenCalledOnce();
  expect(onPress).toHaveBeenCalledOnce();
  // fireEvent returns false if the default action was prevented.
  expect(fireEvent.keyDown(card, { key: 'x' })).toBe(false);
  // A key that nobody handles keeps its default action.
  expect(fireEvent.keyDown(card, { key: 'y' })).toBe(true);
});

it('off a television a card is its content and nothing else', async () => {
  const { container } = await show(
    <TvFocusCard onSelect={onPress}>{(focused) => <p>{focused ? 'focused' : 'at rest'}</p>}</TvFocusCard>,
    false,
  );
  expect(container.innerHTML).toBe('<p>at rest</p>');
});

it('asks Back handlers from the newest on, each once', () => {
  const handlers = new TvBackHandlers();
  const called: string[] = [];
  const handler = (name: string, answer: boolean) => () => {
    called.push(name);
    return answer;
  };
  const [page, panel] = [handler('page', true), handler('panel', false)];
  handlers.pushBackHandler(panel);
  handlers.pushBackHandler(page);
  // The panel is pushed twice but asked once, in the place of its newest push. It answers false,
  // so the page is asked next, and its true ends the search.
  handlers.pushBackHandler(panel);
  expect(handlers.handleBack()).toBe(true);
  expect(called).toEqual(['panel', 'page']);
  // One removal is enough, even after two pushes.
  handlers.removeBackHandler(panel);
  handlers.removeBackHandler(page);
  expect(handlers.handleBack()).toBe(false);
  expect(called).toHaveLength(2);
});
