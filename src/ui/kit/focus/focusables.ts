import type { Direction } from './remote_keys.ts';

/** Parts of a page that stand side by side. Only Left and Right lead from one to another. */
export const COLUMN = '[data-focus-column]';
const NATIVE = 'a[href], button, input, select, textarea';
const FOCUSABLE = `${NATIVE}, [tabindex]`;

/** Returns the elements that a remote can focus, in document order. */
export const focusablesIn = (area: Element) =>
  [...area.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(isFocusable);

/**
 * Returns the next element before (-1) or after (1) this one that a remote can focus and `accept` allows.
 * It looks only as far as that is, because a page can have thousands of elements.
 */
export function nextFocusable(
  area: Element,
  from: Element,
  step: number,
  accept: (element: HTMLElement) => boolean,
) {
  const elements = document.createTreeWalker(area, NodeFilter.SHOW_ELEMENT);
  elements.currentNode = from;
  const next = () => (step > 0 ? elements.nextNode() : elements.previousNode());
  for (let element = next(); element; element = next())
    if (
      element instanceof HTMLElement &&
      element.matches(FOCUSABLE) &&
      !from.contains(element) &&
      accept(element) &&
      isFocusable(element)
    )
      return element;
  return null;
}

/** `tabindex="-1"` excludes an element. A card counts as one stop, even if it contains buttons. */
const isFocusable = (element: HTMLElement) =>
  element.tabIndex >= 0 && !element.parentElement?.closest('[data-press-target]') && canHoldFocus(element);

/** A row's heading. Up leads from the row to a button in it, and Down passes that. */
export const isPassedBy = (direction: Direction, element: Element) =>
  direction === 'down' && element.closest('[data-focus-upwards]') !== null;

/** True if both are in columns, and not in the same one. */
export function isInOtherColumn(element: Element, focused: Element) {
  const column = element.closest(COLUMN);
  return column !== null && !column.contains(focused) && focused.closest(COLUMN) !== null;
}

/**
 * False for the frames of pages, dialogs and players. A click on a free place focuses them, but the keys are handled
 * further inside.
 */
export const answersKeys = (element: Element) =>
  element instanceof HTMLElement &&
  (element.tabIndex >= 0 || element.matches(`${NATIVE}, [data-focus-rest], [data-focus-list]`));

export const canHoldFocus = (element: Element) =>
  element.isConnected &&
  !element.matches(':disabled') &&
  !element.closest('[inert], [hidden]') &&
  // jsdom does not implement checkVisibility.
  (element.checkVisibility as typeof element.checkVisibility | undefined)?.call(element, {
    visibilityProperty: true,
  }) !== false;

/**
 * Content that appears late must not take the focus back from a viewer who has gone
 * to the rail in the meantime.
 */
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
