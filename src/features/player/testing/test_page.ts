/*
 * Runs the real PlayerScreenState without a screen, against fake players and mostly stubbed
 * services. The page's commands end up as text in the list of calls, and the test plays the engine
 * by sending events through ScriptedPlayers, which passes them to the player created last.
 * openTestPage merges the test's services over its defaults, starts the page and lets pending
 * promises run before it returns. It must be called within a running test, because it registers
 * the page's disposal there.
 */
import { onTestFinished, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import { EngagementEvents } from '#core/services/engagement_events.ts';
import { PlaybackActivity } from '#core/services/playback_activity.ts';
import { catalogueIdOf } from '#core/titles.ts';
import { Failure, type PlayerEvent } from '#platform/contract.ts';
import type { MediaPlayer } from '#platform/platform.ts';
import type { StreamAddresses } from '#provider/streams/stream_addresses.ts';
import { StreamHeaders } from '#provider/streams/stream_headers.ts';
import { StreamLocator } from '#provider/streams/stream_locator.ts';
import { FailedStreams } from '../live/quality/failed_streams.ts';
import { NowPlayingBridge } from '../media_session/now_playing_bridge.ts';
import type { PlayerLaunch } from '../page/player_launch.ts';
import { PlayerScreenState } from '../page/player_screen_state.ts';
import type { PlayerServices } from '../player_services.ts';
import { FramesWorkers } from '../surface/frames_workers.ts';

/** Fake players that record their calls. Tests emit the players' events. */
export class ScriptedPlayers {
  /** The calls to all players, in order: "open", "pause=yes", "seek 300", "close" … */
  readonly asked: string[] = [];
  /**
   * Events sent before a player exists are dropped. Each new player takes over this listener, so
   * earlier players hear nothing more.
   */
  #tell: (event: PlayerEvent) => void = () => {};
  /**
   * The last position sent, from which tellPlayedTo counts on. Creating another player does not
   * reset it.
   */
  #position = 0;

  /**
   * An arrow function in a field, because it is handed to the platform detached from its object
   * and still needs its own `this`.
   */
  readonly createPlayer = (onEvent: (event: PlayerEvent) => void, options: Record<string, string> = {}) => {
    for (const [property, value] of Object.entries(options)) this.asked.push(`${property}=${value}`);
    this.#tell = onEvent;
    // Joins the name and the arguments with spaces: seek(300) is noted as "seek 300", play() as
    // "play".
    const note =
      (what: string) =>
      async (...given: unknown[]) =>
        void this.asked.push([what, ...given].join(' '));
    // A part of MediaPlayer. A method that is absent here, such as resize, fails when it is
    // called.
    const player: Partial<MediaPlayer> = {
      frames: Promise.resolve(':1/'),
      open: async ({ address, startSeconds, isPaused, audioTrack, linksExpire }) => {
        const place = startSeconds === undefined ? '' : ` at ${startSeconds}`;
        const sound = audioTrack === undefined ? '' : ` with sound ${audioTrack}`;
        this.asked.push(
          `open ${address}${place}${isPaused ? ' paused' : ''}${sound}${linksExpire ? ', expires' : ''}`,
        );
      },
      play: note('play'),
      pause: note('pause'),
      stop: note('stop'),
      seek: note('seek'),
      selectTrack: note('track'),
      addSubtitle: note('sub-add'),
      close: note('close'),
      set: async (property, value) => void this.asked.push(`${property}=${value}`),
      // Answers null for every property and leaves no note.
      get: async () => null,
    };
    return player as MediaPlayer;
  };

  tell(...events: PlayerEvent[]) {
    for (const event of events) {
      // Remembered before the listener runs, so a listener that sends events itself finds the new
      // position.
      if (event.kind === 'position') this.#position = event.seconds;
      this.#tell(event);
    }
  }

  /** Emits the positions of steady playback, or of a step back. */
  tellPlayedTo(seconds: number) {
    // A step back is one event. It makes the position equal to the target, so the loop below does
    // not run.
    if (seconds < this.#position) this.tell({ kind: 'position', seconds });
    // Steps of at most one second, so that it does not look like a seek: from 0 to 2.5 the
    // positions are 1, 2 and 2.5. Nothing is sent when the target is already reached.
    while (this.#position < seconds)
      this.tell({ kind: 'position', seconds: Math.min(seconds, this.#position + 1) });
  }

  /** Emits the events of a stream that starts to play. */
  tellPlaying({ seconds = 0, duration = 600 } = {}) {
    // Buffering starts and ends before playing is reported, and the position comes last, when the
    // duration is known.
    this.tell(
      { kind: 'size', width: 1280, height: 720 },
      { kind: 'buffering', value: true },
      { kind: 'buffering', value: false },
      { kind: 'playing', value: true },
      { kind: 'duration', seconds: duration },
      { kind: 'position', seconds },
    );
  }
}

/**
 * Lets a test switch the small window on and off. Closing notifies the listeners if it was active;
 * setActive notifies them even when the value stays the same.
 */
class TestPictureInPicture extends ChangeNotifier {
  isActive = false;
  close() {
    if (this.isActive) this.setActive(false);
  }
  setActive(isActive: boolean) {
    this.isActive = isActive;
    this.notifyListeners();
  }
}

/**
 * A function, so that a rejection arises when a request is made. A promise rejected in advance
 * would count as unhandled in tests that make no request.
 */
const unreachable = () => Promise.reject(new Failure('unreachable'));
const silentChannel = { invoke: async () => null, handle() {} };

/** Locates the streams of the active playlist through a test double of `streamAddresses`. */
export const testLocator = (given: { streamAddresses?: unknown; playlists?: unknown }) =>
  new StreamLocator({
    streamAddresses: given.streamAddresses as StreamAddresses,
    addressElsewhere: async () => null,
    // Reads the active playlist at each call, so a test may change it after the locator was made.
    catalogueId: (item) =>
      catalogueIdOf(item, (given.playlists as PlayerServices['playlists'])?.activePlaylist?.id),
    linksExpire: () => false,
    loginKey: () => 0,
  });

/**
 * Whatever is left out falls back to a phone that plays a film.
 */
export interface TestPageOptions {
  launch?: Partial<PlayerLaunch>;
  device?: Partial<DeviceRecord>;
  players?: ScriptedPlayers;
  /** The services that the parts under test use. */
  services?: Partial<PlayerServices>;
}

/** A started player page without a screen. */
export async function openTestPage({ launch, device, players, services }: TestPageOptions = {}) {
  const scripted = players ?? new ScriptedPlayers();
  const pictureInPicture = new TestPictureInPicture();
  const close = vi.fn();
  // Later entries win. A service from the test replaces its default as a whole, while `platform`
  // is merged by member, so a test can supply `http` and keep the scripted createPlayer. A
  // `device` among the services also replaces the one put together from the `device` option.
  const given = {
    device: { isTvDevice: false, performanceTier: 'mid', deviceType: 'MOBILE', ...device },
    playback: new PlaybackActivity(),
    streamHeaders: new StreamHeaders(),
    providerHealth: { blocked: false, streamPlays() {} },
    playerUserAgent: { effectiveUserAgent: () => 'Test/1' },
    playbackPreferences: { preferredAudioLang: 'auto', preferredSubtitleLang: 'off', subtitleSize: 'm' },
    featureUsage: { markFeatureUsed() {} },
    featureHints: { maybeShowFeatureHint() {}, dismissFeatureHint() {} },
    profiles: { trackChoiceFor: () => null, recordTrackChoice() {} },
    channelLanguages: { load: () => ({ subEnabled: false }) },
    texts: { t: (key: string) => key, language: 'en' },
    activeProvider: { client: null },
    engagement: new EngagementEvents(),
    pictureInPicture,
    framesWorkers: new FramesWorkers(),
    playlists: { activePlaylist: null, accountOf: () => undefined },
    streamLocator: testLocator(services ?? {}),
    http: { post: unreachable, put: unreachable, delete: unreachable },
    playbackReports: { reportStarted() {}, reportFailed() {} },
    failedStreams: new FailedStreams(() => 'home'),
    qualityCeiling: { hlsBitrate: 'max', judgeSilence() {} },
    nowPlaying: new NowPlayingBridge(silentChannel),
    containerExtensions: { forget() {} },
    measuredQualities: { measuredQualityOf: () => null },
    introSegments: { fetchIntroSegments: async () => [] },
    tmdb: { seasonEpisodeOverviews: async () => null },
    ...services,
    platform: {
      createPlayer: scripted.createPlayer,
      // The same channel for any name; its invoke answers null.
      channel: () => silentChannel,
      http: { request: unreachable },
      preferences: { getInteger: () => undefined, set: async () => {} },
      surroundings: { onLifecycle: () => () => {} },
      ...services?.platform,
    },
  } as unknown as PlayerServices;
  const page = new PlayerScreenState({
    launch: { kind: 'film', streamUrl: 'http://tv.example/1', title: 'A film', ...launch } as PlayerLaunch,
    services: given,
    close,
  });
  // Registered before the start, so that the page is disposed of even if starting it or a later
  // expectation throws.
  onTestFinished(() => page.dispose());
  page.start();
  // Flushes microtasks without timers, because tests fake those.
  for (let turn = 0; turn < 20; turn++) await Promise.resolve();
  // `services` is the merged set that the page really uses, not the partial one that was passed
  // in.
  return { page, players: scripted, services: given, pictureInPicture, close };
}
