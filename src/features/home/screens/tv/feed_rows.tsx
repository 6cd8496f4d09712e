import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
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
  useFocusAmongLateRows(box);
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

/**
 * Rows can arrive above the one with the focus. As long as the viewer has not moved, the focus goes up to the
 * first row; afterwards its own row is scrolled back into view.
 */
function useFocusAmongLateRows(box: RefObject<HTMLDivElement | null>) {
  useEffect(() => {
    const rows = box.current!;
    let hasMoved = false;
    const noticeMove = ({ target, relatedTarget }: FocusEvent) => {
      const last = relatedTarget as Element | null;
      // A list hands the focus on to its card once that is drawn.
      if (rows.contains(last) && rowOf(last) && !last!.contains(target as Element)) hasMoved = true;
    };
    const observer = new MutationObserver((changes) => {
      const focused = rows.contains(document.activeElement) && rowOf(document.activeElement);
      if (!focused || !changes.some(({ target }) => target instanceof Element && target.matches(COLUMN)))
        return;
      const top = rowOf(focusablesIn(rows)[0]);
      if (hasMoved || !top) revealRow({ target: focused });
      else if (top !== focused) {
        giveFocusInto(top);
        hasMoved = false;
      }
    });
    observer.observe(rows, { childList: true, subtree: true });
    rows.addEventListener('focusin', noticeMove);
    return () => {
      observer.disconnect();
      rows.removeEventListener('focusin', noticeMove);
    };
  }, [box]);
}

const COLUMN = '[data-feed-column]';
const rowOf = (element: Element | null | undefined) => element?.closest<HTMLElement>(`${COLUMN} > *`);

/** Shows the row with the next one below it. */
function revealRow({ target }: { target: Element }) {
  const row = rowOf(target);
  if (!row) return;
  const alignment = row.previousElementSibling ? 0.25 : 0;
  // The card starts its own scrolling first, and this replaces the vertical part of it.
  queueMicrotask(() => ensureVisible(row, { alignment, durationMs: 280 }));
}
