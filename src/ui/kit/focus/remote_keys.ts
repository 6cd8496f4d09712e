import type { KeyboardEvent } from 'react';

const OK_KEYS: ReadonlySet<string> = new Set(['Select', 'Enter', 'GamepadA']);
const PLAY_KEYS: ReadonlySet<string> = new Set(['MediaPlayPause', 'MediaPlay']);
const BACK_KEYS: ReadonlySet<string> = new Set(['GoBack', 'BrowserBack', 'Escape']);

export const isOkKey = (key: string) => OK_KEYS.has(key);
/** OK of a remote, or the space bar of those who type. */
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

/** 1 for the arrow that goes on along this axis as the text runs, -1 for the one that goes back, 0 for other keys. */
export function stepAlong(axis: Axis, { key, currentTarget }: Pick<KeyboardEvent, 'key' | 'currentTarget'>) {
  if (axis === 'vertical') return key === 'ArrowDown' ? 1 : key === 'ArrowUp' ? -1 : 0;
  const [on, back] = isRightToLeft(currentTarget) ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft'];
  return key === on ? 1 : key === back ? -1 : 0;
}

export const isRightToLeft = (element: Element) => element.closest('[dir]')?.getAttribute('dir') === 'rtl';

/** The key has had its effect: neither the handlers further out nor the browser see it. */
export function consume(event: Pick<KeyboardEvent, 'preventDefault' | 'stopPropagation'>) {
  event.preventDefault();
  event.stopPropagation();
}
