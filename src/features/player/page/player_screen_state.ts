import { ChangeNotifier } from '#core/change_notifier.ts';
import { isLowTierTv } from '#core/device_facts.ts';
import type { EventStream } from '#core/event_stream.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { engineOptions, preferredAudioLanguages } from '../engine/engine_options.ts';
import { type OpenOptions, PlayerEngine } from '../engine/player_engine.ts';
import { createLiveParts, type LiveParts } from '../live/live_parts.ts';
import type { PlayerServices } from '../player_services.ts';
import { createTrackParts, type TrackParts } from '../tracks/track_parts.ts';
import type { PlayerControlsHandle } from './controls_link.ts';
import { createPageParts, type PageParts } from './page_parts.ts';
import type { PlayerLaunch, VodLaunch } from './player_launch.ts';
import type { PlayerPart } from './player_part.ts';
import { firstView, type PlayerView } from './player_view.ts';

const NO_CHANNELS: readonly LiveChannel[] = [];

export interface PlayerParts extends PageParts, LiveParts, TrackParts {}

export interface PlayerScreenOptions {
  readonly launch: PlayerLaunch;
  readonly services: PlayerServices;
  /** Takes the page off the screen. */
  readonly close: () => void;
}

/** The player page without its drawing: one engine, what is shown around its picture, and the parts that act on both. */
export class PlayerScreenState extends ChangeNotifier {
  readonly launch: PlayerLaunch;
  readonly isLive: boolean;
  readonly services: PlayerServices;
  readonly engine: PlayerEngine;
  readonly parts: PlayerParts;
  /** The layer of controls on the screen, which sets itself here. */
  controls: PlayerControlsHandle | null = null;
  readonly #close: () => void;
  readonly #endPlayback: () => void;
  readonly #ends = new Set<() => void>();
  readonly #openings = new Latest();
  #opening = this.#openings.next();
  #view: PlayerView;
  #address: string;
  #isLeaving = false;

  constructor({ launch, services, close }: PlayerScreenOptions) {
    super();
    this.launch = launch;
    this.isLive = launch.kind === 'channel';
    this.services = services;
    this.#close = close;
    const { platform, device, streamHeaders, playbackPreferences, playback } = services;
    this.#view = firstView(launch, !this.isLive && !isLowTierTv(device));
    this.#address = launch.streamUrl;
    this.#endPlayback = playback.begin();
    this.engine = new PlayerEngine(
      { platform, headersFor: (address) => streamHeaders.streamHeadersFor(address) },
      engineOptions({
        isLive: this.isLive,
        device,
        audioLanguages: preferredAudioLanguages(playbackPreferences.preferredAudioLang, navigator.language),
      }),
    );
    this.parts = { ...createPageParts(this), ...createLiveParts(this), ...createTrackParts(this) };
  }

  /** The launch of a film, episode or offline file; null for a channel. */
  get vodLaunch(): VodLaunch | null {
    return this.launch.kind === 'channel' ? null : this.launch;
  }
  /** The channels that the viewer zaps through, in order. */
  get zapChannels() {
    return (this.launch.kind === 'channel' && this.launch.zapChannels) || NO_CHANNELS;
  }

  get view() {
    return this.#view;
  }
  /** Of the stream that plays or is being opened. */
  get address() {
    return this.#address;
  }
  /**
   * To be kept before a wait: its `isCurrent` is false as soon as another stream was opened or the page is gone, and
   * its `signal` calls off what runs for it.
   */
  get opening(): PendingRequest {
    return this.#opening;
  }

  /** Under which a title keeps its choices, all episodes of a series together; null for channels. */
  get resumeKey() {
    const launch = this.vodLaunch;
    if (!launch) return null;
    if (launch.kind !== 'film' && launch.seriesId) return `series:${launch.seriesId}`;
    return launch.kind === 'episode' || launch.movieId === undefined ? null : `movie:${launch.movieId}`;
  }

  /** Under which delays of sound and subtitles are kept: each episode has its own. */
  get trackDelayKey() {
    const launch = this.vodLaunch;
    if (!launch) return null;
    if (launch.kind === 'episode' && launch.seasonEpisodes?.length && launch.tmdbId) {
      const episode = launch.seasonEpisodes[launch.episodeIndex ?? 0];
      return episode ? `${launch.tmdbId}:${episode.season}:${episode.episodeNum}` : null;
    }
    const movieId = launch.kind === 'episode' ? undefined : launch.movieId;
    const id = movieId ?? (launch.kind === 'offline' ? undefined : launch.versionStreamId);
    return id === undefined ? null : `movie:${id}`;
  }

  /** Once, when the page stands on the screen. */
  start() {
    const stop = this.listen(this.engine.playing, (isPlaying) => {
      if (!isPlaying) return;
      stop();
      for (const part of this.#allParts) part.firstPlaying?.();
    });
    const { pictureInPicture } = this.services;
    this.#until(
      pictureInPicture.subscribe(() => this.show({ isInPictureInPicture: pictureInPicture.isActive })),
    );
    for (const part of this.#allParts) part.start?.();
    this.parts.resume.openFirst();
  }

  show(change: Partial<PlayerView>) {
    if (this.isDisposed) return;
    this.#view = { ...this.#view, ...change };
    this.notifyListeners();
  }

  /** Returns at once. That it cannot be played is told by the engine's `errors`. */
  openStream(address: string, options?: OpenOptions) {
    if (this.isDisposed) return;
    for (const part of this.#allParts) part.beforeOpening?.();
    this.#opening = this.#openings.next();
    this.#address = address;
    const { streamHeaders, playerUserAgent } = this.services;
    streamHeaders.userAgent = playerUserAgent.effectiveUserAgent();
    this.engine.openSource({ address }, options);
  }

  /** After a failure, on the viewer's wish. */
  retry() {
    const { vodLaunch, engine, parts } = this;
    this.show({ errorMessage: null, stall: null, isVideoReady: false });
    if (!vodLaunch) return parts.stallWatch.retry();
    parts.resume.openAt(
      this.#address,
      engine.state.positionSeconds || (vodLaunch.startPositionMs ?? 0) / 1000,
    );
  }

  /** From wherever a paused channel plays on to what is being sent now. */
  goLive() {
    this.parts.liveEdge.goLive();
  }

  /** Leaves the player, whoever asks first. */
  exitPlayer() {
    if (this.#isLeaving || this.isDisposed) return;
    this.#isLeaving = true;
    this.parts.progress.report();
    this.#close();
  }

  /** Acts once, unless the page is gone by then. The answer calls it off. */
  after(milliseconds: number, action: () => void) {
    const timer = setTimeout(() => {
      end();
      action();
    }, milliseconds);
    const end = this.#until(() => clearTimeout(timer));
    return end;
  }
  every(milliseconds: number, action: () => void) {
    const timer = setInterval(action, milliseconds);
    return this.#until(() => clearInterval(timer));
  }
  /** Listens for as long as the page is there. The answer ends it earlier. */
  listen<Event>(events: EventStream<Event>, listener: (event: Event) => void) {
    return this.#until(events.listen(listener));
  }

  /** The page is gone. In a small window the stream plays on until that is closed. */
  override dispose() {
    if (this.isDisposed) return;
    super.dispose();
    this.#openings.cancel();
    for (const end of [...this.#ends]) end();
    for (const part of this.#allParts) part.dispose?.();
    const { pictureInPicture } = this.services;
    if (!this.#view.isInPictureInPicture) return this.#release();
    const stop = pictureInPicture.subscribe(() => {
      if (pictureInPicture.isActive) return;
      stop();
      this.#release();
    });
  }

  #release() {
    for (const part of this.#allParts) part.release?.();
    this.engine.dispose();
    this.#endPlayback();
    this.services.framesWorkers.prepare();
  }

  get #allParts(): PlayerPart[] {
    return Object.values(this.parts);
  }

  /** Until the page is gone, or what it answers is called. */
  #until(stop: () => void) {
    const end = () => {
      if (this.#ends.delete(end)) stop();
    };
    this.#ends.add(end);
    if (this.isDisposed) end();
    return end;
  }
}
