import { Latest, type PendingRequest } from '#core/latest.ts';
import type { FilmVersion } from '#provider/catalogue/records.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { meaningOfRefusal } from '#text/refusals.ts';
import type { PlayerError } from '../engine/player_error.ts';
import type { EpisodeLaunch, FilmLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findOrNull, freshAddress } from '../stream/find_stream.ts';

/** A stream that neither plays nor fails stops counting as loading after this long. */
const LOADING_LIMIT_MS = 12_000;
const TRY_MS = 8000;
/** Providers do not always serve a version in the container that they announce. */
const USUAL_CONTAINERS = ['mkv', 'mp4', 'ts'];

/**
 * Every stream of a film or series, apart from the first, is opened through this part: another episode, another
 * version, or the same again. It finds the address anew each time, because a portal's links expire. The latest
 * request wins.
 */
export class VodStream implements PlayerPart {
  readonly #launch: FilmLaunch | EpisodeLaunch | null;
  readonly #requests = new Latest();
  #isResolving = false;
  #hasLookedAgain = false;
  /** Where the film or episode was found last. A version that is only tried does not count. */
  #address: string;
  /** The container in which it opened. */
  #containerExtension: string;

  constructor(private readonly page: PlayerScreenState) {
    const { launch } = page;
    this.#launch = launch.kind === 'film' || launch.kind === 'episode' ? launch : null;
    this.#address = launch.streamUrl;
    this.#containerExtension = this.#launch?.containerExtension ?? 'mp4';
  }

  /** True while the next address is being resolved. Errors of the old stream no longer matter then. */
  get isResolving() {
    return this.#isResolving;
  }

  /**
   * `onFound` is called just before the episode is opened, and returns where it begins, in seconds. Returns false if
   * the episode has no address.
   */
  async openEpisode(episode: EpisodeItem, onFound: () => number) {
    const request = this.#begin();
    const launch = this.#launch;
    const address = await findOrNull(() =>
      launch?.kind === 'episode' ? launch.resolveEpisodeUrl?.(episode) : undefined,
    );
    if (!request.isCurrent) return true;
    if (!address) return false;
    await this.#open(request, address, onFound());
    return true;
  }

  /**
   * Opens another version at the viewer's place, in several containers if need be. Its failure is not shown or reported.
   * 'missing': it has no address. After that and after 'failed', call `openAgain`.
   */
  async tryVersion({ id, containerExtension }: FilmVersion) {
    const { services, isOfActivePlaylist, parts } = this.page;
    const request = this.#begin();
    const tried = new Set<string>();
    const own = containerExtension || this.#launch?.containerExtension || USUAL_CONTAINERS[0]!;
    const isExact = isOfActivePlaylist && services.activeProvider.client?.hasExactAddresses;
    for (const container of isExact ? [own] : new Set([own, this.#containerExtension, ...USUAL_CONTAINERS])) {
      const address = await findOrNull(() => this.#launch?.resolveVersionUrl?.(id, container));
      if (!request.isCurrent) return 'superseded';
      if (!address || tried.has(address)) continue;
      tried.add(address);
      const isPlaying = await this.#tryAddress(request, address, parts.resume.positionSeconds);
      if (!request.isCurrent) return 'superseded';
      if (!isPlaying) continue;
      this.#address = address;
      this.#containerExtension = container;
      return 'playing';
    }
    return tried.size > 0 ? 'failed' : 'missing';
  }

  /** Ends the current request with an error panel. */
  fail(errorMessage: string) {
    this.#isResolving = false;
    this.page.engine.pause();
    this.page.show({ isLoading: false, errorMessage });
  }

  /** Opens the same film or episode at the viewer's place. */
  async openAgain() {
    const request = this.#begin();
    const address = await freshAddress(() => this.#findSame(), this.#address);
    if (request.isCurrent) await this.#open(request, address, this.page.parts.resume.positionSeconds);
  }

  /** Where to go on after a crash. */
  async freshAddress() {
    const { address, opening, parts } = this.page;
    // A version that is only tried is not found by what plays.
    if (address !== this.#address) return { address, startSeconds: parts.resume.positionSeconds };
    const found = await freshAddress(() => this.#findSame(), address);
    if (opening.isCurrent) this.#address = found;
    return { address: found, startSeconds: parts.resume.positionSeconds };
  }

  /** Opens the downloaded copy when the stream has shown no picture. Returns false if there is none. */
  openFallback() {
    const { view, address, parts } = this.page;
    const fallback = this.#launch?.fallbackAddress;
    if (!fallback || fallback === address || view.isVideoReady) return false;
    void this.#open(this.#begin(), fallback, parts.resume.positionSeconds);
    return true;
  }

  /**
   * Looks for another link when the provider refuses a film that has played, for example after a long pause: the old one
   * has expired. Returns false if that cannot be the reason. Calls `onSame` when there is no other.
   */
  openRenewed(refusal: PlayerError['refusal'], onSame: () => void) {
    const { isLive, view } = this.page;
    if (isLive || !refusal || !view.isVideoReady) return false;
    // Two devices would push each other out for ever.
    if (meaningOfRefusal(refusal.status, refusal.isInUse) === 'inUse') return false;
    const old = this.#address;
    void this.#openOther(async () => {
      const found = await this.#findSame();
      return found === old ? null : (found ?? null);
    }, onSame);
    return true;
  }

  /**
   * Looks once for a film whose file the provider has replaced: its old link is made all the same, and leads nowhere.
   * Returns false if that cannot be the reason. Calls `onMissing` when the film is not found.
   */
  openReplaced(status: number | undefined, onMissing: () => void) {
    const { launch, view } = this.page;
    const isMissing = status !== undefined && meaningOfRefusal(status) === 'missing';
    if (launch.kind !== 'film' || !launch.findReplacement || !isMissing || view.isVideoReady) return false;
    if (this.#hasLookedAgain) return false;
    this.#hasLookedAgain = true;
    void this.#openOther(launch.findReplacement, onMissing);
    return true;
  }

  dispose() {
    this.#requests.cancel();
  }

  async #openOther(find: () => Promise<string | null>, onMissing: () => void) {
    const request = this.#begin();
    this.page.show({ isVideoReady: false });
    const address = await findOrNull(find);
    if (!request.isCurrent) return;
    if (address) return this.#open(request, address, this.page.parts.resume.positionSeconds);
    this.#isResolving = false;
    onMissing();
  }

  /** Returns nothing for a bare address, and for a download that the launch has named. */
  #findSame() {
    const { launch, view, services } = this.page;
    if (this.#address === this.#launch?.fallbackAddress) return undefined;
    if (launch.kind === 'episode') return view.episode ? launch.resolveEpisodeUrl?.(view.episode) : undefined;
    if (launch.kind !== 'film') return undefined;
    const streamId = view.versionStreamId ?? launch.filmId;
    if (streamId === undefined) return undefined;
    const containerExtension = this.#containerExtension;
    if (launch.resolveVersionUrl) return launch.resolveVersionUrl(streamId, containerExtension);
    const item = launch.playlistId && { playlistId: launch.playlistId, id: String(streamId) };
    return item ? services.streamLocator.addressOf({ kind: 'movie', item, containerExtension }) : undefined;
  }

  /** Saves the position, shows the loading state and supersedes any switch that is still running. */
  #begin(): PendingRequest {
    const { page } = this;
    page.parts.progress.report();
    page.parts.playbackErrors.forget();
    const request = this.#requests.next();
    this.#isResolving = true;
    page.show({ isLoading: true, errorMessage: null, isUpNextShown: false, skipSegment: null });
    return request;
  }

  /** Opens the stream and ends the loading state when it plays. A failure shows the error panel. */
  async #open(request: PendingRequest, address: string, startSeconds: number) {
    this.#address = address;
    this.#openAt(address, startSeconds);
    await this.#untilPlaying(request, LOADING_LIMIT_MS);
    if (request.isCurrent) this.page.show({ isLoading: false });
  }

  /** Returns whether the stream plays within the time. */
  async #tryAddress(request: PendingRequest, address: string, startSeconds: number) {
    const failed = new AbortController();
    const giveBack = this.page.parts.playbackErrors.takeOver(() => failed.abort());
    request.signal.addEventListener('abort', giveBack);
    this.#openAt(address, startSeconds);
    const isPlaying = await this.#untilPlaying(request, TRY_MS, failed.signal);
    giveBack();
    // An attempt that timed out can still fail while the next address is being resolved.
    if (request.isCurrent) this.#isResolving = !isPlaying;
    return isPlaying;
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
