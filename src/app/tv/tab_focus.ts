import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { canHoldFocus, focusablesIn, giveFocus } from '#kit/focus/focusables.ts';
import { useHardwareKeys } from '#kit/focus/hardware_keys.ts';
import type { TvTabName } from './tv_tabs.ts';

/** A page that has offered nothing by then gives the focus back to the rail. */
const EMPTY_PAGE_MS = 8000;
/** So long after a choice the rail may get the focus only by a key. */
const STRAY_MS = 2000;

interface TabFocusParts {
  selected: TvTabName;
  /** Counts the choices, also those of the tab that is shown already. */
  choice: number;
  isRailActive: boolean;
  openRail: () => void;
}

/** Gives the focus to the page that was chosen, where it was last, and keeps it from getting lost to the rail. */
export function useTabFocus({ selected, choice, isRailActive, openRail }: TabFocusParts) {
  const page = useRef<HTMLDivElement>(null);
  const remembered = useRef(new Map<TvTabName, HTMLElement>());
  const chosenAt = useRef(0);
  const keyAt = useRef(0);
  useHardwareKeys(() => {
    keyAt.current = performance.now();
  });

  const focusPage = useEffectEvent(() => {
    if (page.current) giveFocusToPage(page.current, remembered.current.get(selected));
  });
  const leaveEmptyPage = useEffectEvent(() => {
    if (page.current && isRest(document.activeElement) && page.current.contains(document.activeElement))
      openRail();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice moves the focus, also one of the same tab
  useLayoutEffect(() => {
    chosenAt.current = performance.now();
    focusPage();
    const timer = setTimeout(() => leaveEmptyPage(), EMPTY_PAGE_MS);
    return () => clearTimeout(timer);
  }, [choice]);

  return {
    /** Of the page that is shown. */
    page,
    remember(element: HTMLElement) {
      if (!isRest(element)) remembered.current.set(selected, element);
    },
    /** A page that is being hidden can lose the focus to the rail, where nobody wanted to go. */
    handleRailFocus(railHasFocus: boolean) {
      if (!railHasFocus || isRailActive) return;
      const isStray = performance.now() - chosenAt.current <= STRAY_MS && keyAt.current <= chosenAt.current;
      if (isStray)
        queueMicrotask(() => page.current && giveFocusToPage(page.current, remembered.current.get(selected)));
      else openRail();
    },
  };
}

function giveFocusToPage(page: HTMLElement, last: HTMLElement | undefined) {
  const focused = document.activeElement;
  if (page.contains(focused) && !isRest(focused)) return;
  const wanted =
    last && page.contains(last) && canHoldFocus(last)
      ? last
      : ([...page.querySelectorAll<HTMLElement>('[data-autofocus]')].find(canHoldFocus) ??
        focusablesIn(page)[0] ??
        // It holds the focus for what is still loading.
        [...page.querySelectorAll<HTMLElement>('[data-focus-rest]')].at(-1));
  if (wanted) giveFocus(wanted);
}

const isRest = (element: Element | null) =>
  element instanceof HTMLElement && element.dataset.focusRest !== undefined;
