import { useState } from 'react';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { useNotifier } from '../use_notifier.ts';
import { giveFocusInto } from './focusables.ts';

/**
 * A handle on the focus of one element: `ref={node.attach}`, `node.requestFocus()`. It tells its listeners when the
 * element, or something inside it, gains or loses the focus.
 */
export class FocusNode extends ChangeNotifier {
  #element: HTMLElement | null = null;
  #hasFocus = false;
  /** Who had the focus when it was asked for too early. */
  #askedFrom: Element | null | undefined;

  get element() {
    return this.#element;
  }

  /** The element or something inside it has it. */
  get hasFocus() {
    return this.#hasFocus;
  }

  get hasPrimaryFocus() {
    return this.#hasFocus && document.activeElement === this.#element;
  }

  /** An element that is not there yet gets it as it comes, unless the focus has moved on in the meantime. */
  requestFocus() {
    if (this.#element) giveFocusInto(this.#element);
    else this.#askedFrom = document.activeElement;
  }

  /** What was asked for too early is not wanted any more. */
  forgetRequest() {
    this.#askedFrom = undefined;
  }

  readonly attach = (element: HTMLElement | null) => {
    if (!element) return;
    this.#element = element;
    const readFocus = ({ type, relatedTarget }: FocusEvent) =>
      this.#show(type === 'focusin' || (relatedTarget instanceof Node && element.contains(relatedTarget)));
    element.addEventListener('focusin', readFocus);
    element.addEventListener('focusout', readFocus);
    this.#show(element.contains(document.activeElement));
    const askedFrom = this.#askedFrom;
    this.#askedFrom = undefined;
    if (askedFrom !== undefined && (!askedFrom?.isConnected || askedFrom === document.activeElement))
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

/** A node of the component's own, or the one that it was given. */
export function useFocusNode(given?: FocusNode) {
  const [own] = useState(() => new FocusNode());
  return given ?? own;
}

export const useHasFocus = (node: FocusNode) => useNotifier(node, (n) => n.hasFocus);
