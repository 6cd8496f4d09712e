import type { FocusEvent, ReactNode } from 'react';
import { moveFocus } from '#kit/focus/directional_focus.ts';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { type KeyHandler, TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { giveFocusInto } from '#kit/focus/focusables.ts';
import { directionOf } from '#kit/focus/remote_keys.ts';

/** Moves the focus row by row through the feed. Its rows come and go as they load, so they have no fixed numbers. */
export const FeedRowFocus = ({
  className,
  children,
}: {
  className?: string | undefined;
  children: ReactNode;
}) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
  <div className={className} onFocus={revealRow}>
    <TvKeyHandler onKey={moveBetweenRows}>{children}</TvKeyHandler>
  </div>
);

const rowOf = (element: Element | null) => element?.closest('[data-feed-column] > *');

/** Each row is entered where it was left, rather than at the card that happens to be nearest. */
const moveBetweenRows: KeyHandler = ({ key }) => {
  const direction = directionOf(key);
  const row = rowOf(document.activeElement);
  if (!row || (direction !== 'up' && direction !== 'down')) return false;
  if (moveFocus(direction, row)) return true;
  const side = direction === 'up' ? 'previousElementSibling' : 'nextElementSibling';
  for (let next = row[side]; next instanceof HTMLElement; next = next[side])
    if (giveFocusInto(next.querySelector<HTMLElement>('[data-focus-list]') ?? next)) return true;
  return false;
};

/** The focused row comes to rest near the top, with the next one showing below it. */
function revealRow({ target }: FocusEvent<HTMLElement>) {
  const row = rowOf(target);
  if (!row) return;
  const alignment = row.previousElementSibling ? 0.25 : 0;
  // The card starts its own scrolling first, and this replaces the vertical part of it.
  queueMicrotask(() => ensureVisible(row, { alignment, durationMs: 280 }));
}
