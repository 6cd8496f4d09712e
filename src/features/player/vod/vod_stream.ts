import { Latest, type PendingRequest } from '#core/latest.ts';
import { meaningOfRefusal } from '#text/refusals.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findAgain, findOrNull } from '../stream/find_stream.ts';

/** A stream that neither plays nor fails stops counting as loading after this long. */
const LOADING_LIMIT_MS = 12_000;

/**
 * Replaces the stream of a film or episode: another episode, another version, or a retry. These share one
 * queue, in which the latest request wins.
 */
export class VodStream implements PlayerPart {
  readonly #requests = new Latest();
  #isResolving = false;
  #hasLookedAgain = false;

  constructor(private readonly page: PlayerScreenState) {}

  /** True between `begin` and the opening. Errors of the old stream no longer matter then. */
  get isResolving() {
    return this.#isResolving;
  }

  /** Saves the position, shows the loading state and supersedes any switch that is still running. */
  begin(): PendingRequest {
    const { page } = this;
    page.parts.progress.report();
    page.parts.playbackErrors.forget();
    const request = this.#requests.next();
    this.#isResolving = true;
    page.show({ isLoading: true, errorMessage: null, isUpNextShown: false, skipSegment: null });
    return request;
  }

  /** Opens the stream and ends the loading state when it plays. A failure shows the error panel. */
  async open(request: PendingRequest, address: string, startSeconds: number) {
    this.#openAt(address, startSeconds);
    await this.#untilPlaying(request, LOADING_LIMIT_MS);
    if (request.isCurrent) this.page.show({ isLoading: false });
  }

  /** Returns whether the stream plays within the time. A failure is not shown or reported. */
  async tryOpenStream(request: PendingRequest, address: string, startSeconds: number, limitMs: number) {
    const failed = new AbortController();
    const giveBack = this.page.parts.playbackErrors.takeOver(() => failed.abort());
    request.signal.addEventListener('abort', giveBack);
    this.#openAt(address, startSeconds);
    const isPlaying = await this.#untilPlaying(request, limitMs, failed.signal);
    giveBack();
    // An attempt that timed out can still fail while the next address is being resolved.
    if (request.isCurrent) this.#isResolving = !isPlaying;
    return isPlaying;
  }

  /** Ends the current request with an error panel. */
  fail(errorMessage: string) {
    this.#isResolving = false;
    this.page.engine.pause();
    this.page.show({ isLoading: false, errorMessage });
  }

  /** Reopens at the last position. */
  async reloadVodStream() {
    const { page } = this;
    const request = this.begin();
    const address = await findAgain(() => this.#refreshStreamAddress(), page.address);
    if (request.isCurrent) await this.open(request, address, page.parts.resume.positionSeconds);
  }

  /** Opens the downloaded copy when the stream has shown no picture. Returns false if there is none. */
  openFallback() {
    const { launch, view, address, parts } = this.page;
    const fallback = launch.kind === 'film' || launch.kind === 'episode' ? launch.fallbackAddress : undefined;
    if (!fallback || fallback === address || view.isVideoReady) return false;
    void this.open(this.begin(), fallback, parts.resume.positionSeconds);
    return true;
  }

  /**
   * Looks once for a film whose file the provider has replaced: its old link is made all the same, and leads nowhere.
   * Returns false if that cannot be the reason. Calls `onMissing` when the film is not found.
   */
  openReplaced(status: number | undefined, onMissing: () => void) {
    const { launch, view } = this.page;
    const isMissing = status !== undefined && meaningOfRefusal(status) === 'missing';
    if (launch.kind !== 'film' || !launch.findAgain || !isMissing || view.isVideoReady) return false;
    if (this.#hasLookedAgain) return false;
    this.#hasLookedAgain = true;
    void this.#openReplaced(launch.findAgain, onMissing);
    return true;
  }

  async #openReplaced(find: () => Promise<string | null>, onMissing: () => void) {
    const request = this.begin();
    const address = await findOrNull(find);
    if (!request.isCurrent) return;
    if (address) return this.open(request, address, this.page.parts.resume.positionSeconds);
    this.#isResolving = false;
    onMissing();
  }

  dispose() {
    this.#requests.cancel();
  }

  #refreshStreamAddress() {
    const { launch, view, parts, services } = this.page;
    if (launch.kind === 'episode') return view.episode ? launch.resolveEpisodeUrl?.(view.episode) : undefined;
    if (launch.kind !== 'film') return undefined;
    const streamId = view.versionStreamId ?? launch.filmId;
    if (streamId === undefined) return undefined;
    const { containerExtension } = parts.versions;
    if (launch.resolveVersionUrl) return launch.resolveVersionUrl(streamId, containerExtension);
    const item = launch.playlistId && { playlistId: launch.playlistId, id: String(streamId) };
    return item ? services.streamLocator.addressOf({ kind: 'movie', item, containerExtension }) : undefined;
  }

  #openAt(address: string, startSeconds: number) {
    this.#isResolving = false;
    this.page.show({ isVideoReady: false });
    this.page.parts.resume.openAt(address, startSeconds);
  }

  /** Waits for the first frame. The end of buffering would not do, because a failed opening also ends it. */
  #untilPlaying(request: PendingRequest, limitMs: number, failed?: AbortSignal) {
    const { page } = this;
    return new Promise<boolean>((resolve) => {
      const end = () => {
        stopWatching();
        stopTimer();
        resolve(request.isCurrent && page.view.isVideoReady);
      };
      const stopWatching = page.subscribe(() => {
        if (page.view.isVideoReady || page.view.errorMessage !== null) end();
      });
      const stopTimer = page.after(limitMs, end);
      request.signal.addEventListener('abort', end);
      failed?.addEventListener('abort', end);
    });
  }
}
