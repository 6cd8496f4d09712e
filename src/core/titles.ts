export type TitleKind = 'movie' | 'series';

/**
 * A film, a series or an episode of one playlist. Its id means nothing in another playlist. It is text, because not every
 * provider has numbers; the catalogue and the stored forms that need a number convert it.
 */
export interface PlaylistItem {
  readonly playlistId: string;
  readonly id: string;
}
