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
  /** The entries of what plays, the present one last. The others go as soon as the backend lets them. */
  #entries: readonly Saved[] = [];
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
    this.#entries = entry
      ? [{ item: entry.elsewhere ?? { playlistId, id: String(entry.streamId) }, entry }]
      : [];
  }

  save(position: PlayedPosition, upcoming?: readonly QueuedEpisode[] | null) {
    const { viewer } = this.launched;
    if (!viewer || position.positionMs < SAVED_FROM_MS) return;
    const { item, ...played } = position;
    const streamId = savedIdOf(item, item.playlistId) ?? 0;
    const former = this.#entries.filter((old) => !isSameItem(old.item, item));
    this.#entries = [...former, { item, entry: { ...played, streamId, updatedAt: Date.now() } }];
    this.#hasSaved = true;
    const saved = this.watchProgress.saveProgress(position, viewer, upcoming).then(async () => {
      for (const old of former)
        if (await this.#replace(old, item)) this.#entries = this.#entries.filter((each) => each !== old);
    });
    this.#saves = Promise.all([this.#saves, saved]);
  }

  /** Resolves when every save so far has been sent. */
  async settled() {
    await this.#saves;
  }

  /** Returns false if that has to be tried again. */
  async #replace(old: Saved, current: PlaylistItem) {
    // The viewer may have switched back to it.
    const isLeft = () => {
      const playing = this.#entries.at(-1);
      return this.launched.isActive && !(playing && isSameItem(playing.item, old.item));
    };
    if (!isLeft()) return false;
    const { mediaType } = old.entry;
    const streamId = savedIdOf(old.item, this.activePlaylistId());
    if (streamId === null) {
      this.watchProgress.forgetElsewhere(old.item, mediaType);
      return true;
    }
    // "Continue watching" shows only what the active playlist has, so its entry stays
    // beside another playlist's.
    if (savedIdOf(current, this.activePlaylistId()) === null) return true;
    // By now the id may hold the progress of another title, perhaps that of another device.
    if (!(await this.watchProgress.loadContinueWatching({ force: true })) || !isLeft()) return false;
    const entry = this.watchProgress.items.find(
      (item) => !item.elsewhere && item.streamId === streamId && item.mediaType === mediaType,
    );
    if (!entry || !isSameWatched(entry, old.entry)) return true;
    return this.watchProgress.removeItem(streamId, mediaType, { isSilent: true });
  }
}
