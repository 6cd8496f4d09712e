/*
 * Builds the lists of the explorer: fixed themes, each a ranking or a filtered search of the film
 * database, and sagas found through the collections of well-known films. Themes and sagas are
 * fetched side by side and joined in that order. The view then decides which titles are shown,
 * lists left without titles are dropped, and only the rest get a position and a cover. Covers are
 * chosen one list after the other, because each choice depends on those before it.
 */
import type { Texts } from '../../words.ts';
import { allFound } from '../film_data/film_database.ts';
import type { Kind, Summary } from '../film_data/film_records.ts';
import type { TitleView } from './title_view.ts';

const texts = (en: string, fr: string, es: string, pt: string, ar: string): Texts => ({ en, fr, es, pt, ar });

const TAGS = {
  movie: texts('Films', 'Films', 'Películas', 'Filmes', 'أفلام'),
  tv: texts('Series', 'Séries', 'Series', 'Séries', 'مسلسلات'),
  saga: texts('Sagas', 'Sagas', 'Sagas', 'Sagas', 'سلاسل أفلام'),
};

interface Theme {
  id: string;
  kind: Kind;
  title: Texts;
  genre?: number;
  /** Its first year. */
  decade?: number;
}

/** A theme without genre and decade is that of the best rated titles. */
export const THEMES: readonly Theme[] = [
  {
    id: 'top-films',
    kind: 'movie',
    title: texts(
      'The greatest films',
      'Les plus grands films',
      'Las mejores películas',
      'Os melhores filmes',
      'أعظم الأفلام',
    ),
  },
  {
    id: 'top-series',
    kind: 'tv',
    title: texts(
      'The greatest series',
      'Les plus grandes séries',
      'Las mejores series',
      'As melhores séries',
      'أعظم المسلسلات',
    ),
  },
  {
    id: 'action',
    kind: 'movie',
    title: texts('Pure adrenaline', 'Pure adrénaline', 'Pura adrenalina', 'Pura adrenalina', 'إثارة خالصة'),
    genre: 28,
  },
  {
    id: 'comedy',
    kind: 'movie',
    title: texts(
      'Guaranteed laughs',
      'Fous rires garantis',
      'Risas aseguradas',
      'Risos garantidos',
      'ضحك مضمون',
    ),
    genre: 35,
  },
  {
    id: 'science-fiction',
    kind: 'movie',
    title: texts('Other worlds', 'Autres mondes', 'Otros mundos', 'Outros mundos', 'عوالم أخرى'),
    genre: 878,
  },
  {
    id: 'family',
    kind: 'movie',
    title: texts(
      'For the whole family',
      'Pour toute la famille',
      'Para toda la familia',
      'Para toda a família',
      'لكل العائلة',
    ),
    genre: 10751,
  },
  {
    id: 'crime',
    kind: 'tv',
    title: texts(
      'Cases to crack',
      'Enquêtes à suivre',
      'Casos por resolver',
      'Casos por resolver',
      'قضايا غامضة',
    ),
    genre: 80,
  },
  {
    id: 'nineties',
    kind: 'movie',
    title: texts('The nineties', 'Les années 90', 'Los años 90', 'Os anos 90', 'التسعينيات'),
    decade: 1990,
  },
];
const MOST_SAGAS = 4;
/** Each film costs a request, so the others are only asked about while these belong to too few sagas. */
const FIRST_FILMS = 16;

/**
 * True for "top-films", which has neither field, and false for "nineties", which has a decade.
 */
export const isRanking = ({ genre, decade }: Theme) => !genre && !decade;

/** In the form of TMDB's "discover" query. */
const filtersOf = ({ genre, decade }: Theme) => ({
  ...(genre && { with_genres: String(genre) }),
  ...(decade && {
    'primary_release_date.gte': `${decade}-01-01`,
    'primary_release_date.lte': `${decade + 9}-12-31`,
  }),
});

/**
 * The title is French whatever the language asked for, and titleEn carries the translation. A
 * missing genre name becomes an empty array, which flat() removes, so the list then has one tag.
 */
export const describeTheme = (theme: Theme, language: keyof Texts, genreName?: string) => ({
  id: theme.id,
  title: theme.title.fr,
  // Clients show it in every language but French.
  titleEn: theme.title[language === 'fr' ? 'en' : language],
  showRanking: isRanking(theme),
  tags: [TAGS[theme.kind][language], genreName ?? []].flat(),
});

/**
 * Themed lists, then the sagas that well-known films belong to. A list that cannot be fetched is left out.
 */
export async function curatedLists(
  view: TitleView,
  genreNames: ReadonlyMap<number, string>,
  wellKnown: readonly Summary[],
) {
  const { films } = view;
  const language = films.shortLanguage as keyof Texts;
  // These requests start at once. No await may come between here and allFound below, or a failed
  // request could become an unhandled rejection.
  const themed = THEMES.map(async (theme) => ({
    about: describeTheme(theme, language, genreNames.get(theme.genre ?? 0)),
    titles: await (isRanking(theme)
      ? films.topRated(theme.kind)
      : films.discover(theme.kind, filtersOf(theme))),
  }));
  // Asks for film details in at most two rounds. When the first 16 films already belong to four
  // sagas, the second round is skipped; otherwise the remaining films are all asked about. The set
  // keeps films of the same saga from listing it twice.
  const findSagas = async () => {
    const ids = new Set<number>();
    for (const some of [wellKnown.slice(0, FIRST_FILMS), wellKnown.slice(FIRST_FILMS)]) {
      if (ids.size >= MOST_SAGAS) break;
      const details = await allFound(some.map((title) => films.details(title)));
      for (const { collectionId } of details) if (collectionId) ids.add(collectionId);
    }
    return allFound(
      [...ids].slice(0, MOST_SAGAS).map(async (id) => {
        const { name = '', parts } = await films.collection(id);
        const about = {
          id: `collection-${id}`,
          title: name,
          titleEn: name,
          showRanking: false,
          tags: [TAGS.saga[language]],
        };
        return { about, titles: parts };
      }),
    );
  };
  const covers = new Set<string | undefined>();
  /** Two equal pictures look like a mistake, but many lists begin with the same film. */
  const coverOf = (titles: readonly Summary[]) => {
    // Takes the first picture that no earlier list has. If all are taken, the list's first picture
    // is repeated. Without any picture the cover is undefined, which does no harm in the set, as
    // the paths here are never undefined.
    const pictures = titles.flatMap(({ backdropPath }) => backdropPath ?? []);
    const cover = pictures.find((path) => !covers.has(path)) ?? pictures[0];
    covers.add(cover);
    return films.image(cover, 'w1280');
  };
  // Empty lists go before the numbering, so displayOrder runs from 0 without gaps and they use up
  // no cover. Ranks within a list start at 1.
  return (await Promise.all([allFound(themed), findSagas()]))
    .flat()
    .map(({ about, titles }) => ({ about, titles: view.shown(titles) }))
    .filter(({ titles }) => titles.length > 0)
    .map(({ about, titles }, displayOrder) => ({
      ...about,
      source: 'TMDB',
      displayOrder,
      isActive: true,
      backdropUrl: coverOf(titles),
      items: titles.map((title, at) => view.recommendationItem(title, genreNames, at + 1)),
    }));
}
