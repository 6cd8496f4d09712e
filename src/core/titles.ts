export type TitleKind = 'movie' | 'series';

/**
 * A film, a series or an episode of one playlist. Its id means nothing in another playlist. It is text, because not every
 * provider has numbers; the catalogue and the stored forms that need a number convert it.
 */
export interface PlaylistItem {
  readonly playlistId: string;
  readonly id: string;
}

/** A film or an episode whose address can be asked for. */
export interface WantedStream {
  readonly kind: 'movie' | 'episode';
  readonly item: PlaylistItem;
  readonly containerExtension: string;
  /** Helps to find a film on a portal. */
  readonly categoryId?: string | null;
}

export const isSameItem = (a: PlaylistItem, b: PlaylistItem) =>
  a.id === b.id && a.playlistId === b.playlistId;

/** Returns null for an id that is no number, which neither the catalogue nor the stored forms can hold. */
export const numericId = ({ id }: Pick<PlaylistItem, 'id'>) => (/^\s*\d+\s*$/.test(id) ? Number(id) : null);

/** The number by which the catalogue knows the item. Null for another playlist's, because it holds only the active one. */
export const catalogueIdOf = (item: PlaylistItem, activePlaylistId: string | null | undefined) =>
  item.playlistId === (activePlaylistId ?? '') ? numericId(item) : null;
