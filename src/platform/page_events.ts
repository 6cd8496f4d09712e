import type {
  NetworkLink,
  PageFunctions,
  PlayerEvent,
  PreferenceChange,
  SocketEvent,
  TransferReport,
} from './contract.ts';

type Listener<Given extends unknown[]> = (...given: Given) => void;
export type ChannelHandler = (method: string, argument: unknown) => unknown;

/** The close code of a WebSocket that ended without a close frame. */
const CUT_OFF = 1006;

/** Dispatches the host's calls to the page's listeners. */
export class PageEvents implements PageFunctions {
  readonly players = new Map<string, Listener<[PlayerEvent, opening?: number]>>();
  readonly sockets = new Map<number, Listener<[SocketEvent]>>();
  readonly preferences = new Set<Listener<[changes: PreferenceChange[], isOwn: boolean]>>();
  readonly network = new Set<Listener<[NetworkLink[]]>>();
  readonly transfers = new Set<Listener<[TransferReport]>>();
  readonly links = new Set<Listener<[]>>();
  readonly channels = new Map<string, ChannelHandler>();
  /** Functions that restore the host's state after a reconnect, before any other call is sent. */
  readonly restorers = new Set<() => Promise<unknown>>();

  playerEvent(player: string, event: PlayerEvent, opening?: number) {
    const listener = this.players.get(player);
    // Forget a crashed player, so that it is not reported again if the host exits too.
    if (event.kind === 'crashed') this.players.delete(player);
    tell([listener], event, opening);
  }

  socketEvent(id: number, event: SocketEvent) {
    tell([this.sockets.get(id)], event);
  }

  preferencesChanged(changes: PreferenceChange[], isOwn: boolean) {
    tell(this.preferences, changes, isOwn);
  }

  networkChanged(links: NetworkLink[]) {
    tell(this.network, links);
  }

  transferReported(report: TransferReport) {
    tell(this.transfers, report);
  }

  linkArrived() {
    tell(this.links);
  }

  async channelCalled(channel: string, method: string, argument?: unknown) {
    return this.channels.get(channel)?.(method, argument);
  }

  /** Players and sockets live in the host and ended with it. */
  connectionLost() {
    for (const player of [...this.players.keys()]) this.playerEvent(player, { kind: 'crashed' });
    for (const id of [...this.sockets.keys()]) this.socketEvent(id, { kind: 'closed', code: CUT_OFF });
  }

  /** Also checks for deep links that arrived while the page was disconnected. */
  async connectionRestored() {
    await Promise.allSettled([...this.restorers].map((restore) => restore()));
    this.linkArrived();
  }
}

function tell<Given extends unknown[]>(listeners: Iterable<Listener<Given> | undefined>, ...given: Given) {
  for (const listener of [...listeners]) {
    try {
      listener?.(...given);
    } catch (error) {
      // A listener's bug is rethrown separately, so that it is reported here and not to the host.
      queueMicrotask(() => {
        throw error;
      });
    }
  }
}
