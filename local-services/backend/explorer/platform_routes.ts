import { distinct, type Summary } from '../film_data/film_records.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { type ExplorerParts, filmsFor } from './title_view.ts';

/** TMDB's ids of the streaming platforms. Some have several, by country. */
const PLATFORMS = {
  netflix: '8',
  prime: '119|9',
  disney: '337',
  apple: '350',
  max: '1899',
  paramount: '531',
  canal: '381',
};
const PAGES = 5;
const MINISERIES = { with_type: '2' };
const SHORT_FILMS = { 'with_runtime.gte': '60', 'with_runtime.lte': '95' };

/** The popular titles of each streaming platform in the viewer's country. */
export function platformRoutes(parts: ExplorerParts) {
  return routes().get('/catalog/platforms', async (context) => {
    const kind = queryOf(context).type === 'tv' ? 'tv' : 'movie';
    const films = filmsFor(context, parts);
    const watch_region = context.var.household.get<string>('tv-country') ?? 'FR';
    const [genres, special, ...lists] = await Promise.all([
      films.genreNames(kind),
      films.discover(kind, kind === 'tv' ? MINISERIES : SHORT_FILMS, 3),
      ...Object.values(PLATFORMS).map((with_watch_providers) =>
        films.discover(kind, { with_watch_providers, watch_region }, PAGES),
      ),
    ]);
    const miniseries = new Set(kind === 'tv' ? special.map(({ tmdbId }) => tmdbId) : []);
    const describe = (titles: Summary[]) =>
      distinct(titles).map((title) => ({
        id: title.tmdbId,
        t: title.title,
        ot: title.originalTitle,
        l: title.language,
        g: title.genreIds,
        d: title.date,
        v: title.rating,
        vc: title.votes,
        p: Math.round(title.popularity),
        bd: title.backdropPath,
        po: title.posterPath,
        c: title.countries,
        mini: miniseries.has(title.tmdbId),
      }));
    return answer(context, {
      type: kind,
      language: films.language,
      generatedAt: new Date().toISOString(),
      genres: Object.fromEntries(genres),
      platforms: Object.keys(PLATFORMS).map((id, at) => ({ id, items: describe(lists[at]!) })),
      short: kind === 'movie' ? describe(special) : [],
    });
  });
}
