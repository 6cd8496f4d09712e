import { setTimeout as wait } from 'node:timers/promises';

export interface ViewerAccount {
  username: string;
  password: string;
  /** The MAC address that may use the portal. */
  mac: string;
  status: 'Active' | 'Banned' | 'Disabled' | 'Expired';
  /** The most streams that may be open at once. */
  connections: number;
}

export const VIEWERS: readonly ViewerAccount[] = [
  { username: 'demo', password: 'demo', mac: '00:1A:79:00:00:01', status: 'Active', connections: 4 },
  { username: 'single', password: 'single', mac: '00:1A:79:00:00:02', status: 'Active', connections: 1 },
  { username: 'expired', password: 'expired', mac: '00:1A:79:00:00:03', status: 'Expired', connections: 1 },
  { username: 'banned', password: 'banned', mac: '00:1A:79:00:00:04', status: 'Banned', connections: 1 },
];

interface Connection {
  stop(): void;
  /** True for HLS, where no closing connection marks the end of the viewing. */
  isInPieces: boolean;
  lastAskedMs: number;
}

/** Grace period for zapping, which opens the new stream before the old one has closed. */
const CHANGE_MS = 1000;
const PIECES_END_AFTER_MS = 10_000;

/** Accounts of the provider and what they watch. */
export class Viewers {
  readonly #habits: { readonly endsOldest: boolean };
  readonly #viewers: ViewerAccount[] = VIEWERS.map((viewer) => ({ ...viewer }));
  readonly #connections = new Map<ViewerAccount, Map<string | symbol, Connection>>();

  constructor(habits: { readonly endsOldest: boolean }) {
    this.#habits = habits;
  }

  byPassword = (username = '', password = '') =>
    this.#viewers.find((viewer) => viewer.username === username && viewer.password === password);
  byMac = (mac: string) => this.#viewers.find((viewer) => viewer.mac === mac.toUpperCase());

  change(username: string, changes: Partial<ViewerAccount>) {
    const viewer = this.#viewers.find((one) => one.username === username);
    if (viewer) Object.assign(viewer, changes);
  }

  active(viewer: ViewerAccount) {
    return this.#of(viewer).size;
  }

  /** Returns a function that releases the connection, or null when too many are open. */
  async connect(viewer: ViewerAccount, stop: () => void) {
    if (this.#habits.endsOldest) return this.replaceOldest(viewer, stop);
    const open = this.#of(viewer);
    for (let waited = 0; open.size >= viewer.connections; waited += 50) {
      if (waited >= CHANGE_MS) return null;
      await wait(50);
    }
    return this.#open(viewer, stop);
  }

  /** The same where a new stream ends the oldest one. */
  replaceOldest(viewer: ViewerAccount, stop: () => void) {
    this.#endOldest(viewer);
    return this.#open(viewer, stop);
  }

  /** Registers an HLS request. Returns false when a newer stream has taken this one's place. */
  askPieces(viewer: ViewerAccount, stream: string, isStart: boolean) {
    const open = this.#of(viewer);
    const known = open.get(stream);
    if (known) known.lastAskedMs = Date.now();
    if (known || !isStart) return known !== undefined;
    if (this.#habits.endsOldest) this.#endOldest(viewer);
    for (const [key, { isInPieces }] of open) {
      if (open.size < viewer.connections) break;
      if (isInPieces) open.delete(key);
    }
    if (open.size >= viewer.connections) return false;
    open.set(stream, { stop() {}, isInPieces: true, lastAskedMs: Date.now() });
    return true;
  }

  /** Cuts off all open streams. */
  stopStreams() {
    for (const open of this.#connections.values()) for (const { stop } of [...open.values()]) stop();
  }

  #open(viewer: ViewerAccount, stop: () => void) {
    const open = this.#of(viewer);
    const key = Symbol();
    open.set(key, { stop, isInPieces: false, lastAskedMs: 0 });
    return () => void open.delete(key);
  }

  #endOldest(viewer: ViewerAccount) {
    const open = this.#of(viewer);
    for (const [key, { stop }] of open) {
      if (open.size < viewer.connections) break;
      open.delete(key);
      stop();
    }
  }

  #of(viewer: ViewerAccount) {
    let open = this.#connections.get(viewer);
    if (!open) {
      open = new Map();
      this.#connections.set(viewer, open);
    }
    const oldest = Date.now() - PIECES_END_AFTER_MS;
    for (const [key, { isInPieces, lastAskedMs }] of open) {
      if (isInPieces && lastAskedMs < oldest) open.delete(key);
    }
    return open;
  }
}
