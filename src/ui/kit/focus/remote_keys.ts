import type { KeyboardEvent } from 'react';

const OK_KEYS: ReadonlySet<string> = new Set(['Select', 'Enter', 'GamepadA']);
const PLAY_KEYS: ReadonlySet<string> = new Set(['MediaPlayPause', 'MediaPlay']);
const BACK_KEYS: ReadonlySet<string> = new Set(['GoBack', 'BrowserBack', 'Escape']);

export const isOkKey = (key: string) => OK_KEYS.has(key);
/** The remote's OK key, or the space bar. */
export const isTvActivateKey = (key: string) => isOkKey(key) || key === ' ';
export const isPlayKey = (key: string) => PLAY_KEYS.has(key);
export const isSearchKey = (key: string) => key === 'BrowserSearch';
export const isBackKey = (key: string) => BACK_KEYS.has(key);

export type Direction = 'up' | 'right' | 'down' | 'left';
const ARROWS: Record<string, Direction> = {
  ArrowUp: 'up',
  ArrowRight: 'right',
  ArrowDown: 'down',
  ArrowLeft: 'left',
};
export const directionOf = (key: string): Direction | null => ARROWS[key] ?? null;

export type Axis = 'horizontal' | 'vertical';

/**
 * Returns 1 for the arrow that moves forward along the axis in reading direction, -1 for
 * backward, and 0 for other keys.
 */
export function stepAlong(axis: Axis, { key, currentTarget }: Pick<KeyboardEvent, 'key' | 'currentTarget'>) {
  if (axis === 'vertical') return key === 'ArrowDown' ? 1 : key === 'ArrowUp' ? -1 : 0;
  const [on, back] = isRightToLeft(currentTarget) ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft'];
  return key === on ? 1 : key === back ? -1 : 0;
}

export const isRightToLeft = (element: Element) => element.closest('[dir]')?.getAttribute('dir') === 'rtl';

/** Stops a handled key from reaching outer handlers and the browser. */
export function consume(event: Pick<KeyboardEvent, 'preventDefault' | 'stopPropagation'>) {
  event.preventDefault();
  event.stopPropagation();
}
