/** `swr` shows what is stored, up to a week old, and refreshes it in the background. */
export type SwrMode = 'cacheFirstOrFetch' | 'swr' | 'forceFresh';

export interface LoadOptions {
  mode?: SwrMode;
  /** The viewer wants it anew: the same as `forceFresh`. */
  force?: boolean;
}

/** What a load was started for. Once the provider serves something else, the answer is dropped. */
export interface LoadTicket {
  readonly generation: number;
  readonly playlistId: string | null;
}
