import type { KeyboardEvent } from 'react';
import { focusablesIn } from '#kit/focus/focusables.ts';
import { consume, stepAlong } from '#kit/focus/remote_keys.ts';

interface TurnedHero {
  /** Of the title that is shown. */
  readonly index: number;
  readonly count: number;
  readonly turn: (step: number) => void;
}

/**
 * For the element around a hero's buttons: at their ends, Left and Right show the
 * previous and the next title.
 */
export function turnHero(event: KeyboardEvent<HTMLElement>, { index, count, turn }: TurnedHero) {
  const step = stepAlong('horizontal', event);
  // Left on the first title, or an arrow key that is held down, passes, so that the focus can reach the rail.
  if (!step || event.repeat || count < 2 || (step < 0 && index === 0)) return;
  if (focusablesIn(event.currentTarget).at(step < 0 ? 0 : -1) !== document.activeElement) return;
  turn(step);
  consume(event);
}
