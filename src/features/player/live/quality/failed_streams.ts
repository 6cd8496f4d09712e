import { MINUTE_MS } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';

export const REMEMBERED_MS = 10 * MINUTE_MS;
const MOST_REMEMBERED = 500;

/** The streams of channels that have failed lately. They are tried last, so that nobody waits for them twice. */
export class FailedStreams {
  readonly #failedAtMs = new Map<string, number>();

  constructor(private readonly playlistId: () => string | null | undefined) {}

  note(streamId: number) {
    this.forget(streamId);
    this.#failedAtMs.set(this.#keyOf(streamId), performance.now());
    dropOldest(this.#failedAtMs, MOST_REMEMBERED);
  }

  forget(streamId: number) {
    this.#failedAtMs.delete(this.#keyOf(streamId));
  }

  has(streamId: number) {
    const failedAtMs = this.#failedAtMs.get(this.#keyOf(streamId));
    return failedAtMs !== undefined && performance.now() - failedAtMs < REMEMBERED_MS;
  }

  /** All streams of a channel, backups included, in the order in which they are tried: from `firstId` on. */
  inOrder({ streamId, versions, otherStreamIds }: LiveChannel, firstId?: number) {
    const all = [...new Set([...versions.map((version) => version.streamId), streamId, ...otherStreamIds])];
    const at = firstId === undefined ? 0 : Math.max(0, all.indexOf(firstId));
    const round = [...all.slice(at), ...all.slice(0, at)];
    return [...round.filter((id) => !this.has(id)), ...round.filter((id) => this.has(id))];
  }

  /** Other playlists have other streams of the same number. */
  #keyOf(streamId: number) {
    return `${this.playlistId()}|${streamId}`;
  }
}
