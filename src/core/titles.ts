export type TitleKind = 'movie' | 'series';

/**
 * A film, a series or an episode of one playlist. Its id means nothing in another playlist. It is text,
 * because not every provider has numbers; the catalogue and the stored forms that need a number convert it.
 */
export interface PlaylistItem {
  readonly playlistId: string;
  readonly id: string;
}

/**
 * What every record of a film or series has in common, wherever it comes from. Records
 * extend it where they are parsed.
 */
export interface KnownTitle {
  readonly kind: TitleKind;
  /** Null when unknown, never 0. */
  readonly tmdbId: number | null;
  /** The name that the record came with. Screens draw what the lookup in `metadata` says. */
  readonly title: string;
  /** The playlist's own name, by which progress and bookmarks recognise the title. */
  readonly listedName?: string | undefined;
  readonly year: number | null;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly item?: PlaylistItem | undefined;
}

/** Tells the titles of one list apart. */
export const keyOfTitle = ({
  kind,
  tmdbId,
  title,
}: Pick<KnownTitle, 'tmdbId' | 'title'> & { readonly kind: string }) => `${kind} ${tmdbId ?? title}`;

/**
 * What a title looks like, as far as that is known. `TitlePicture` decides what to draw of it. Either address
 * may be wrong: many providers hand out a wide picture as poster.
 */
export interface TitleLook {
  /** Null while it is asked for. */
  readonly name: string | null;
  readonly posterUrl: string | null;
  /** The wide picture. Undefined while it is asked for. */
  readonly backdropUrl: string | null | undefined;
}

/** The look that a record came with. Screens that draw many titles ask `useShownTitle`, which knows more. */
export const lookOf = ({
  title,
  posterUrl,
  backdropUrl = null,
}: Pick<KnownTitle, 'title' | 'posterUrl'> & Partial<Pick<KnownTitle, 'backdropUrl'>>): TitleLook => ({
  name: title,
  posterUrl,
  backdropUrl,
});

/** Whether a record names a picture. Film data may have one all the same. */
export const hasPicture = ({ posterUrl, backdropUrl }: Pick<TitleLook, 'posterUrl' | 'backdropUrl'>) =>
  Boolean(posterUrl || backdropUrl);

/** A film or an episode whose address can be asked for. */
export interface WantedFile {
  readonly kind: 'movie' | 'episode';
  readonly item: PlaylistItem;
  readonly containerExtension: string;
  /** Both help to find a film on a portal. */
  readonly categoryId?: string | null;
  readonly name?: string;
}
/** A channel, or a past programme of it. */
interface WantedChannel {
  readonly kind: 'live';
  readonly item: PlaylistItem;
  readonly replay?: { readonly start: string; readonly durationMin: number } | undefined;
}
export type WantedStream = WantedFile | WantedChannel;

export const isSameItem = (a: PlaylistItem, b: PlaylistItem) =>
  a.id === b.id && a.playlistId === b.playlistId;

/** Returns null for an id that is no number, which neither the catalogue nor the stored forms can hold. */
export const numericId = ({ id }: Pick<PlaylistItem, 'id'>) => (/^\s*\d+\s*$/.test(id) ? Number(id) : null);

/**
 * The number by which the catalogue knows the item. Null for another playlist's, because it
 * holds only the active one.
 */
export const catalogueIdOf = (item: PlaylistItem, activePlaylistId: string | null | undefined) =>
  item.playlistId === (activePlaylistId ?? '') ? numericId(item) : null;
