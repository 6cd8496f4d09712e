import { networkInterfaces } from 'node:os';
import type { NetworkInterface, NetworkLink, PageFunctions } from '#platform/contract.ts';
import type { PageLink } from '../abilities.ts';

const LOOK_AGAIN_MS = 2_000;
/**
 * The prefix of an interface name gives its kind on Linux. Container bridges do not count as a connection.
 */
const KINDS: [names: RegExp, kind: NetworkLink | null][] = [
  [/^(docker|br-|veth|virbr|vbox|vmnet|lxc|lxd|cni|podman)/, null],
  [/^wl/, 'wifi'],
  [/^(en|eth)/, 'ethernet'],
  [/^(ww|ppp|rmnet|usb)/, 'mobile'],
];

/** The interfaces that are up and have an address. */
export const readInterfaces = (): NetworkInterface[] =>
  Object.entries(networkInterfaces()).map(([name, addresses = []]) => ({
    name,
    addresses: addresses.map(({ address }) => address),
  }));

/** Tracks this machine's network connections and notifies every page of changes. */
export class NetworkLinks {
  readonly #pages = new Set<PageFunctions>();
  #told = '';
  #timer: NodeJS.Timeout | undefined;

  /**
   * Set `countsLoopback` when the services run on this machine, so that it counts
   * as online without a network.
   */
  constructor(
    private readonly countsLoopback: boolean,
    private readonly read = readInterfaces,
  ) {}

  get current(): NetworkLink[] {
    const outside = this.read().filter(({ addresses }) => !addresses.every(isLoopback));
    const kinds = outside.map(({ name }) => {
      const known = KINDS.find(([names]) => names.test(name));
      return known ? known[1] : 'other';
    });
    const links = [...new Set(kinds)].filter((kind) => kind !== null);
    return links.length === 0 && this.countsLoopback ? ['other'] : links;
  }

  connect({ page, gone }: PageLink) {
    if (this.#pages.size === 0) this.#start();
    this.#pages.add(page);
    gone.addEventListener('abort', () => {
      this.#pages.delete(page);
      if (this.#pages.size === 0) clearInterval(this.#timer);
    });
  }

  /** Polls, because Node has no netlink sockets for change events. One poll takes microseconds. */
  #start() {
    this.#told = this.current.join();
    this.#timer = setInterval(() => {
      const links = this.current;
      if (links.join() === this.#told) return;
      this.#told = links.join();
      for (const page of this.#pages) page.networkChanged(links);
    }, LOOK_AGAIN_MS);
    this.#timer.unref();
  }
}

export const isLoopback = (address: string) => /^(127\.|::1$|\[::1\]$|localhost$)/i.test(address);
