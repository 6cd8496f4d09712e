import { ChangeNotifier } from '#core/change_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';

type Channel = Pick<LiveChannel, 'streamId'>;
interface Place {
  readonly streamId: number;
  /** Where the channel was last. */
  index: number;
}

/** Remembers the highlighted channel of each category, shared by the list and the guide. */
export class ChannelPositions extends ChangeNotifier {
  readonly #places = new Map<string | null, Place>();

  /** Follows the channel when the list changes. If it has gone, the one in its place is highlighted. */
  indexIn(categoryId: string | null, channels: readonly Channel[]) {
    const place = this.#places.get(categoryId);
    if (!place) return 0;
    const { streamId, index } = place;
    if (channels[index]?.streamId === streamId) return index;
    const found = channels.findIndex((channel) => channel.streamId === streamId);
    if (found < 0) return Math.max(0, Math.min(index, channels.length - 1));
    place.index = found;
    return found;
  }

  moveTo(categoryId: string | null, index: number, { streamId }: Channel) {
    const place = this.#places.get(categoryId);
    if (place?.index === index && place.streamId === streamId) return;
    this.#places.set(categoryId, { streamId, index });
    this.notifyListeners();
  }
}
