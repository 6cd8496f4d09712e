const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex]';

/**
 * What a remote can go to, in the order of the document. `tabindex="-1"` keeps an element out; a card is one stop,
 * whatever can be touched in it.
 */
export function focusablesIn(area: Element): HTMLElement[] {
  return [...area.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) =>
      element.tabIndex >= 0 &&
      !element.parentElement?.closest('[data-press-target]') &&
      canHoldFocus(element),
  );
}

export const canHoldFocus = (element: Element) =>
  element.isConnected &&
  !element.matches(':disabled') &&
  !element.closest('[inert], [hidden]') &&
  // jsdom draws nothing and does not know
  (element.checkVisibility as typeof element.checkVisibility | undefined)?.call(element, {
    visibilityProperty: true,
  }) !== false;

/** Who gives the focus this way sees to the scrolling. */
export function giveFocus(element: HTMLElement) {
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/** The element itself, or else the first one inside it that takes the focus. */
export function giveFocusInto(element: HTMLElement) {
  const before = document.activeElement;
  // Browsers also give it to what merely scrolls, where no key would be heard.
  if (element.matches(FOCUSABLE) && giveFocus(element)) return true;
  const { activeElement } = document;
  // A list hands it on at once, to the item that had it last.
  if (activeElement !== before && element.contains(activeElement)) return true;
  return focusablesIn(element).some(giveFocus);
}
