import { FocusNode } from './focus_node.ts';
import { focusablesIn, giveFocus } from './focusables.ts';

/** The focus of one list, which `requestFocus()` enters where it was left. */
export class ListFocus extends FocusNode {
  /** Of the item that has the focus, or had it last. */
  currentIndex: number;

  constructor(firstIndex = 0) {
    super();
    this.currentIndex = firstIndex;
  }

  get items() {
    return this.element ? focusablesIn(this.element) : [];
  }

  /** Returns false if the list is empty. */
  focusItem(index = this.currentIndex) {
    const { items } = this;
    const item = items[Math.min(Math.max(0, index), items.length - 1)];
    this.currentIndex = index;
    return !!item && giveFocus(item);
  }

  /** Called when the items change. Returns whether the focused one has another place by now. */
  follow() {
    if (!this.hasFocus) return false;
    const index = this.items.findIndex((item) => item.contains(document.activeElement));
    if (index < 0 || index === this.currentIndex) return false;
    this.currentIndex = index;
    return true;
  }
}
