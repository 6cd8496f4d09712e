import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import type { PlayerError } from '../engine/classify_player_error.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { diagnoseStream, diagnosisLabel } from './stream_diagnosis.ts';

const TITLE_LETTERS = 60;
const PROBE_AGAIN_MS = 5000;
/** The causes that are worth naming for a film, because the viewer can act on them. */
const TELLING_CAUSES = ['unreachable', 'providerBusy', 'forbidden'] as const;
const log = createLog('Player');

/** Diagnoses playback failures, shows them to the viewer and reports them to the backend. */
export class PlaybackErrors implements PlayerPart {
  readonly #diagnoses = new Latest();
  #takeError: ((error: PlayerError) => void) | null = null;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    this.page.listen(this.page.engine.errors, (error) => {
      const { liveStream, vodStream } = this.page.parts;
      if (!this.page.isLive) this.page.services.containerExtensions.forget(this.page.address);
      if (this.#takeError) this.#takeError(error);
      else if (!liveStream.isSearching && !vodStream.isResolving) this.#handleError(error);
    });
  }

  beforeOpening() {
    this.forget();
  }

  firstPlaying() {
    const { playsDownload, playlistId, services } = this.page;
    if (!playsDownload) services.playbackReports.reportStarted(playlistId);
  }

  /** Sends engine errors to `takeError` instead of the error panel, until the returned function is called. */
  takeOver(takeError: (error: PlayerError) => void) {
    this.#takeError = takeError;
    return () => {
      if (this.#takeError === takeError) this.#takeError = null;
    };
  }

  /** Drops the result of a running diagnosis. */
  forget() {
    this.#diagnoses.cancel();
  }

  /** Probes the stream's address to find out why it does not play. */
  async diagnose() {
    const { page } = this;
    const { texts } = page.services;
    const diagnosis = this.#diagnoses.next();
    const found = await this.#probe();
    if (!diagnosis.isCurrent) return;
    const { cause } = found;
    const { stall, errorMessage } = page.view;
    const { isLive } = page;
    log(`[${isLive ? 'LIVE' : 'VOD'}] ${isLive ? 'cut' : 'error'} diagnosis: ${diagnosisLabel(found)}`);
    // The provider has come back while the player was still waiting for an answer.
    if (isLive && cause === 'deadStream' && !stall && page.parts.stallWatch.reopenAfterError()) return;
    const isTelling = isLive || (TELLING_CAUSES as readonly string[]).includes(cause);
    page.show({
      ...(stall && { stall: { cause } }),
      ...(errorMessage !== null && {
        errorMessage: texts.t(isTelling ? `playerStall.cause.${cause}` : 'playerControls.playbackError'),
      }),
    });
    if (!isLive) return;
    this.#report(diagnosisLabel(found));
    if (cause === 'unreachable') this.#awaitReturn(diagnosis);
  }

  /**
   * For a channel whose address cannot be resolved. If its provider cannot be reached, says so, and opens the channel
   * once it can be.
   */
  async diagnoseMissingAddress() {
    const diagnosis = this.#diagnoses.next();
    const { cause } = await this.#probe();
    if (!diagnosis.isCurrent || cause !== 'unreachable') return;
    this.page.show({ errorMessage: this.page.services.texts.t('playerStall.cause.unreachable') });
    this.#awaitReturn(diagnosis);
  }

  dispose() {
    this.forget();
  }

  #probe() {
    const { address, services } = this.page;
    return diagnoseStream(services.platform.http, address, services.playerUserAgent.effectiveUserAgent());
  }

  /** Keeps probing, so that the channel resumes by itself when the network is back. */
  #awaitReturn(diagnosis: PendingRequest) {
    this.page.after(PROBE_AGAIN_MS, () => void this.#probeAgain(diagnosis));
  }
  async #probeAgain(diagnosis: PendingRequest) {
    if (!diagnosis.isCurrent) return;
    const { cause } = await this.#probe();
    if (!diagnosis.isCurrent) return;
    if (cause === 'unreachable') this.#awaitReturn(diagnosis);
    else this.page.retry();
  }

  #handleError({ message }: PlayerError) {
    const { page } = this;
    const { isLive } = page;
    if (page.parts.vodStream.openFallback()) return;
    const isOffline = page.playsDownload;
    const { title } = page.view;
    const name = title.length > TITLE_LETTERS ? `…${title.slice(-TITLE_LETTERS)}` : title;
    const seconds = Math.floor(page.engine.state.positionSeconds);
    log(`[${isLive ? 'LIVE' : 'VOD'}] error at ${seconds}s on ${name} — ${message}`);
    page.parts.videoReadiness.stopWaiting();
    if (isLive) page.parts.openingSilence.end();
    page.show({
      isLoading: false,
      isReconnecting: false,
      isUpNextShown: false,
      skipSegment: null,
      errorMessage: page.services.texts.t(
        isOffline ? 'playerControls.playbackError' : 'playerStall.diagnosing',
      ),
    });
    if (isOffline) return;
    if (!isLive) this.#report('playback_error');
    void this.diagnose();
  }

  #report(type: string) {
    const { isLive, launch, playlistId, view, services } = this.page;
    const movieId = launch.kind === 'film' ? launch.movieId : null;
    const streamId = isLive
      ? (view.liveStreamId ?? view.channel?.streamId)
      : (view.versionStreamId ?? movieId);
    services.playbackReports.reportFailed({ playlistId, isLive, streamId: streamId ?? null, type });
  }
}
