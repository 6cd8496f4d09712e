import { ChangeNotifier } from '#core/change_notifier.ts';

/** Which channel of each category the viewer was at, in the list and in the guide alike. */
export class ChannelPositions extends ChangeNotifier {
  readonly #indexes = new Map<string | null, number>();

  /** Categories can have become shorter. */
  indexIn(categoryId: string | null, count: number) {
    return Math.max(0, Math.min(this.#indexes.get(categoryId) ?? 0, count - 1));
  }

  moveTo(categoryId: string | null, index: number) {
    if (this.#indexes.get(categoryId) === index) return;
    this.#indexes.set(categoryId, index);
    this.notifyListeners();
  }
}
