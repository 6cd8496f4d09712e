import type { TitleKind } from '#core/titles.ts';
import {
  type CatalogueServices,
  type CatalogueTitle,
  catalogueEntryMatches,
  isSameTitle,
  isTmdbId,
  nameOfTitle,
  type TitleLink,
  type TitleQuery,
  tmdbIdsConflict,
} from '#features/catalogue';
import { placeholderMovie, placeholderSeries, type WatchedTitle } from '#sources/catalogue/placeholders.ts';

export type Catalogue = Pick<CatalogueServices, 'films' | 'series' | 'catalogMatcher'>;

/** The same lookups for films and for series. */
export function lookupsOf({ films, series, catalogMatcher }: Catalogue, kind: TitleKind) {
  const isSeries = kind === 'series';
  return {
    canTrustMiss: isSeries ? series.canTrustSeriesMiss : films.canTrustMovieMiss,
    byId: (id: number) => (isSeries ? series.seriesById(id) : films.movieById(id)),
    checked: (id: number, { title, tmdbId }: TitleQuery) =>
      isSeries
        ? series.seriesByIdChecked(id, title ?? null, tmdbId ?? null)
        : films.movieByIdChecked(id, title ?? null, tmdbId ?? null),
    /** Leaves out hidden categories, unlike the others. */
    match: (query: TitleQuery) =>
      isSeries ? catalogMatcher.matchSeries(query) : catalogMatcher.matchMovie(query),
    byTmdbId: (id: number | null | undefined) =>
      isTmdbId(id) ? (isSeries ? series.seriesByTmdbId(id) : films.movieByTmdbId(id)) : null,
    byName: (name: string) => (isSeries ? series.findSeriesByName(name) : films.findMovieByName(name)),
    loadDetail: (id: number) => (isSeries ? series.loadSeriesInfo(id) : films.loadMovieInfo(id)),
    placeholder: isSeries ? placeholderSeries : placeholderMovie,
  };
}

/**
 * Finds the active playlist's entry for a link. Without one, `playlistItemId` is the link's id if a catalogue that is
 * still incomplete may yet turn out to have the title under it.
 */
export function findLinkedTitle(
  catalogue: Catalogue,
  link: TitleLink,
): { entry: CatalogueTitle | null; playlistItemId?: number | undefined } {
  const { playlistItemId: id, tmdbId, title } = link;
  const own = lookupsOf(catalogue, link.kind);
  const other = link.sameKindOnly ? null : lookupsOf(catalogue, link.kind === 'series' ? 'movie' : 'series');
  // Films and series are numbered apart, by providers and by TMDB, so across kinds only the name proves anything.
  const ifSameName = (entry: CatalogueTitle | null | undefined) =>
    entry && title.trim() && isSameTitle(nameOfTitle(entry), title) ? entry : null;
  const ifSameTitle = (entry: CatalogueTitle | null | undefined) =>
    tmdbIdsConflict(entry?.tmdbId, tmdbId) ? null : ifSameName(entry);

  const checked = id ? own.checked(id, link) : null;
  const entry = checked?.item ?? (id ? ifSameTitle(other?.byId(id)) : null) ?? own.match(link);
  if (entry || own.canTrustMiss) return { entry };
  return {
    entry:
      own.byTmdbId(tmdbId) ??
      ifSameName(other?.byTmdbId(tmdbId)) ??
      ifSameTitle(own.byName(title)) ??
      ifSameTitle(other?.byName(title)),
    playlistItemId: checked?.idMismatch ? undefined : id,
  };
}

export interface CandidateStream {
  readonly streamId: string | number | null | undefined;
  readonly playlistId: string | null | undefined;
}

/** Prefers a stream that is known to be in the active playlist to one that names no playlist. */
export function chooseCandidateStream(
  candidates: readonly CandidateStream[],
  activePlaylistId: string,
  hasOnePlaylist: boolean,
) {
  const usable = candidates.filter(
    ({ streamId, playlistId }) =>
      /^[1-9]\d*$/.test(String(streamId)) && (!playlistId || playlistId === activePlaylistId),
  );
  const chosen = usable.find(({ playlistId }) => playlistId || hasOnePlaylist) ?? usable[0];
  return chosen ? Number(chosen.streamId) : null;
}

/**
 * Returns the entry with this id if it really is the title. An id that the loaded catalogue lacks, as on a portal, is
 * checked with the provider and gives a stand-in entry.
 */
export async function verifyCopy(
  lookups: ReturnType<typeof lookupsOf>,
  id: number,
  wanted: WatchedTitle,
  otherName: string,
): Promise<CatalogueTitle | null> {
  const names = [wanted.title, otherName];
  const listed = lookups.byId(id);
  if (listed) return catalogueEntryMatches(listed, names, wanted.tmdbId) ? listed : null;
  const detail = await lookups.loadDetail(id);
  const isSame =
    detail && names.some((name) => isSameTitle(detail.name ?? '', name, detail.tmdbId, wanted.tmdbId));
  return isSame ? lookups.placeholder(id, wanted) : null;
}
