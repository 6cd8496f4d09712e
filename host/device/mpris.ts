/*
 * Publishes the host on the D-Bus session bus as an MPRIS media player. The page's metadata and
 * playback state come in through two setters, which store them and emit change signals, while the
 * getters compute the properties from what is stored. Commands from the desktop go the other way,
 * through the `send` callback. They change nothing here: the state follows only when the page
 * reports it.
 */
import { interface as dbus, sessionBus, Variant } from '@particle/dbus-next';
import type { NowPlayingMetadata } from '#platform/contract.ts';

const PATH = '/org/mpris/MediaPlayer2';
/** A position this far from the expected one is announced as a seek. */
const SEEK_MS = 1500;
/** For a film, the "next" and "previous" keys jump by this much. */
const JUMP_SECONDS = 10;

type SendCommand = (method: string, argument?: unknown) => void;

/**
 * Builds member descriptions for `configureMembers`: `readOnly('b', 'CanQuit')` gives `{ CanQuit:
 * { signature: 'b', access: 'read' } }`.
 */
const readOnly = (signature: string, ...names: string[]) =>
  Object.fromEntries(names.map((name) => [name, { signature, access: 'read' as const }]));
/**
 * MPRIS counts time in microseconds, and the library represents 64-bit integers as BigInt. 1500 ms
 * become `1500000n`.
 */
const microseconds = (milliseconds: number) => BigInt(Math.round(milliseconds * 1000));

/** The members of both interfaces have the names that MPRIS gives them. */
class MprisRoot extends dbus.Interface {
  readonly Identity = 'Korvello';
  readonly CanQuit = false;
  readonly CanRaise = false;
  readonly HasTrackList = false;
  readonly SupportedUriSchemes = [];
  readonly SupportedMimeTypes = [];

  /**
   * Both do nothing, in keeping with `CanRaise` and `CanQuit` being false.
   */
  Raise() {}
  Quit() {}
}
MprisRoot.configureMembers({
  properties: {
    ...readOnly('s', 'Identity'),
    ...readOnly('b', 'CanQuit', 'CanRaise', 'HasTrackList'),
    ...readOnly('as', 'SupportedUriSchemes', 'SupportedMimeTypes'),
  },
  methods: { Raise: {}, Quit: {} },
});

export class MprisPlayer extends dbus.Interface {
  readonly Rate = 1;
  readonly MinimumRate = 1;
  readonly MaximumRate = 1;
  readonly Volume = 1;
  readonly CanControl = true;
  readonly CanPlay = true;
  readonly CanPause = true;
  #metadata: NowPlayingMetadata | null = null;
  /**
   * Goes up when the title or subtitle changes, which gives every new track another id.
   */
  #track = 0;
  /**
   * The last reported position, with the `performance.now()` of that report in `at`.
   */
  #state = { isPlaying: false, positionMs: 0, at: 0 };

  constructor(
    private readonly send: SendCommand,
    readonly close: () => void,
  ) {
    super('org.mpris.MediaPlayer2.Player');
  }

  get PlaybackStatus() {
    // Without metadata the player is stopped, whatever the playback state says.
    return !this.#metadata ? 'Stopped' : this.#state.isPlaying ? 'Playing' : 'Paused';
  }
  get Position() {
    return microseconds(this.#positionMs);
  }
  get CanSeek() {
    // Comparing with `false` also rules out the case without metadata, where the left side is
    // undefined.
    return this.#metadata?.isLive === false;
  }
  get CanGoNext() {
    return Boolean(this.#metadata?.supportsSkip || this.#metadata?.supportsJumps);
  }
  get CanGoPrevious() {
    return this.CanGoNext;
  }
  get Metadata() {
    if (!this.#metadata) return {};
    const { title, subtitle, artworkUrl, durationMs } = this.#metadata;
    // An empty text or a duration of 0 spreads to nothing, so unknown values are left out instead
    // of being sent empty.
    return {
      'mpris:trackid': new Variant('o', this.#trackId),
      'xesam:title': new Variant('s', title),
      ...(subtitle && { 'xesam:artist': new Variant('as', [subtitle]) }),
      ...(artworkUrl && { 'mpris:artUrl': new Variant('s', artworkUrl) }),
      ...(durationMs && { 'mpris:length': new Variant('x', microseconds(durationMs)) }),
    };
  }

  Play() {
    this.send('onPlay');
  }
  Pause() {
    this.send('onPause');
  }
  Stop() {
    // The page is sent the same command as for a pause.
    this.send('onPause');
  }
  PlayPause() {
    this.send(this.#state.isPlaying ? 'onPause' : 'onPlay');
  }
  Next() {
    this.#step('onSkipNext', JUMP_SECONDS);
  }
  Previous() {
    this.#step('onSkipPrevious', -JUMP_SECONDS);
  }
  Seek(offset: bigint) {
    // The offset is relative and may be negative: `-5000000n` becomes -5 seconds.
    this.send('onJump', { seconds: Number(offset) / 1e6 });
  }
  SetPosition(trackId: string, position: bigint) {
    // A request that names an earlier track arrived too late and is dropped, or it would move the
    // current one.
    if (trackId === this.#trackId) this.send('onSeek', { positionMs: Math.round(Number(position) / 1000) });
  }
  /** A signal: calling it emits it. */
  Seeked(position: bigint) {
    return position;
  }

  setMetadata(metadata: NowPlayingMetadata | null) {
    if (metadata?.title !== this.#metadata?.title || metadata?.subtitle !== this.#metadata?.subtitle)
      this.#track++;
    // Has to be stored before the next line, whose getters compute the announced values from it.
    this.#metadata = metadata;
    const { Metadata, PlaybackStatus, CanSeek, CanGoNext, CanGoPrevious } = this;
    dbus.Interface.emitPropertiesChanged(
      this,
      {
        Metadata,
        PlaybackStatus,
        CanSeek,
        CanGoNext,
        CanGoPrevious,
      },
      [],
    );
  }

  setPlaybackState(isPlaying: boolean, positionMs: number) {
    // Measured against the expected position, so it must run before the state is replaced. If
    // 10,000 ms were reported while playing, 12,300 two seconds later is 300 off and passes as
    // normal progress, but 60,000 is announced as a seek.
    const hasJumped = Math.abs(positionMs - this.#positionMs) > SEEK_MS;
    const hasToggled = isPlaying !== this.#state.isPlaying;
    this.#state = { isPlaying, positionMs, at: performance.now() };
    if (hasToggled) dbus.Interface.emitPropertiesChanged(this, { PlaybackStatus: this.PlaybackStatus }, []);
    if (hasJumped) this.Seeked(microseconds(positionMs));
  }

  get #trackId() {
    return `/com/korvello/track/${this.#track}`;
  }

  get #positionMs() {
    const { isPlaying, positionMs, at } = this.#state;
    // While playing, the time since the last report is added, so the position advances between
    // reports. When paused it stands still.
    return positionMs + (isPlaying ? performance.now() - at : 0);
  }

  #step(skipCommand: string, seconds: number) {
    // Real skipping takes precedence over jumping. If the metadata allows neither, the key does
    // nothing.
    if (this.#metadata?.supportsSkip) this.send(skipCommand);
    else if (this.#metadata?.supportsJumps) this.send('onJump', { seconds });
  }
}
MprisPlayer.configureMembers({
  properties: {
    ...readOnly('s', 'PlaybackStatus'),
    ...readOnly('a{sv}', 'Metadata'),
    ...readOnly('x', 'Position'),
    ...readOnly('d', 'Rate', 'MinimumRate', 'MaximumRate', 'Volume'),
    ...readOnly('b', 'CanControl', 'CanPlay', 'CanPause', 'CanSeek', 'CanGoNext', 'CanGoPrevious'),
  },
  methods: {
    Play: {},
    Pause: {},
    Stop: {},
    PlayPause: {},
    Next: {},
    Previous: {},
    Seek: { inSignature: 'x' },
    SetPosition: { inSignature: 'ox' },
  },
  signals: { Seeked: { signature: 'x' } },
});

/**
 * Appears on the session bus as a media player. Playback never depends on the bus, so its errors are ignored.
 */
export function connectMpris(busAddress: string, send: SendCommand) {
  try {
    const bus = sessionBus({ busAddress });
    // Node throws an `error` event that has no listener, which would end the host when the bus
    // fails.
    bus.on('error', () => {});
    const player = new MprisPlayer(send, () => {
      // A call that still arrives would be answered on the closed connection, which throws.
      bus.send = () => {};
      bus.disconnect();
    });
    bus.export(PATH, new MprisRoot('org.mpris.MediaPlayer2'));
    bus.export(PATH, player);
    // The process id keeps the names of several running hosts apart.
    bus.requestName(`org.mpris.MediaPlayer2.korvello.instance${process.pid}`, 0).catch(() => {});
    return player;
  } catch {
    // The address is of a kind that the library does not know.
    return null;
  }
}
