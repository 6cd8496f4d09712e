import { dropOldest } from '#core/drop_oldest.ts';
export type StreamHeaderMap = Readonly<Record<string, string>>;

const MOST_ADDRESSES = 256;

/** The request headers for opening streams. Provider clients register them, and the player looks them up. */
export class StreamHeaders {
  /** The default user agent for streams. Null until it is known. */
  userAgent: string | null = null;
  readonly #byAddress = new Map<string, StreamHeaderMap>();
  #portal: { headers: StreamHeaderMap; hosts: Set<string> } | null = null;

  /** The set-top box portal in use, or none. Its headers hold a login, so they go to no other provider. */
  setPortal(portal: { address: string; headers: StreamHeaderMap } | null) {
    this.#portal = portal && { headers: portal.headers, hosts: new Set(hostOf(portal.address)) };
  }

  /**
   * Registers the headers of a link from the active portal. Other links to that
   * host get the portal's headers.
   */
  rememberStreamHeaders(address: string, headers: StreamHeaderMap) {
    if (!address || Object.keys(headers).length === 0) return;
    this.#byAddress.delete(address);
    this.#byAddress.set(address, { ...headers });
    dropOldest(this.#byAddress, MOST_ADDRESSES);
    for (const host of hostOf(address)) this.#portal?.hosts.add(host);
  }

  /** When another playlist comes into use, or the user leaves. */
  clearStreamHeaders() {
    this.#byAddress.clear();
  }

  /** Null means the player's default headers. */
  streamHeadersFor(address: string): StreamHeaderMap | null {
    const usual = this.userAgent === null ? null : { 'User-Agent': this.userAgent };
    const own = this.#byAddress.get(address);
    if (own) return { ...usual, ...own };
    if (hostOf(address).some((host) => this.#portal?.hosts.has(host))) return this.#portal!.headers;
    return usual;
  }
}

/** Without the port, since streams often come from another one. Empty for what is no address. */
const hostOf = (address: string) =>
  URL.canParse(address) ? [new URL(address).hostname].filter(Boolean) : [];
