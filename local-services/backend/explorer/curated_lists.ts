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

/** Each list is a TMDB "discover" query; without one it is the best rated titles. */
const LISTS: [id: string, kind: Kind, title: Texts, filters?: Record<string, string>][] = [
  [
    'top-films',
    'movie',
    texts(
      'The greatest films',
      'Les plus grands films',
      'Las mejores películas',
      'Os melhores filmes',
      'أعظم الأفلام',
    ),
  ],
  [
    'top-series',
    'tv',
    texts(
      'The greatest series',
      'Les plus grandes séries',
      'Las mejores series',
      'As melhores séries',
      'أعظم المسلسلات',
    ),
  ],
  [
    'action',
    'movie',
    texts('Pure adrenaline', 'Pure adrénaline', 'Pura adrenalina', 'Pura adrenalina', 'إثارة خالصة'),
    { with_genres: '28' },
  ],
  [
    'comedy',
    'movie',
    texts('Sure laughs', 'Fous rires garantis', 'Risas aseguradas', 'Risos garantidos', 'ضحك مضمون'),
    { with_genres: '35' },
  ],
  [
    'science-fiction',
    'movie',
    texts('Other worlds', 'Autres mondes', 'Otros mundos', 'Outros mundos', 'عوالم أخرى'),
    { with_genres: '878' },
  ],
  [
    'family',
    'movie',
    texts(
      'For the whole family',
      'Pour toute la famille',
      'Para toda la familia',
      'Para toda a família',
      'لكل العائلة',
    ),
    { with_genres: '10751' },
  ],
  [
    'crime',
    'tv',
    texts('Cases to crack', 'Enquêtes à suivre', 'Casos por resolver', 'Casos por resolver', 'قضايا غامضة'),
    { with_genres: '80' },
  ],
  [
    'nineties',
    'movie',
    texts('The nineties', 'Les années 90', 'Los años 90', 'Os anos 90', 'التسعينيات'),
    { 'primary_release_date.gte': '1990-01-01', 'primary_release_date.lte': '1999-12-31' },
  ],
];
const MOST_SAGAS = 4;

/** Themed lists, then the sagas that well-known films belong to. A list that cannot be fetched is left out. */
export async function curatedLists(
  view: TitleView,
  genreNames: ReadonlyMap<number, string>,
  wellKnown: readonly Summary[],
) {
  const { films } = view;
  const language = films.shortLanguage as keyof Texts;
  const themed = LISTS.map(async ([id, kind, title, filters]) => ({
    about: {
      id,
      title: title.fr,
      // Clients show it in every language but French.
      titleEn: title[language === 'fr' ? 'en' : language],
      showRanking: !filters,
      tags: [TAGS[kind][language], genreNames.get(Number(filters?.with_genres)) ?? []].flat(),
    },
    titles: await (filters ? films.discover(kind, filters) : films.topRated(kind)),
  }));
  const findSagas = async () => {
    const details = await allFound(wellKnown.map((title) => films.details(title)));
    const ids = [...new Set(details.flatMap(({ collectionId }) => collectionId ?? []))].slice(0, MOST_SAGAS);
    return allFound(
      ids.map(async (id) => {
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
  return (await Promise.all([allFound(themed), findSagas()]))
    .flat()
    .filter(({ titles }) => titles.length > 0)
    .map(({ about, titles }, displayOrder) => ({
      ...about,
      source: 'TMDB',
      displayOrder,
      isActive: true,
      backdropUrl: films.image(titles.find((title) => title.backdropPath)?.backdropPath, 'w1280'),
      items: titles.map((title, at) => view.recommendationItem(title, genreNames, at + 1)),
    }));
}
