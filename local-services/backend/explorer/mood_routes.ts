import { GENRES, genresNamedIn } from '#text/genre_words.ts';
import type { Texts } from '../../words.ts';
import { distinct, type Kind, type Summary, titleKey } from '../film_data/film_records.ts';
import { Refused } from '../refused.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { type ExplorerParts, filmsFor, openTitleView } from './title_view.ts';

const { action: ACTION, adventure: ADVENTURE, animation: ANIMATION, comedy: COMEDY, crime: CRIME } = GENRES;
const { drama: DRAMA, family: FAMILY, fantasy: FANTASY, horror: HORROR, mystery: MYSTERY } = GENRES;
const { romance: ROMANCE, scienceFiction: SCIENCE_FICTION, thriller: THRILLER } = GENRES;
/** Series have combined genres in place of these, and none for horror, romance or thrillers. */
const SERIES_GENRES = new Map([
  [ACTION, 10759],
  [ADVENTURE, 10759],
  [FANTASY, 10765],
  [SCIENCE_FICTION, 10765],
]);

const MOODS = [
  {
    id: 'daydream',
    label: { en: 'Daydream', fr: 'Rêverie', es: 'Ensueño', pt: 'Devaneio', ar: 'حلم يقظة' },
    emoji: '🌙',
    gradientColors: ['#667EEA', '#764BA2'],
    genres: [FANTASY, FAMILY, ANIMATION],
  },
  {
    id: 'chills',
    label: { en: 'Chills', fr: 'Frissons', es: 'Escalofríos', pt: 'Arrepios', ar: 'قشعريرة' },
    emoji: '🧊',
    gradientColors: ['#2193B0', '#141E30'],
    genres: [HORROR, THRILLER, MYSTERY],
  },
  {
    id: 'popcorn_night',
    label: {
      en: 'Popcorn night',
      fr: 'Soirée pop-corn',
      es: 'Noche de palomitas',
      pt: 'Noite de pipocas',
      ar: 'ليلة فشار',
    },
    emoji: '🍿',
    gradientColors: ['#F7971E', '#FFD200'],
    genres: [COMEDY],
  },
  {
    id: 'urban_chaos',
    label: {
      en: 'Urban chaos',
      fr: 'Chaos urbain',
      es: 'Caos urbano',
      pt: 'Caos urbano',
      ar: 'فوضى المدينة',
    },
    emoji: '🏙️',
    gradientColors: ['#EB3349', '#F45C43'],
    genres: [ACTION, CRIME],
  },
  {
    id: 'golden_summer',
    label: { en: 'Golden summer', fr: 'Été doré', es: 'Verano dorado', pt: 'Verão dourado', ar: 'صيف ذهبي' },
    emoji: '☀️',
    gradientColors: ['#F2994A', '#F2C94C'],
    genres: [ROMANCE],
  },
];
/** Words of a wish, and of the mood quiz, that narrow the choice by length or age. */
const wishFilters = (wish: string) => ({
  ...(/\bshort film/.test(wish) && { 'with_runtime.lte': '100' }),
  ...(/\blong film/.test(wish) && { 'with_runtime.gte': '130' }),
  ...(/\bclass?i[cq]/.test(wish) && releasedWithin('lte', CLASSIC_AFTER_YEARS)),
  ...(/\breci?ent/.test(wish) && releasedWithin('gte', RECENT_FOR_YEARS)),
});
const CLASSIC_AFTER_YEARS = 20;
const RECENT_FOR_YEARS = 2;
/** TMDB names the date of films and of series differently, and ignores the other name. */
function releasedWithin(side: 'lte' | 'gte', years: number) {
  const day = new Date();
  day.setFullYear(day.getFullYear() - years);
  const date = day.toISOString().slice(0, 10);
  return { [`primary_release_date.${side}`]: date, [`first_air_date.${side}`]: date };
}

/** The genres that a high level prefers and a low one avoids. */
const LEVEL_GENRES = {
  intensity: [ACTION, 10759, HORROR, THRILLER],
  humor: [COMEDY, ANIMATION],
  complexity: [MYSTERY, DRAMA, SCIENCE_FICTION, 10765],
};

const PICKS = 10;
const MOST_REQUESTS = 10;
const WINDOW_MS = 60_000;

const fold = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize();

/** Picks titles by genre, rating and the words of a wish. No language model is involved. */
export function moodRoutes(parts: ExplorerParts) {
  /** By account: when it asked, and what it has been shown since its last first request. */
  const sessions = new Map<string, { times: number[]; shown: Set<string> }>();
  return routes()
    .get('/explorer/moods', (context) =>
      answer(context, {
        moods: MOODS.map(({ genres: _, label, ...mood }) => ({
          ...mood,
          label: label[filmsFor(context, parts).shortLanguage as keyof Texts],
        })),
      }),
    )
    .get('/explorer/mood-pick', async (context) => {
      const query = queryOf(context);
      const session = sessions.get(context.var.household.accountId) ?? { times: [], shown: new Set() };
      sessions.set(context.var.household.accountId, session);
      session.times = session.times.filter((time) => time > Date.now() - WINDOW_MS);
      if (session.times.length >= MOST_REQUESTS) {
        const retryAfter = Math.ceil((session.times[0]! + WINDOW_MS - Date.now()) / 1000);
        throw new Refused(429, 'Too many requests', { retryAfter });
      }
      session.times.push(Date.now());

      const view = await openTitleView(context, parts);
      const wish = fold(query.prompt ?? '');
      const genres = [...(MOODS.find(({ id }) => id === query.mood)?.genres ?? []), ...genresNamedIn(wish)];
      const genresOf = (kind: Kind) =>
        genres.map((genre) => (kind === 'tv' && SERIES_GENRES.get(genre)) || genre);
      const kinds: Kind[] = /\bseries?\b|مسلسل/.test(wish)
        ? ['tv']
        : /\b(film|movie|pelicul)|فيلم/.test(wish)
          ? ['movie']
          : ['movie', 'tv'];
      const lists = kinds.map((kind) =>
        view.films.discover(
          kind,
          {
            'vote_count.gte': '100',
            ...wishFilters(wish),
            ...(genres.length > 0 && { with_genres: genresOf(kind).join('|') }),
          },
          3,
        ),
      );
      const words = wish.match(/\p{L}{5,}/gu) ?? [];
      const scoreOf = (title: Summary) => {
        const text = fold(`${title.title} ${title.overview ?? ''}`);
        const has = (ids: number[]) => ids.filter((id) => title.genreIds.includes(id)).length;
        const levels = (['intensity', 'humor', 'complexity'] as const).map((level) =>
          has(LEVEL_GENRES[level]) ? 4 * (Number(query[level] ?? 0.5) - 0.5) || 0 : 0,
        );
        const fit = 2 * has(genresOf(title.kind)) + 3 * words.filter((word) => text.includes(word)).length;
        return (
          (title.rating ?? 0) +
          fit +
          levels.reduce((sum, level) => sum + level) +
          Number(view.isAvailable(title))
        );
      };
      const isWanted = ({ genreIds }: Summary) =>
        !(/\breal actors/.test(wish) && genreIds.includes(ANIMATION)) &&
        !(/\banimated/.test(wish) && !genreIds.includes(ANIMATION));
      const ranked = distinct((await Promise.all(lists)).flat().filter(isWanted))
        .map((title) => ({ title, score: scoreOf(title) }))
        .sort((a, b) => b.score - a.score)
        .map(({ title }) => title);

      const isNew = (title: Summary) => !session.shown.has(titleKey(title));
      if (query.reroll !== 'true' || !ranked.some(isNew)) session.shown.clear();
      const picks = ranked.filter(isNew).slice(0, PICKS);
      for (const pick of picks) session.shown.add(titleKey(pick));
      return answer(context, {
        items: picks.map((pick) => ({ ...view.card(pick), genres: pick.genreIds.map(String) })),
      });
    });
}
