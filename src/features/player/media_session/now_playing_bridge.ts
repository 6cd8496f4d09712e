import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { NowPlayingMetadata } from '#platform/contract.ts';
import type { HostChannel } from '#platform/platform.ts';

export type NowPlayingCommand =
  | { readonly kind: 'play' | 'pause' | 'skipNext' | 'skipPrevious' }
  | { readonly kind: 'seek'; readonly positionSeconds: number }
  | { readonly kind: 'jump'; readonly offsetSeconds: number };

export interface NowPlayingSession {
  setMetadata(metadata: NowPlayingMetadata): void;
  setPlaybackState(playing: boolean, positionMs: number): void;
  deactivateSession(): void;
}

/** Connects the player to the system's media session: media keys and the desktop's media widget. */
export class NowPlayingBridge {
  #current: NowPlayingSession | null = null;

  constructor(private readonly channel: HostChannel) {}

  /** Takes the session over. A page that is still closing can then no longer change or end it. */
  activateSession(onCommand: (command: NowPlayingCommand) => void) {
    const send = (method: string, argument?: unknown) => {
      if (this.#current === session) this.channel.invoke(method, argument).catch(ignoreExpectedFailure);
    };
    const session: NowPlayingSession = {
      setMetadata: (metadata) => send('setMetadata', metadata),
      setPlaybackState: (playing, positionMs) => send('setPlaybackState', { playing, positionMs }),
      deactivateSession: () => {
        if (this.#current !== session) return;
        send('clear');
        send('deactivateSession');
        this.#current = null;
        this.channel.handle(null);
      },
    };
    this.#current = session;
    this.channel.handle((method, argument) => {
      const command = readCommand(method, isObject(argument) ? argument : {});
      if (command) onCommand(command);
    });
    send('activateSession');
    return session;
  }
}

function readCommand(
  method: string,
  { positionMs, seconds }: Record<string, unknown>,
): NowPlayingCommand | null {
  switch (method) {
    case 'onPlay':
      return { kind: 'play' };
    case 'onPause':
      return { kind: 'pause' };
    case 'onSkipNext':
      return { kind: 'skipNext' };
    case 'onSkipPrevious':
      return { kind: 'skipPrevious' };
    case 'onSeek':
      return typeof positionMs === 'number' ? { kind: 'seek', positionSeconds: positionMs / 1000 } : null;
    case 'onJump':
      return typeof seconds === 'number' ? { kind: 'jump', offsetSeconds: seconds } : null;
    default:
      return null;
  }
}
