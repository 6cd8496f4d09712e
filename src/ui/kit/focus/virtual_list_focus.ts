import { useState } from 'react';
import { FocusNode } from './focus_node.ts';
import { giveFocus } from './focusables.ts';

/** A list's element, and a way to render an item that is currently virtualised away. */
interface ListView {
  readonly element: HTMLElement;
  showItem?: ((index: number) => void) | undefined;
}

/**
 * Tells the items of a list apart, whatever their order. Where one thing stands twice in a list, as a film in which
 * somebody has two roles, the key names what differs.
 */
export type ItemKey = (index: number) => string;

/**
 * The focus of a list that draws only what is in view, like `ListFocus`. Its items are known by index,
 * because most of them do not exist.
 */
export class VirtualListFocus {
  readonly #nodes = new Map<number, FocusNode>();
  #keyOf: ItemKey | undefined;
  #itemCount = 0;
  /** Of the item that had the focus last, in a list that tells its items apart. */
  #key: string | undefined;
  #hasMoved = false;
  #focused: FocusNode | null = null;
  #awaited: FocusNode | null = null;
  /** May be set before the list mounts. */
  currentIndex: number;
  /** Set by the list. */
  view: ListView | null = null;

  constructor(firstIndex = 0) {
    this.currentIndex = firstIndex;
  }

  readonly nodeAt = (index: number): FocusNode => {
    const known = this.#nodes.get(index);
    if (known) return known;
    const node = new FocusNode();
    node.subscribe(() => {
      if (node.hasFocus) {
        this.#awaited?.forgetRequest();
        this.#awaited = null;
        this.#focused = node;
        this.#moveTo(index);
      } else if (this.#focused === node) this.#focused = null;
    });
    this.#nodes.set(index, node);
    return node;
  };

  /**
   * The list calls it when it is drawn, because its items may have changed places. The last focused one keeps
   * its role.
   */
  follow(itemCount: number, keyOf: ItemKey) {
    if (keyOf === this.#keyOf && itemCount === this.#itemCount) return;
    this.#keyOf = keyOf;
    this.#itemCount = itemCount;
    const index = this.#key === undefined ? -1 : this.#find(this.#key, itemCount, keyOf);
    if (index < 0 || index === this.currentIndex) return;
    this.#hasMoved = true;
    this.currentIndex = index;
  }

  /** Most lists change near the item or not at all, so the search begins at its former place. */
  #find(key: string, itemCount: number, keyOf: ItemKey) {
    const from = this.currentIndex;
    for (let distance = 0; distance <= Math.max(from, itemCount - 1 - from); distance++)
      for (const index of [from - distance, from + distance])
        if (index >= 0 && index < itemCount && keyOf(index) === key) return index;
    return -1;
  }

  /** Tells once that the focused item was drawn in another place. */
  takeMove() {
    const hasMoved = this.#hasMoved && this.hasFocus;
    this.#hasMoved = false;
    return hasMoved;
  }

  #moveTo(index: number) {
    this.currentIndex = index;
    this.#key = this.#keyOf?.(index);
  }

  get hasFocus() {
    return this.#focused !== null;
  }

  /**
   * Whether the item that had the focus last has to stay drawn, so that the focus finds it in another place.
   */
  get isFollowing() {
    return this.#key !== undefined;
  }

  /** True while the list holds the focus for an item that has yet to mount. */
  get isAwaitingItem() {
    return this.#awaited !== null;
  }

  /** The list holds the focus until the item mounts, so that it receives the next key. */
  focusItem(index: number) {
    this.#moveTo(index);
    this.#awaited?.forgetRequest();
    const node = this.nodeAt(index);
    this.#awaited = node.element ? null : node;
    if (this.#awaited && this.view) giveFocus(this.view.element);
    node.requestFocus();
    if (this.#awaited) this.view?.showItem?.(index);
  }

  /** Forwards the focus to an item when the list itself is focused. */
  passFocusOn(itemCount: number) {
    if (!this.#awaited && itemCount) this.focusItem(Math.min(this.currentIndex, itemCount - 1));
  }

  /** Called when the list changes while it holds the focus for an item that may no longer exist. */
  keepFocus(itemCount: number) {
    const element = this.view?.element;
    if (!element || document.activeElement !== element) return;
    if (itemCount) this.focusItem(Math.min(this.currentIndex, itemCount - 1));
    else element.blur();
  }
}

/** A list's focus that lives as long as the page. */
export const useVirtualListFocus = (firstIndex = 0) => useState(() => new VirtualListFocus(firstIndex))[0];
