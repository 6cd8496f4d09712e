/** `swr` shows what is stored, up to a week old, and refreshes it in the background. */
export type SwrMode = 'cacheFirstOrFetch' | 'swr' | 'forceFresh';

export interface LoadOptions {
  mode?: SwrMode;
  /** The same as the mode `forceFresh`. */
  force?: boolean;
}

/** Records the state in which a load began. Its response is dropped if the store has been reset since. */
export interface LoadTicket {
  readonly generation: number;
  readonly playlistId: string | null;
}
