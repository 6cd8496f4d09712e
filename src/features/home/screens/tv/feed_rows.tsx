import { type FocusEvent, type ReactNode, useRef } from 'react';
import { useTvBackHandler } from '#kit/focus/back_handlers.ts';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { focusablesIn, giveFocusInto } from '#kit/focus/focusables.ts';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';

/**
 * The feed on a television. The focused row comes to rest near the top, and Back returns to the first one.
 */
export function FeedRows({
  isActive,
  className,
  children,
}: {
  isActive: boolean;
  className?: string | undefined;
  children: ReactNode;
}) {
  const box = useRef<HTMLDivElement>(null);
  // From the first row, Back leaves the home.
  useTvBackHandler(() => {
    const top = rowOf(focusablesIn(box.current!)[0]);
    return !!top && !top.contains(document.activeElement) && giveFocusInto(top);
  }, isActive);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
    <div ref={box} className={className} onFocus={revealRow}>
      <TvFocusScope>{children}</TvFocusScope>
    </div>
  );
}

const rowOf = (element: Element | undefined) => element?.closest<HTMLElement>('[data-feed-column] > *');

/** Shows the row with the next one below it. */
function revealRow({ target }: FocusEvent<HTMLElement>) {
  const row = rowOf(target);
  if (!row) return;
  const alignment = row.previousElementSibling ? 0.25 : 0;
  // The card starts its own scrolling first, and this replaces the vertical part of it.
  queueMicrotask(() => ensureVisible(row, { alignment, durationMs: 280 }));
}
