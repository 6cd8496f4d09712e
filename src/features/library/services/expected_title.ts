import { isSavedTitle } from '#text/title_keys.ts';

/** What the caller knows of the title behind a stream id. Playlists reuse their ids for other titles. */
export interface ExpectedTitle {
  readonly tmdbId?: number | null | undefined;
  readonly title?: string | null | undefined;
}

/** False only if the TMDB ids, or failing those the titles, contradict each other. */
export function isExpectedTitle(entry: ExpectedTitle, { tmdbId, title }: ExpectedTitle = {}) {
  if (entry.tmdbId && tmdbId) return entry.tmdbId === tmdbId;
  return !entry.title || !title || isSavedTitle(entry.title, title);
}
