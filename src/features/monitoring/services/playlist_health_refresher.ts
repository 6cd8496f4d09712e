import { waitAtMost } from '../../../core/wait_at_most.ts';
import { isInValidation, type PlaylistProvider, type PlaylistService } from '../../playlists/index.ts';

const BETWEEN_REFRESHES_MS = 2000;
const BETWEEN_CHECKS_MS = 60_000;
const ANSWER_MS = 4000;

/** Keeps the status of playlists fresh, without asking more often than that helps. */
export class PlaylistHealthRefresher {
  #lastRun: number | null = null;

  constructor(
    private readonly service: Pick<PlaylistService, 'quickCheck'>,
    private readonly playlists: PlaylistProvider,
  ) {}

  /** Resolves when the answer is taken or given up. Never fails. */
  async refreshPlaylistHealth(playlistId: string) {
    const now = Date.now();
    const isRecent = (time: number | null, ms: number) => time !== null && now - time < ms;
    if (isRecent(this.#lastRun, BETWEEN_REFRESHES_MS)) return;
    if (isRecent(this.playlists.lastStatusAppliedAt(playlistId), BETWEEN_CHECKS_MS)) return;
    const playlist = this.playlists.playlists.find(({ id }) => id === playlistId);
    if (!playlist || isInValidation(playlist)) return;
    this.#lastRun = now;
    const found = await waitAtMost(ANSWER_MS, this.service.quickCheck(playlistId), null).catch(() => null);
    if (found) this.playlists.applyPlaylistStatus(playlistId, found);
  }

  /** For another user or profile: the next refresh need not wait. */
  resetPlaylistHealthThrottle() {
    this.#lastRun = null;
  }
}
