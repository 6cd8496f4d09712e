import { useState } from 'react';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { useNotifier } from '../use_notifier.ts';
import { giveFocusInto } from './focusables.ts';

/**
 * A handle on one element's focus: `ref={node.attach}`, `node.requestFocus()`. It notifies listeners when the
 * element or a descendant gains or loses the focus.
 */
export class FocusNode extends ChangeNotifier {
  #element: HTMLElement | null = null;
  #hasFocus = false;
  /** The element that was focused when focus was requested before this node was attached. */
  #requestedFrom: Element | null | undefined;

  get element() {
    return this.#element;
  }

  /** True if the element or a descendant is focused. */
  get hasFocus() {
    return this.#hasFocus;
  }

  /**
   * An element that is not mounted yet is focused when it mounts, unless the focus has moved in the meantime.
   * Returns whether the focus is there now.
   */
  requestFocus() {
    if (this.#element) return giveFocusInto(this.#element);
    this.#requestedFrom = document.activeElement;
    return false;
  }

  /** Cancels a pending focus request. */
  forgetRequest() {
    this.#requestedFrom = undefined;
  }

  readonly attach = (element: HTMLElement | null) => {
    if (!element) return;
    this.#element = element;
    const readFocus = ({ type, relatedTarget }: FocusEvent) =>
      this.#show(type === 'focusin' || (relatedTarget instanceof Node && element.contains(relatedTarget)));
    element.addEventListener('focusin', readFocus);
    element.addEventListener('focusout', readFocus);
    this.#show(element.contains(document.activeElement));
    const requestedFrom = this.#requestedFrom;
    this.#requestedFrom = undefined;
    if (
      requestedFrom !== undefined &&
      (!requestedFrom?.isConnected || requestedFrom === document.activeElement)
    )
      giveFocusInto(element);
    return () => {
      element.removeEventListener('focusin', readFocus);
      element.removeEventListener('focusout', readFocus);
      if (this.#element !== element) return;
      this.#element = null;
      this.#show(false);
    };
  };

  #show(hasFocus: boolean) {
    if (hasFocus === this.#hasFocus) return;
    this.#hasFocus = hasFocus;
    this.notifyListeners();
  }
}

/** Returns the given node, or one owned by the component. */
export function useFocusNode(given?: FocusNode) {
  const [own] = useState(() => new FocusNode());
  return given ?? own;
}

export const useHasFocus = (node: FocusNode) => useNotifier(node, (n) => n.hasFocus);
