import type { Viewer } from '#core/auth/viewer.ts';
import { isSameItem, type PlaylistItem } from '#core/titles.ts';
import {
  isSameWatched,
  type PlayedPosition,
  type QueuedEpisode,
  savedIdOf,
  type WatchProgressItem,
  type WatchProgressStore,
} from '#features/library';

/** The provider saves nothing before this position, so the old entry must stay until then. */
const SAVED_FROM_MS = 30_000;

/** Who started the launch. The small window can play on after a change of profile. */
export interface LaunchViewer {
  /** Null once they have signed out. */
  readonly viewer: Viewer | null;
  readonly isActive: boolean;
}

interface Saved {
  readonly item: PlaylistItem;
  readonly entry: WatchProgressItem;
}

/** Saves the progress of one launch, and keeps one entry per film or episode when its stream id changes. */
export class ProgressRecorder {
  #previous: Saved | null = null;
  #saves: Promise<unknown> = Promise.resolve();
  #hasSaved = false;

  constructor(
    private readonly watchProgress: WatchProgressStore,
    private readonly launched: LaunchViewer,
    private readonly activePlaylistId: () => string | null,
    /** The playlist of the entries that do not name one. */
    private readonly playlistId: string,
  ) {}

  /** True once the launch has an entry of its own. */
  get hasSaved() {
    return this.#hasSaved;
  }

  /** Names the entry of what plays now. It is removed once the same title has been saved under another id. */
  continueFrom(entry: WatchProgressItem | null) {
    const { playlistId } = this;
    this.#previous = entry && {
      item: entry.elsewhere ?? { playlistId, id: String(entry.streamId) },
      entry,
    };
  }

  save(position: PlayedPosition, upcoming?: readonly QueuedEpisode[] | null) {
    const { viewer } = this.launched;
    if (!viewer || position.positionMs < SAVED_FROM_MS) return;
    const previous = this.#previous;
    const { item, ...played } = position;
    const streamId = savedIdOf(item, item.playlistId) ?? 0;
    this.#previous = { item, entry: { ...played, streamId, updatedAt: Date.now() } };
    this.#hasSaved = true;
    const saved = this.watchProgress.saveProgress(position, viewer, upcoming).then(async () => {
      if (previous && !isSameItem(previous.item, item)) await this.#replace(previous, item);
    });
    this.#saves = Promise.all([this.#saves, saved]);
  }

  /** Resolves when every save so far has been sent. */
  async settled() {
    await this.#saves;
  }

  async #replace(old: Saved, current: PlaylistItem) {
    // The viewer may have switched back to it.
    const isLeft = () =>
      this.launched.isActive && !(this.#previous && isSameItem(this.#previous.item, old.item));
    if (!isLeft()) return;
    const { mediaType } = old.entry;
    const streamId = savedIdOf(old.item, this.activePlaylistId());
    if (streamId === null) return this.watchProgress.forgetElsewhere(old.item, mediaType);
    // "Continue watching" shows only what the active playlist has, so its entry stays
    // beside another playlist's.
    if (savedIdOf(current, this.activePlaylistId()) === null) return;
    // By now the id may hold the progress of another title, perhaps that of another device.
    if (!(await this.watchProgress.loadContinueWatching({ force: true })) || !isLeft()) return;
    const entry = this.watchProgress.items.find(
      (item) => !item.elsewhere && item.streamId === streamId && item.mediaType === mediaType,
    );
    if (entry && isSameWatched(entry, old.entry))
      await this.watchProgress.removeItem(streamId, mediaType, { isSilent: true });
  }
}
