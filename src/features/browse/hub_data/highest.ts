/** Collects the items with the highest scores. Of equal ones, the first stays in front. */
export class Highest<Item> {
  #found: { readonly item: Item; readonly score: number }[] = [];
  #least = Number.NEGATIVE_INFINITY;

  constructor(private readonly most: number) {}

  /** Whether an item with that score can be among them. */
  admits(score: number) {
    return score > this.#least;
  }

  add(item: Item, score: number) {
    // Sorting now and then is quicker than keeping a growing list in order.
    if (this.admits(score) && this.#found.push({ item, score }) >= 4 * this.most) this.#keepHighest();
  }

  /** The highest first. */
  get items() {
    this.#keepHighest();
    return this.#found.map(({ item }) => item);
  }

  #keepHighest() {
    this.#found.sort((a, b) => b.score - a.score);
    if (this.#found.length < this.most) return;
    this.#found.length = this.most;
    this.#least = this.#found.at(-1)!.score;
  }
}
