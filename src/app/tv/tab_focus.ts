import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { canHoldFocus, focusablesIn, giveFocus } from '#kit/focus/focusables.ts';
import { useHardwareKeys } from '#kit/focus/hardware_keys.ts';
import type { TvTabName } from './tv_tabs.ts';

/** A page that is still empty after this long leaves the focus to the rail until its content arrives. */
const EMPTY_PAGE_MS = 8000;
/** For this long after a tab is chosen, only a key press may move the focus to the rail. */
const STRAY_MS = 2000;

interface TabFocusParts {
  selected: TvTabName;
  /** Increases each time a tab is chosen, even the one already shown. */
  choice: number;
  isRailActive: boolean;
  openRail: () => void;
}

/** Restores the focus of the chosen page and keeps it from slipping to the rail. */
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
    const focused = document.activeElement;
    if (!page.current || !isRest(focused) || !page.current.contains(focused)) return null;
    // Only a part of the page is still loading, such as the panel of the settings that a link has opened.
    if (focusablesIn(page.current).length > 0) return null;
    openRail();
    const leftAt = performance.now();
    const observer = new MutationObserver(() => {
      const hasViewerMoved = keyAt.current > leftAt;
      if (!hasViewerMoved && !focusablesIn(page.current!).length) return;
      observer.disconnect();
      if (!hasViewerMoved) focusPage();
    });
    observer.observe(page.current, { childList: true, subtree: true });
    return observer;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each choice moves the focus, also one of the same tab
  useLayoutEffect(() => {
    chosenAt.current = performance.now();
    focusPage();
    let observer: MutationObserver | null = null;
    const timer = setTimeout(() => {
      observer = leaveEmptyPage();
    }, EMPTY_PAGE_MS);
    return () => {
      clearTimeout(timer);
      observer?.disconnect();
    };
  }, [choice]);

  return {
    /** The element of the visible page. */
    page,
    remember(element: HTMLElement) {
      if (!isRest(element)) remembered.current.set(selected, element);
    },
    /** Hiding a page can move the focus to the rail although the viewer did not go there. */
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
        // This placeholder holds the focus while the content is loading.
        [...page.querySelectorAll<HTMLElement>('[data-focus-rest]')].at(-1));
  if (wanted) giveFocus(wanted);
}

const isRest = (element: Element | null) =>
  element instanceof HTMLElement && element.dataset.focusRest !== undefined;
