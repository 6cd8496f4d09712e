import type { BackendTitle } from '#features/metadata';
import type { WantedTitle } from './matching/find_title.ts';
import { type CatalogueTitle, nameOfTitle } from './stores/title_index.ts';

/**
 * What a screen knows of the title that it wants to open. With an `entry`, that is the title; anything
 * else needs at least one id.
 */
export interface TitleLink extends WantedTitle {
  /** The catalogue's entry of the title, when the screen has it. Nothing is searched then. */
  readonly entry?: CatalogueTitle | undefined;
  readonly title: string;
  /** Shown until the page has loaded its own. */
  readonly genres?: readonly string[] | undefined;
  readonly overview?: string | null | undefined;
  readonly rating?: number | null | undefined;
  /** The day on which the playlist is expected to get the title, as its local midnight. */
  readonly estimatedArrival?: number | null | undefined;
  /** The backend's id of the title, as notifications carry it. It can stand in for both other ids. */
  readonly itemId?: string | undefined;
  /** The home rail that was tapped, such as "for_you". The click is reported for the recommendations. */
  readonly rail?: { readonly name: string; readonly position: number } | undefined;
}

export const linkToTitle = (title: CatalogueTitle): TitleLink => ({
  entry: title,
  kind: title.kind,
  tmdbId: title.tmdbId,
  title: nameOfTitle(title),
  posterUrl: title.posterUrl,
  backdropUrl: title.backdropUrl,
});

export const linkToBackendTitle = (title: BackendTitle): TitleLink => ({
  ...title,
  itemId: title.tmdbId ? undefined : title.id || undefined,
});

export interface PersonLink {
  readonly tmdbId: number;
  readonly name: string;
  readonly photoUrl?: string | undefined;
  /** Shown behind the page in wide windows. */
  readonly backdropUrl?: string | undefined;
}

export interface CollectionLink {
  /** The id of a curated list of the home's feed. */
  readonly id: string;
}

export interface TitleLinkKinds {
  title: TitleLink;
  person: PersonLink;
  collection: CollectionLink;
}

/**
 * Opens the page of a title, a person or a collection. Features that come before these pages in the import
 * order use it; `src/app` finds the page in the `titleLinks` of its places.
 */
export interface TitleLinks {
  /** Resolves when the page has closed. */
  open<Name extends keyof TitleLinkKinds>(name: Name, link: TitleLinkKinds[Name]): Promise<void>;
}
