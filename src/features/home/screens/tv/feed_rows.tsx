import { type FocusEvent, type ReactNode, type RefObject, useEffect, useRef } from 'react';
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
  useFocusOnFirstRow(box);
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

/** Rows can arrive above the one with the focus, which moves up to them until the viewer presses a key. */
function useFocusOnFirstRow(box: RefObject<HTMLDivElement | null>) {
  useEffect(() => {
    const rows = box.current!;
    const observer = new MutationObserver((changes) => {
      if (!changes.some(({ target }) => target instanceof Element && target.matches(COLUMN))) return;
      const focused = rows.contains(document.activeElement) && rowOf(document.activeElement);
      const top = rowOf(focusablesIn(rows)[0]);
      if (focused && top && top !== focused) giveFocusInto(top);
    });
    observer.observe(rows, { childList: true, subtree: true });
    const stop = () => observer.disconnect();
    addEventListener('keydown', stop, { capture: true, once: true });
    return () => {
      stop();
      removeEventListener('keydown', stop, { capture: true });
    };
  }, [box]);
}

const COLUMN = '[data-feed-column]';
const rowOf = (element: Element | null | undefined) => element?.closest<HTMLElement>(`${COLUMN} > *`);

/** Shows the row with the next one below it. */
function revealRow({ target }: FocusEvent<HTMLElement>) {
  const row = rowOf(target);
  if (!row) return;
  const alignment = row.previousElementSibling ? 0.25 : 0;
  // The card starts its own scrolling first, and this replaces the vertical part of it.
  queueMicrotask(() => ensureVisible(row, { alignment, durationMs: 280 }));
}
