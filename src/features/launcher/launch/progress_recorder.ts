import type { QueuedEpisode, WatchProgressItem, WatchProgressProvider } from '#features/library';

/** The provider saves nothing before this position, so the old entry must stay until then. */
const SAVED_FROM_MS = 30_000;

export type ProgressRecord = Omit<WatchProgressItem, 'updatedAt'>;

/** Saves the progress of one launch, and keeps one entry per film or episode when its stream id changes. */
export class ProgressRecorder {
  #previous: ProgressRecord | null = null;
  #saves: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly watchProgress: WatchProgressProvider,
    private readonly playlistId: string | null,
    private readonly isSameViewer: () => boolean,
    private readonly isActivePlaylist: () => boolean,
  ) {}

  /** Names the entry of what plays now. It is removed once the same title has been saved under another id. */
  continueFrom(entry: ProgressRecord | null) {
    this.#previous = entry;
  }

  save(record: ProgressRecord, upcoming?: readonly QueuedEpisode[] | null) {
    if (!this.isSameViewer() || record.positionMs < SAVED_FROM_MS) return;
    if (!this.isActivePlaylist()) {
      this.#saves = this.watchProgress.saveProgressElsewhere(record, this.playlistId, upcoming);
      return;
    }
    const previous = this.#previous;
    this.#previous = record;
    const saved = this.watchProgress.saveProgress(record, this.playlistId, upcoming).then(async () => {
      if (previous && previous.streamId !== record.streamId) await this.#remove(previous);
    });
    this.#saves = Promise.all([this.#saves, saved]);
  }

  /** Resolves when every save so far has been sent. */
  async settled() {
    await this.#saves;
  }

  async #remove(old: ProgressRecord) {
    if (!this.isSameViewer() || !this.isActivePlaylist()) return;
    const { streamId, mediaType } = old;
    const entry = this.watchProgress.items.find(
      (item) => item.streamId === streamId && item.mediaType === mediaType,
    );
    // By now the id may hold the progress of another title, or the viewer may have switched back to it.
    if (entry?.title === old.title && this.#previous?.streamId !== streamId)
      await this.watchProgress.removeItem(streamId, mediaType);
  }
}
