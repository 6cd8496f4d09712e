/** `swr` shows what is stored, up to a week old, and refreshes it in the background unless it is fresh. */
export type SwrMode = 'cacheFirstOrFetch' | 'swr' | 'forceFresh';

/** Lists that are younger are left alone by a start and by a return to the window. */
export const FRESH_MS = 600_000;

export interface LoadOptions {
  mode?: SwrMode;
  /** The viewer asks: like the mode `forceFresh`, and even a provider that has just failed is asked again. */
  force?: boolean;
}

/** Records the state in which a load began. Its response is dropped if the store has been reset since. */
export interface LoadTicket {
  readonly generation: number;
  readonly playlistId: string | null;
}

export interface LoadTickets {
  /** Increases with every reset, which makes earlier requests stale. */
  readonly loadGeneration: number;
  takeTicket(): LoadTicket;
  isStale(ticket: LoadTicket): boolean;
}
