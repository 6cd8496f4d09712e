/*
 * Shows a film of the playlist on the shared explorer page and finds its similar titles. The outer
 * component remembers which film is on screen, and the inner one loads it and builds the list.
 * That list starts with the film's collection and is filled up with TMDB's suggestions. Choosing a
 * similar film that the playlist has changes the outer state, which replaces the inner page
 * without opening a new one.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useCatalogMatcher } from '#features/catalogue';
import { catalogDisplayTitle } from '#features/posters';
import type { VodMovie } from '#sources/catalogue/records.ts';
import { mergeRelatedTitles } from '../../data/title_lists.ts';
import type { SimilarTitle } from '../../data/title_view.ts';
import { useMovieDetail } from '../../data/use_playlist_title.ts';
import { useSimilarItems } from '../../data/use_similar_items.ts';
import { movieWatchState } from '../../data/watch_labels.ts';
import { useTitles } from '../../titles_services.ts';
import { ExplorerPlaylistPage } from './explorer_playlist_page.tsx';

/** The page of a playlist's film behind collections and filmographies. A similar film of the playlist takes its place. */
export function ExplorerMovieDetail({ movie }: { movie: VodMovie }) {
  // The prop only sets the first film. After that, `switchMovie` alone decides what is shown.
  const [shown, switchMovie] = useState(movie);
  // The key makes React build a new page for each stream, so the collection ids and other state of
  // the last film are not carried over.
  return <MoviePage key={shown.streamId} opened={shown} switchMovie={switchMovie} />;
}

function MoviePage({ opened, switchMovie }: { opened: VodMovie; switchMovie: (movie: VodMovie) => void }) {
  const { t } = useTranslation();
  const { films } = useTitles();
  const title = useMovieDetail(opened);
  const { tmdbId } = title.movie;
  const fromTmdb = useSimilarItems('movie', tmdbId, opened.streamId);
  // A collection film that TMDB also suggests is swapped for TMDB's record here. If both lists
  // have id 11, they then hold the same record under the same key.
  const similar = mergeRelatedTitles<SimilarTitle>({
    // TMDB's record is preferred, because providers often serve dead posters.
    first: useCollectionItems(tmdbId).map(
      (part) => fromTmdb.find((item) => item.tmdbId === part.tmdbId) ?? part,
    ),
    fill: fromTmdb,
    keyOf: (item) => item.tmdbId ?? item.id,
  });
  // Switches only if the playlist has the film. The result tells the shared page whether the tap
  // is dealt with; on false it opens a separate page.
  const showInPlace = (id: number) => {
    const other = films.match({ tmdbId: id })?.entry;
    if (other) switchMovie(other);
    return other !== undefined;
  };
  return (
    <ExplorerPlaylistPage
      title={title}
      watchState={movieWatchState(t, title.resumeEntry)}
      similar={similar}
      showInPlace={showInPlace}
    />
  );
}

/** The other films of a film's collection that the playlist has, in release order. */
function useCollectionItems(ownTmdbId: number | null) {
  const { tmdb } = useTitles();
  const matcher = useCatalogMatcher();
  // Empty until the request resolves, and it stays empty for a film without a TMDB id.
  const [ids, setIds] = useState<readonly number[]>([]);
  useEffect(() => {
    if (ownTmdbId) void tmdb.collectionMovieIds(ownTmdbId).then(setIds);
  }, [tmdb, ownTmdbId]);
  // Only ids are stored, and they are matched again in each render, so the result follows the
  // matcher. With ids 11, 12 and 13, own id 12 and only 13 in the playlist, the list has one
  // entry, `collection 13`.
  return ids.flatMap((tmdbId): SimilarTitle[] => {
    const movie = tmdbId !== ownTmdbId && matcher.matchMovie({ tmdbId });
    if (!movie) return [];
    return [
      {
        id: `collection ${tmdbId}`,
        kind: 'movie',
        tmdbId,
        title: catalogDisplayTitle(movie),
        imageUrl: movie.logo,
        backdropUrl: movie.backdropUrl,
        year: null,
        isAvailableInPlaylist: true,
      },
    ];
  });
}
