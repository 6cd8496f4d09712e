import { type FocusEvent, type ReactNode, useRef } from 'react';
import { useTvBackHandler } from '#kit/focus/back_handlers.ts';
import { moveFocus } from '#kit/focus/directional_focus.ts';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { type KeyHandler, TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { giveFocusInto } from '#kit/focus/focusables.ts';
import { directionOf } from '#kit/focus/remote_keys.ts';

/** Moves the focus row by row through the feed. Its rows come and go as they load, so they have no fixed numbers. */
export function FeedRowFocus({
  isActive,
  className,
  children,
}: {
  isActive: boolean;
  className?: string | undefined;
  children: ReactNode;
}) {
  const box = useRef<HTMLDivElement>(null);
  // Back returns to the top first, and leaves the home only from there.
  useTvBackHandler(() => {
    const focused = rowOf(document.activeElement);
    for (const row of box.current!.querySelectorAll('[data-feed-column] > *')) {
      if (row === focused) return false;
      if (enterRow(row)) return true;
    }
    return false;
  }, isActive);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
    <div ref={box} className={className} onFocus={revealRow}>
      <TvKeyHandler onKey={moveBetweenRows}>{children}</TvKeyHandler>
    </div>
  );
}

const rowOf = (element: Element | null) => element?.closest('[data-feed-column] > *');

/** Each row is entered where it was left, rather than at the card that happens to be nearest. */
const enterRow = (row: Element) =>
  row instanceof HTMLElement && giveFocusInto(row.querySelector<HTMLElement>('[data-focus-list]') ?? row);

const moveBetweenRows: KeyHandler = ({ key }) => {
  const direction = directionOf(key);
  const row = rowOf(document.activeElement);
  if (!row || (direction !== 'up' && direction !== 'down')) return false;
  if (moveFocus(direction, row)) return true;
  const side = direction === 'up' ? 'previousElementSibling' : 'nextElementSibling';
  for (let next = row[side]; next; next = next[side]) if (enterRow(next)) return true;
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
