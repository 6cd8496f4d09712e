import { Hono } from 'hono';
import { comparableWords } from '#text/plain_letters.ts';
import { FILM_ROWS, FILMS, type FilmFacts } from '#text/testing/real_films.ts';
import { listen } from '../../listen.ts';

const films: readonly FilmFacts[] = Object.values(FILMS);
const wordsOf = (text: string) => comparableWords(text).split(' ').filter(Boolean);

const nameIn = (film: FilmFacts, language = 'en') => film.names[language.slice(0, 2)] ?? film.title;
const describe = (film: FilmFacts, language: string | undefined) => ({
  id: film.id,
  title: nameIn(film, language),
  original_title: nameIn(film, film.language),
  original_language: film.language,
  release_date: `${film.year}-06-01`,
  vote_count: film.votes,
  popularity: film.votes / 100,
  genre_ids: [18],
});

/**
 * Serves the facts of `FILMS` in the form of TMDB, whose search wants every word to begin one of a title's
 * words, in any language, and `FILM_ROWS` as an M3U playlist. Row n has the stream id n + 1.
 */
export async function serveRealFilms() {
  const app = new Hono()
    .get('/3/search/movie', (context) => {
      const wanted = wordsOf(context.req.query('query') ?? '');
      const found = films.filter((film) =>
        [film.title, ...Object.values(film.names)].some((name) => {
          const words = wordsOf(name);
          return wanted.length > 0 && wanted.every((word) => words.some((other) => other.startsWith(word)));
        }),
      );
      const results = found
        .sort((a, b) => b.votes - a.votes)
        .map((film) => describe(film, context.req.query('language')));
      return context.json({ page: 1, results, total_pages: 1, total_results: results.length });
    })
    .get('/3/movie/:id{\\d+}', (context) => {
      const film = films.find(({ id }) => id === Number(context.req.param('id')));
      return film ? context.json(describe(film, context.req.query('language'))) : context.notFound();
    })
    .get('/list.m3u', (context) =>
      context.text(
        [
          '#EXTM3U',
          ...FILM_ROWS.map(
            ({ name }, at) =>
              `#EXTINF:-1 group-title="Films",${name}\n${new URL(context.req.url).origin}/movie/u/p/${at + 1}.mkv`,
          ),
        ].join('\n'),
      ),
    );
  const server = await listen(app);
  return {
    tmdb: { url: server.address, imagesUrl: server.address, key: 'key' },
    playlist: { name: 'Real films', type: 'M3U', url: `${server.address}/list.m3u` },
    close: server.close,
  };
}
