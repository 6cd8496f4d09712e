import type * as Api from '#api/index.ts';
import { integerOf, listOf, oneOf } from '../../unknown.ts';
import { missing } from '../calls.ts';
import { type ExplorerParts, filmsFor } from '../explorer/title_view.ts';
import { allFound, type FilmData } from '../film_data/film_database.ts';
import type { Summary } from '../film_data/film_records.ts';
import { answer, bodyOf, queryOf, routes } from '../routes.ts';
import { popularTeams } from '../sports/follows.ts';
import type { SportsParts } from '../sports/sports_view.ts';

const MOST_CURATED = 60;
const LEADS_PER_FILM = 2;
const FILMS_FOR_LEADS = 10;

interface Member {
  id: number;
  name: string;
  profilePath: string | undefined;
}

/** What the pickers and the favourites screen offer as new favourites, all from the film database. */
export function suggestionRoutes(parts: ExplorerParts & SportsParts) {
  return routes()
    .post('/favorites/curated', async (context) => {
      const body = await bodyOf(context);
      const type = oneOf(['movie', 'tv', 'person'] as const, body.type) ?? missing('type');
      const ids = [...new Set(listOf(body.ids).flatMap((id) => integerOf(id) ?? []))].slice(0, MOST_CURATED);
      const films = filmsFor(context, parts);
      const found =
        type === 'person'
          ? (await allFound(ids.map((id) => films.person(id)))).map(describePerson)
          : (await allFound(ids.map((tmdbId) => films.details({ kind: type, tmdbId })))).map(describeTitle);
      // The demo's film database does not know the real titles that clients ask for, so
      // its own favourites stand in.
      const results = found.length > ids.length / 2 ? found : await wellKnown(films, type);
      return answer(context, { results: results.slice(0, ids.length) });
    })
    .get('/favorites/trending', async (context) => {
      const asked = queryOf(context).type?.toLowerCase();
      if (asked === 'team') return answer(context, { results: popularTeams(context, parts.demoAddress) });
      const type = oneOf(['movie', 'series', 'actor'] as const, asked) ?? missing('type');
      const films = filmsFor(context, parts);
      const titles = await films.trending(type === 'series' ? 'tv' : 'movie');
      return answer(context, {
        results: type === 'actor' ? await leadsOf(films, titles) : titles.map(describeTitle),
      });
    })
    .get('/favorites/search/vod', async (context) => {
      const type = oneOf(['movie', 'series', 'actor'] as const, queryOf(context).type) ?? missing('type');
      const query = queryOf(context).q?.trim() || missing('q');
      const films = filmsFor(context, parts);
      const items =
        type === 'actor'
          ? (await films.searchPeople(query)).map(describePerson)
          : (await films.search(type === 'series' ? 'tv' : 'movie', query)).map(describeTitle);
      return answer(context, { items });
    });
}

async function wellKnown(films: FilmData, type: 'movie' | 'tv' | 'person') {
  const titles = await films.discover(type === 'tv' ? 'tv' : 'movie', {}, type === 'person' ? 1 : 3);
  return type === 'person' ? leadsOf(films, titles.toReversed()) : titles.map(describeTitle);
}

async function leadsOf(films: FilmData, titles: readonly Summary[]) {
  const details = await allFound(titles.slice(0, FILMS_FOR_LEADS).map((title) => films.details(title)));
  const leads = details.flatMap(({ cast }) => cast.slice(0, LEADS_PER_FILM));
  return [...new Map(leads.map((lead) => [lead.id, lead])).values()].map(describePerson);
}

const describeTitle = ({
  kind,
  tmdbId,
  title,
  date,
  overview,
  rating,
  posterPath,
  backdropPath,
  genreIds,
}: Summary): Api.TitleCard => ({
  id: String(tmdbId),
  type: kind === 'tv' ? 'SERIES' : 'MOVIE',
  tmdbId,
  title,
  releaseDate: date,
  overview,
  rating,
  posterPath,
  backdropPath,
  genres: genreIds.map(String),
});

const describePerson = ({ id, name, profilePath }: Member): Api.TitleCard => ({
  id: String(id),
  type: 'ACTOR',
  tmdbId: id,
  title: name,
  posterPath: profilePath,
  genres: [],
});
