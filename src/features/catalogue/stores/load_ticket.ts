/** `swr` shows what is stored, up to a week old, and refreshes it in the background. */
export type SwrMode = 'cacheFirstOrFetch' | 'swr' | 'forceFresh';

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
