import { ChangeNotifier } from '../../../core/change_notifier.ts';
import type { EventStream } from '../../../core/event_stream.ts';
import { type Asked, Latest } from '../../../core/latest.ts';
import { engineOptions, preferredAudioLanguages } from '../engine/engine_options.ts';
import { type OpenOptions, PlayerEngine } from '../engine/player_engine.ts';
import { createLiveParts, type LiveParts } from '../live/live_parts.ts';
import type { PlayerServices } from '../player_services.ts';
import { createTrackParts, type TrackParts } from '../tracks/track_parts.ts';
import type { PlayerLaunch } from './player_launch.ts';
import type { PlayerPart } from './player_part.ts';
import { firstView, type PlayerView } from './player_view.ts';

export interface PlayerParts extends LiveParts, TrackParts {}

export interface PlayerScreenOptions {
  readonly launch: PlayerLaunch;
  readonly services: PlayerServices;
  /** Takes the page off the screen. */
  readonly close: () => void;
}

/** The player page without its drawing: one engine, what is shown around its picture, and the parts that act on both. */
export class PlayerScreenState extends ChangeNotifier {
  readonly launch: PlayerLaunch;
  readonly services: PlayerServices;
  readonly engine: PlayerEngine;
  readonly parts: PlayerParts;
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
    this.services = services;
    this.#close = close;
    this.#view = firstView(launch);
    this.#address = launch.streamUrl;
    this.#endPlayback = services.playback.begin();
    const { platform, device, streamHeaders, playbackPreferences } = services;
    this.engine = new PlayerEngine(
      { platform, headersFor: (address) => streamHeaders.streamHeadersFor(address) },
      engineOptions({
        ...{ isLive: launch.isLive, device },
        audioLanguages: preferredAudioLanguages(playbackPreferences.preferredAudioLang, navigator.language),
      }),
    );
    this.parts = { ...createLiveParts(this), ...createTrackParts(this) };
  }

  /** What the page shows now. */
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
  get opening(): Asked {
    return this.#opening;
  }

  /** Once, when the page stands on the screen. */
  start() {
    for (const part of this.#allParts) part.start?.();
    this.openStream(this.#address, { startSeconds: (this.launch.startPositionMs ?? 0) / 1000 });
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

  /** Leaves the player, whoever asks first. */
  exitPlayer() {
    if (this.#isLeaving || this.isDisposed) return;
    this.#isLeaving = true;
    this.#close();
  }

  /** Acts once, unless the page is gone by then. The answer calls it off. */
  after(milliseconds: number, act: () => void) {
    const timer = setTimeout(() => {
      this.#ends.delete(end);
      act();
    }, milliseconds);
    const end = this.#until(() => clearTimeout(timer));
    return end;
  }
  every(milliseconds: number, act: () => void) {
    const timer = setInterval(act, milliseconds);
    return this.#until(() => clearInterval(timer));
  }
  /** Listens for as long as the page is there. The answer ends it earlier. */
  hear<Event>(events: EventStream<Event>, listener: (event: Event) => void) {
    return this.#until(events.listen(listener));
  }

  override dispose() {
    if (this.isDisposed) return;
    super.dispose();
    this.#endPlayback();
    this.#openings.cancel();
    for (const end of [...this.#ends]) end();
    for (const part of this.#allParts) part.dispose?.();
    for (const part of this.#allParts) part.release?.();
    this.engine.dispose();
  }

  get #allParts(): PlayerPart[] {
    return Object.values(this.parts);
  }

  #until(stop: () => void) {
    const end = () => {
      if (this.#ends.delete(end)) stop();
    };
    this.#ends.add(end);
    return end;
  }
}
