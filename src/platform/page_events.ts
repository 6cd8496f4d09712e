import type { NetworkLink, PageFunctions, PlayerEvent, SocketEvent } from './contract.ts';

type Listener<Given extends unknown[]> = (...given: Given) => void;
export type ChannelHandler = (method: string, argument: unknown) => unknown;

/** What the host calls, handed on to whoever listens. */
export class PageEvents implements PageFunctions {
  readonly players = new Map<string, Listener<[PlayerEvent]>>();
  readonly sockets = new Map<number, Listener<[SocketEvent]>>();
  readonly network = new Set<Listener<[NetworkLink[]]>>();
  readonly links = new Set<Listener<[]>>();
  readonly channels = new Map<string, ChannelHandler>();

  playerEvent(player: string, event: PlayerEvent) {
    this.players.get(player)?.(event);
  }

  socketEvent(id: number, event: SocketEvent) {
    this.sockets.get(id)?.(event);
  }

  networkChanged(links: NetworkLink[]) {
    for (const listener of [...this.network]) listener(links);
  }

  linkArrived() {
    for (const listener of [...this.links]) listener();
  }

  async channelCalled(channel: string, method: string, argument?: unknown) {
    return this.channels.get(channel)?.(method, argument);
  }
}
