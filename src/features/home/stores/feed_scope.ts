import type { HomeFeed } from '#features/metadata';
import { hasSameContent, type Playlist } from '#features/playlists';
import type { SecondaryRails } from './feed_content.ts';

/** Apart from "noPlaylist" and "providerSilent", these are keys of the `explorerErrors` texts. */
export type ExplorerError =
  'noPlaylist' | 'providerSilent' | 'sessionExpired' | 'serverTimeout' | 'connectionRefused' | 'genericError';

/**
 * All state for one viewer, language and playlist. Late responses land in their own
 * scope, which nobody reads.
 */
export class Scope {
  readonly requests = new AbortController();
  /** As the backend sent it. */
  received: HomeFeed | null = null;
  /** With the device's own matches, and without what the viewer hides. */
  shown: HomeFeed | null = null;
  /** Stored copies and the quick response are not reported on, and say nothing certain about For You. */
  isFull = false;
  /** When the backend answered last; null until then. */
  loadedAt: number | null = null;
  /** Something has changed since the feed was requested, so that even a young one is loaded again. */
  isOutdated = false;
  /** The backend has said that it will soon know more titles. */
  isPartial = false;
  needsFollowUp = false;
  /** `received` is an old copy, which can be in another language. */
  mayBeForeign = false;
  rails: SecondaryRails = {};
  shownRails: SecondaryRails = {};
  readonly loadingRails = new Set<keyof SecondaryRails>();
  readonly railsLoadedAt = new Map<keyof SecondaryRails, number>();
  error: ExplorerError | null = null;
  restored: Promise<void> = Promise.resolve();
  running: Promise<void> | null = null;
  queued: { force: boolean; done: Promise<void> } | null = null;

  constructor(
    readonly viewerKey: string,
    /** The viewer and the language. */
    readonly requestKey: string,
    private readonly playlist: Playlist | null,
    /** Whether its titles are those of the film database, which another playlist may have, too. */
    readonly hasFilmData: boolean,
  ) {}

  get playlistId() {
    return this.playlist?.id ?? null;
  }

  /** False also after another device has given the playlist another address. */
  belongsTo(active: Playlist | null) {
    if (!this.playlist || !active) return this.playlist === active;
    return this.playlist.id === active.id && hasSameContent(this.playlist, active);
  }
}
