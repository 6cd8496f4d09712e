const FOCUSABLE = 'a[href], button, input, select, textarea, [tabindex]';

/**
 * Returns the elements that a remote can focus, in document order. `tabindex="-1"` excludes an element. A card counts
 * as one stop, even if it contains buttons.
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
  // jsdom does not implement checkVisibility.
  (element.checkVisibility as typeof element.checkVisibility | undefined)?.call(element, {
    visibilityProperty: true,
  }) !== false;

/** Content that appears late must not take the focus back from a viewer who has gone to the rail in the meantime. */
export const isFocusInNavigation = () => !!document.activeElement?.closest('nav');

/** Focuses without scrolling. The caller scrolls if needed. */
export function giveFocus(element: HTMLElement) {
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}

/** Focuses the element, or else its first focusable descendant. */
export function giveFocusInto(element: HTMLElement) {
  const before = document.activeElement;
  // Browsers also focus plain scroll containers, which handle no keys.
  if (element.matches(FOCUSABLE) && giveFocus(element)) return true;
  const { activeElement } = document;
  // A list immediately forwards the focus to its last focused item.
  if (activeElement !== before && element.contains(activeElement)) return true;
  return focusablesIn(element).some((item) => {
    const list = item.closest<HTMLElement>('[data-focus-list]');
    if (!list || list === element || !element.contains(list)) return giveFocus(item);
    giveFocus(list);
    return list.contains(document.activeElement);
  });
}
