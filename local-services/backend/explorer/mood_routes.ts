import { isYoungerThan, MINUTE_MS } from '../../durations.ts';
import type { Texts } from '../../words.ts';
import { Refused } from '../refused.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { filmDataOrList } from './film_data_or_list.ts';
import { TASTES } from './tastes.ts';
import { type ExplorerParts, filmsFor } from './title_view.ts';
import { readWish, type WishAnswer } from './wish.ts';
import { wishedFromFilmData } from './wish_from_film_data.ts';
import { wishedFromList } from './wish_from_list.ts';

const MOODS = [
  {
    id: 'daydream',
    label: { en: 'Daydream', fr: 'Rêverie', es: 'Ensueño', pt: 'Devaneio', ar: 'حلم يقظة' },
    emoji: '🌙',
    gradientColors: ['#667EEA', '#764BA2'],
    taste: TASTES.dreamy,
  },
  {
    id: 'chills',
    label: { en: 'Chills', fr: 'Frissons', es: 'Escalofríos', pt: 'Arrepios', ar: 'قشعريرة' },
    emoji: '🧊',
    gradientColors: ['#2193B0', '#141E30'],
    taste: TASTES.scary,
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
    taste: TASTES.funny,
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
    taste: TASTES.exciting,
  },
  {
    id: 'golden_summer',
    label: { en: 'Golden summer', fr: 'Été doré', es: 'Verano dorado', pt: 'Verão dourado', ar: 'صيف ذهبي' },
    emoji: '☀️',
    gradientColors: ['#F2994A', '#F2C94C'],
    taste: TASTES.romantic,
  },
];

const PICKS = 10;
const MOST_REQUESTS = 10;
const WINDOW_MS = MINUTE_MS;

/** Picks titles by genre, rating and the words of a wish. No language model is involved. */
export function moodRoutes(parts: ExplorerParts) {
  /** By account: when it asked, and what it has been shown since its last first request. */
  const sessions = new Map<string, { times: number[]; shown: Set<string> }>();
  return routes()
    .get('/explorer/moods', (context) =>
      answer(context, {
        moods: MOODS.map(({ taste: _, label, ...mood }) => ({
          ...mood,
          label: label[filmsFor(context, parts).shortLanguage as keyof Texts],
        })),
      }),
    )
    .get('/explorer/mood-pick', async (context) => {
      const query = queryOf(context);
      const { household } = context.var;
      const session = sessions.get(household.accountId) ?? { times: [], shown: new Set() };
      sessions.set(household.accountId, session);
      session.times = session.times.filter((time) => isYoungerThan(WINDOW_MS, time));
      if (session.times.length >= MOST_REQUESTS) {
        const retryAfter = Math.ceil((session.times[0]! + WINDOW_MS - Date.now()) / 1000);
        throw new Refused(429, 'Too many requests', { retryAfter });
      }
      session.times.push(Date.now());

      const language = filmsFor(context, parts).shortLanguage;
      const wish = readWish(query, MOODS.find(({ id }) => id === query.mood)?.taste, language);
      const { answer: wished } = await filmDataOrList<WishAnswer>(context, parts, {
        filmData: (view) => wishedFromFilmData(view, wish),
        list: (playlist, titles) => wishedFromList(playlist, titles, wish, language),
      });
      const isNew = ({ key }: { key: string }) => !session.shown.has(key);
      if (query.reroll !== 'true' || !wished.titles.some(isNew)) session.shown.clear();
      const picks = wished.titles.filter(isNew).slice(0, PICKS);
      for (const { key } of picks) session.shown.add(key);
      const { isUnsorted } = wished;
      return answer(context, { items: picks.map(({ item }) => item), ...(isUnsorted && { isUnsorted }) });
    });
}
