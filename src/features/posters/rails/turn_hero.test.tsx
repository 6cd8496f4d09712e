/*
 * Presses Left and Right on the two buttons of a hero with three titles, and checks which step, if
 * any, reaches `turn`.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { turnHero } from './turn_hero.ts';

it.each([
  ['Watch', 'ArrowRight', 1, null],
  ['My list', 'ArrowRight', 1, 1],
  ['My list', 'ArrowRight', 2, 1],
  ['My list', 'ArrowLeft', 1, null],
  ['Watch', 'ArrowLeft', 1, -1],
  ['Watch', 'ArrowLeft', 0, null], // leads to the rail
])('on "%s", %s at title %i turns by %s', (button, key, index, turned) => {
  const turn = vi.fn();
  render(
    <div onKeyDownCapture={(event) => turnHero(event, { index, count: 3, turn })}>
      <button type="button">Watch</button>
      <button type="button">My list</button>
    </div>,
  );
  // `turnHero` compares the outer button with `document.activeElement`, so the button needs real
  // focus before the key event.
  screen.getByText(button).focus();
  fireEvent.keyDown(screen.getByText(button), { key });
  expect(turn.mock.calls).toEqual(turned === null ? [] : [[turned]]);
});
