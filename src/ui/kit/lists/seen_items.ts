/**
 * How far a viewer has come in a list. The list reports to it, and `useKeptOrder` reads it: what they have seen stays in
 * its place while more arrives.
 */
export class SeenItems {
  #hasMoved = false;
  #inSight = 0;
  #count = 0;

  /** The number of items up to the last one that was in sight; 0 until the viewer scrolls or moves the focus. */
  get count() {
    return this.#count;
  }

  get hasMoved() {
    return this.#hasMoved;
  }

  readonly show = (_first: number, last: number) => {
    this.#inSight = last + 1;
    this.#update();
  };

  readonly move = () => {
    this.#hasMoved = true;
    this.#update();
  };

  /** For another list, or another order. */
  reset() {
    this.#hasMoved = false;
    this.#count = 0;
  }

  #update() {
    if (this.#hasMoved) this.#count = Math.max(this.#count, this.#inSight);
  }
}
