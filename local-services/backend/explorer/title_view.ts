import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import type { HiddenIds } from '#text/hidden_ids.ts';
import { languageRank } from '#text/language_rank.ts';
import { profileOf, type SignedIn } from '../calls.ts';
import { type FilmData, FilmDatabase } from '../film_data/film_database.ts';
import type { FilmKey } from '../film_data/film_key.ts';
import type { Details, Kind, Summary } from '../film_data/film_records.ts';
import { type Playlist, playlistFor, playlistsOf } from '../playlists.ts';
import { hiddenTitlesOf } from '../profiles.ts';
import { PLAYLIST_KINDS } from '../provider_clients/playlist_kinds.ts';
import { type HasFilmData, type Matchings, MOST_PLAYLISTS, type PlaylistMatching } from './matching.ts';
import type { Version } from './playlist_titles.ts';

const MOST_COMPANIES = 3;

export interface ExplorerParts {
  filmDatabase: FilmDatabase;
  filmKey: Pick<FilmKey, 'known' | 'isRefused'>;
  matchings: Matchings;
  hasFilmData: HasFilmData;
}

/** Knows no title at all. It answers for playlists that the configured film database does not describe. */
const NO_FILM_DATA = new FilmDatabase();

/** Film data in the caller's language, for titles of the active playlist unless another is given. */
export const filmsFor = (
  context: Context<SignedIn>,
  { filmDatabase, hasFilmData }: ExplorerParts,
  playlist = playlistFor(context),
) =>
  (hasFilmData(playlist ?? undefined) ? filmDatabase : NO_FILM_DATA).inLanguage(
    context.req.header('Accept-Language'),
  );

/** Prepares the view for a call: its language, and the active playlist unless another is given. */
export async function openTitleView(
  context: Context<SignedIn>,
  parts: ExplorerParts,
  playlist = playlistFor(context),
) {
  const matching = playlist ? parts.matchings.of(playlist) : undefined;
  await matching?.prepare();
  const films = filmsFor(context, parts, playlist).alsoNamedIn(matching?.titles?.languages ?? []);
  return new TitleView(films, playlist ?? undefined, matching, viewerOf(context, playlist, matching));
}

function viewerOf(
  context: Context<SignedIn>,
  playlist: Playlist | null,
  matching: PlaylistMatching | undefined,
): Viewer {
  const { id } = profileOf(context);
  const chosen = playlist && hiddenTitlesOf(context.var.household, id, playlist.id);
  return { id, hidden: chosen && matching?.own?.hiddenBy(chosen) };
}

/**
 * The views that have a title: that of the active playlist, or else those of the household's other ones.
 * Reading those playlists begins with the first title that the active one lacks. Meanwhile they count as
 * having it, but still checking.
 */
export async function viewsWith(
  title: Summary,
  view: TitleView,
  context: Context<SignedIn>,
  parts: ExplorerParts,
) {
  if (view.isAvailable(title) || view.isChecking(title) || view.isHidden(title)) return [view];
  // Devices read portals and the episodes of lists themselves, and only those of the active playlist.
  const canPlay = ({ type, status }: Playlist) =>
    status !== 'OFFLINE' && PLAYLIST_KINDS[type].playable.includes(title.kind);
  const others = playlistsOf(context.var.household)
    .filter((playlist) => playlist.id !== view.playlist?.id && canPlay(playlist))
    // A title of the demo may share its name with a real one.
    .filter(parts.hasFilmData)
    .slice(0, MOST_PLAYLISTS - 1);
  const views = await Promise.all(others.map((playlist) => openTitleView(context, parts, playlist)));
  const found = views.filter((other) => other.isAvailable(title));
  return found.length > 0 ? found : views.filter((other) => other.isChecking(title));
}

/** The profile that asks. */
interface Viewer {
  readonly id: string;
  /** What it has hidden in the playlist. */
  readonly hidden: Readonly<Record<Kind, HiddenIds>> | null | undefined;
}

/** Describes titles in the forms that clients read, with what the caller sees of them in one playlist. */
export class TitleView {
  constructor(
    readonly films: FilmData,
    readonly playlist: Playlist | undefined,
    readonly matching: PlaylistMatching | undefined,
    private readonly viewer: Viewer,
  ) {}

  /** The best quality first, and of equal ones the caller's language. */
  versionsOf = (title: Summary) => {
    const rank = (version: Version) => languageRank(version, this.films.language);
    const versions = this.#allVersionsOf(title).filter((version) => !this.#hides(version));
    return versions.sort((a, b) => b.qualityScore - a.qualityScore || rank(a) - rank(b));
  };
  isAvailable = (title: Summary) => this.versionsOf(title).length > 0;
  /**
   * Whether the playlist has the title only in categories that the caller has hidden. Rows and recommendations
   * leave it out. Where the caller has asked for titles, it is shown like one that the playlist lacks.
   */
  isHidden = (title: Summary) => {
    const versions = this.viewer.hidden ? this.#allVersionsOf(title) : [];
    return versions.length > 0 && versions.every((version) => this.#hides(version));
  };
  /** Leaves out what is hidden. */
  shown = <Title extends Summary>(titles: readonly Title[]) =>
    titles.filter((title) => !this.isHidden(title));
  isChecking = (title: Summary) => (this.matching?.isChecking ?? false) && !this.isAvailable(title);

  /** Keeps the order, but puts first what can be played. */
  availableFirst<Title extends Summary>(titles: readonly Title[]) {
    return [...titles].sort((a, b) => Number(this.isAvailable(b)) - Number(this.isAvailable(a)));
  }

  #allVersionsOf(title: Summary) {
    return this.matching?.versionsOf(title, this.viewer.id) ?? [];
  }
  #hides({ kind, filing }: Version) {
    return this.viewer.hidden?.[kind].hides(filing?.categoryIds ?? []) ?? false;
  }

  /** The members that most forms share. */
  card(title: Summary) {
    const [best] = this.versionsOf(title);
    return {
      tmdbId: title.tmdbId,
      title: title.title,
      type: title.kind === 'tv' ? ('SERIES' as const) : ('MOVIE' as const),
      year: title.year,
      rating: title.rating,
      overview: title.overview,
      imageUrl: this.films.image(title.posterPath, 'w500'),
      backdropUrl: this.films.image(title.backdropPath, 'w1280'),
      isAvailableInPlaylist: best !== undefined,
      ...(best?.streamId && {
        streamId: best.streamId,
        playlistId: this.playlist?.id,
        quality: best.quality,
      }),
    };
  }

  recommendationItem(title: Summary, genreNames: ReadonlyMap<number, string>, rank?: number): Api.TitleCard {
    const { isAvailableInPlaylist, ...card } = this.card(title);
    const missing = this.matching?.titles ? 'UNAVAILABLE' : 'NOTCHECKED';
    return {
      ...card,
      id: lookupId(title),
      year: title.year?.toString(),
      genres: title.genreIds.flatMap((id) => genreNames.get(id) ?? []),
      availabilityStatus: isAvailableInPlaylist ? 'AVAILABLE' : missing,
      showUnavailableBadge: !isAvailableInPlaylist && missing === 'UNAVAILABLE',
      rank,
      releaseDate: title.date,
      posterPath: title.posterPath,
      backdropPath: title.backdropPath,
    };
  }

  hero(title: Details, personalized: boolean): Api.Hero {
    const { isAvailableInPlaylist, imageUrl, overview, rating, ...card } = this.card(title);
    return {
      ...card,
      id: lookupId(title),
      type: title.kind,
      year: title.year?.toString(),
      description: overview ?? '',
      genres: title.genres,
      tmdbPosterPath: title.posterPath,
      posterUrl: imageUrl,
      logoUrl: this.films.image(title.logos[0], 'w500'),
      tagline: title.tagline,
      tmdbRating: rating,
      runtimeMinutes: title.runtime,
      seasons: title.seasons,
      personalized,
      ...((isAvailableInPlaylist || this.matching?.titles) && { isAvailableInPlaylist }),
    };
  }

  mediaItem(title: Summary & Partial<Details>) {
    const [best] = this.versionsOf(title);
    const { playlist } = this;
    const match = best && {
      streamName: best.name,
      streamId: best.streamId,
      matchType: best.matchType,
      confidenceScore: best.matchType === 'tmdb' ? 100 : 80,
    };
    return {
      ...this.card(title),
      id: lookupId(title),
      type: title.kind,
      genres: title.genres ?? [],
      releaseDate: title.date,
      runtime: title.runtime,
      originalLanguage: title.language,
      voteAverage: title.rating,
      voteCount: title.votes,
      popularity: title.popularity,
      cast: (title.cast ?? []).map(({ id, name, character, profilePath }, order) => ({
        id: String(id),
        name,
        character,
        profilePath,
        order,
      })),
      director: title.director,
      trailerUrl: title.trailerUrl,
      imdbId: title.imdbId,
      isChecking: this.isChecking(title),
      wasChecked: best !== undefined || this.matching?.titles !== undefined,
      availablePlaylists:
        match && playlist ? [{ playlistId: playlist.id, playlistName: playlist.name, ...match }] : [],
      streamName: best?.name,
    };
  }
}

const lookupId = ({ tmdbId }: Summary) => `tmdb_lookup_${tmdbId}`;

export function describeImages(films: FilmData, { backdrops, logos, posters }: Details) {
  const urls = (paths: string[], size: string) =>
    paths.flatMap((path) => {
      const url = films.image(path, size);
      return url ? { url } : [];
    });
  return { backdrops: urls(backdrops, 'w1280'), logos: urls(logos, 'w500'), posters: urls(posters, 'w500') };
}

/** What the film database knows for the details of a film or series. The poster is left to the playlist. */
export function describeFilmData(films: FilmData, title: Details) {
  const withPhoto = <Member extends { profilePath: string | undefined }>({
    profilePath,
    ...member
  }: Member) => ({
    ...member,
    profileUrl: films.image(profilePath, 'w185'),
  });
  const cast = title.cast.map((member, order) => ({ ...withPhoto(member), order }));
  return {
    tmdbId: title.tmdbId,
    plot: title.overview,
    cast: cast.map(({ name }) => name).join(', '),
    director: title.director,
    genre: title.genres.join(', '),
    releaseDate: title.date,
    rating: title.rating,
    durationSecs: title.runtime && title.runtime * 60,
    backdropUrl: films.image(title.backdropPath, 'w1280'),
    logoUrl: films.image(title.logos[0], 'w500'),
    trailerUrl: title.trailerUrl,
    tmdbCast: cast,
    xray: {
      cast,
      crew: title.crew.map(withPhoto),
      keywords: title.keywords,
      trivia: describeTrivia(title, films.shortLanguage),
      facts: [],
    },
  };
}

function describeTrivia(title: Details, language: string) {
  const dollars = new Intl.NumberFormat(language, {
    style: 'currency',
    currency: 'USD',
    maximumFractionDigits: 0,
  });
  const texts = {
    tagline: title.tagline,
    budget: title.budget && dollars.format(title.budget),
    revenue: title.revenue && dollars.format(title.revenue),
    productionCompany: title.companies.slice(0, MOST_COMPANIES).join(', '),
    languages: title.spokenLanguages.join(', '),
  };
  return Object.entries(texts).flatMap(([type, text]) => (text ? { type, text } : []));
}
