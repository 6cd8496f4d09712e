import { ChangeNotifier } from '#core/change_notifier.ts';

/** Remembers the highlighted channel of each category, shared by the list and the guide. */
export class ChannelPositions extends ChangeNotifier {
  readonly #indexes = new Map<string | null, number>();

  /** Clamps the index, because the category may have become shorter. */
  indexIn(categoryId: string | null, count: number) {
    return Math.max(0, Math.min(this.#indexes.get(categoryId) ?? 0, count - 1));
  }

  moveTo(categoryId: string | null, index: number) {
    if (this.#indexes.get(categoryId) === index) return;
    this.#indexes.set(categoryId, index);
    this.notifyListeners();
  }
}
