import { FocusNode } from './focus_node.ts';
import { focusablesIn, giveFocus } from './focusables.ts';

/** The focus of one list, which `requestFocus()` enters where it was left. */
export class ListFocus extends FocusNode {
  /** The index counts while this item does not exist. */
  #item: HTMLElement | undefined;
  #index: number;

  constructor(firstIndex = 0) {
    super();
    this.#index = firstIndex;
  }

  get items() {
    return this.element ? focusablesIn(this.element) : [];
  }

  /** Of the item that has the focus, or had it last, wherever it is in the list by now. */
  get currentIndex() {
    const index = this.#item ? this.items.indexOf(this.#item) : -1;
    return index < 0 ? this.#index : index;
  }
  set currentIndex(index) {
    this.#index = index;
    this.#item = this.items[index];
  }

  /** Returns false if the list is empty. */
  focusItem(index = this.currentIndex) {
    const { items } = this;
    const item = items[Math.min(Math.max(0, index), items.length - 1)];
    this.currentIndex = index;
    return !!item && giveFocus(item);
  }
}
