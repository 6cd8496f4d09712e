import type { TitleKind } from '#core/titles.ts';
import type { VersionOption } from '#text/version_menu.ts';

/**
 * The catalogue of a playlist. Records are plain data, so that they cross to workers and into files as they
 * are, and are never changed: lists of them are replaced whole.
 */
export interface CatalogueItems {
  movie: Film;
  series: Series;
  channel: LiveChannel;
}

/** A film or a series with its versions, the best one first. */
export interface PlaylistTitle {
  readonly kind: TitleKind;
  /** The best version's id. `rawName` and a film's container are that version's too. */
  readonly id: number;
  readonly name: string;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  /** The main category of its first stream. */
  readonly categoryId: string | null;
  /** Empty when a film is in only one category. */
  readonly categoryIds: readonly string[];
  readonly rating: number | null;
  /** When the film was added or the series last changed, as the provider writes it. */
  readonly addedAt: string | null;
  readonly tmdbId: number | null;
  readonly rawName: string | null;
  /** One for each of `versions`; empty in light lists. */
  readonly rawNames: readonly string[];
  /**
   * Only on the copy that a category's list opens: its categories, one of whose
   * versions plays. See `openedIn`.
   */
  readonly openedIn?: string;
  readonly versions: readonly TitleVersion[];
}

/** One playable version of a film or series. Their order is the ranking. */
export interface TitleVersion {
  readonly id: number;
  readonly quality: string;
  readonly isBackup: boolean;
  /** False when the name has no quality label and "SD" is only the default. */
  readonly qualityKnown: boolean;
  /** Absent when they are all of the title's. A category can tell the language. */
  readonly categoryIds?: readonly string[];
}

export interface Film extends PlaylistTitle {
  readonly kind: 'movie';
  readonly displayName: string | null;
  readonly isAdult: boolean;
  /** Null for "mp4". */
  readonly containerExtension: string | null;
  readonly versions: readonly FilmVersion[];
}

export interface FilmVersion extends TitleVersion {
  readonly label: string;
  readonly rank: number;
  readonly containerExtension: string;
}

/** Each of its versions is a series of the provider. */
export interface Series extends PlaylistTitle {
  readonly kind: 'series';
  readonly plot: string | null;
  readonly cast: string | null;
  readonly director: string | null;
  readonly genre: string | null;
  readonly releaseDate: string | null;
  readonly episodeRunTime: string | null;
}

/** A live channel with one stream for each quality, the best one first. */
export interface LiveChannel {
  readonly streamId: number;
  readonly name: string;
  /** The name that the user gave it. */
  readonly displayName: string | null;
  readonly logo: string | null;
  readonly categoryId: string | null;
  readonly categoryIds: readonly string[];
  readonly epgChannelId: string | null;
  readonly added: string | null;
  readonly isAdult: boolean;
  /** Their rank is 0 in lists built on the device. `liveQualityRank` handles that case. */
  readonly versions: readonly ChannelVersion[];
  /** Its streams that are not offered, because another one has their quality. */
  readonly otherStreamIds: readonly number[];
  /** See `favouriteKeys`. Empty for most channels. */
  readonly formerNames: readonly string[];
}
export type ChannelVersion = Readonly<VersionOption>;

export interface Category {
  readonly id: string;
  readonly name: string;
  /**
   * The name with its provider's dividers, where they say more: "EN | CINES" is
   * something else than "EN CINES".
   */
  readonly dividedName?: string;
  /** The provider gives it no name. This one is in the viewer's language. */
  readonly isUnnamed?: boolean;
}
