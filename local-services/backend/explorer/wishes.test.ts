import { beforeEach, expect, it, vi } from 'vitest';
import { categoryLanguage } from '#text/category_names.ts';
import type { Playlist } from '../playlists.ts';
import { OwnTitles } from './own_titles.ts';
import { categoryIn, type KnownTitle, titlesIn } from './testing/known_titles.ts';
import { WISHES } from './testing/wishes.ts';
import { readWish } from './wish.ts';
import { wishedFromList } from './wish_from_list.ts';

const GOOD_MOOD = 'comedy/family/romance/animation !horror !crime !thriller !war';
/** Every wish that the application offers as an example, by the file of its text. */
const EXAMPLES: readonly (readonly [file: string, key: string, fits: readonly string[]])[] = [
  ['explorerPrompt', 'examples', [`movie ${GOOD_MOOD}`, '#anime', 'tv']],
  ['explorerPrompt', 'likeFilm', ['thriller/crime/mystery']],
  ['explorerPrompt', 'withActor', ['@Tom_Hanks']],
  ['discovery', 'search.example1', ['movie comedy/family/animation !horror !crime']],
  ['discovery', 'search.example2', ['thriller/crime/mystery']],
  ['discovery', 'search.example3', ['tv crime']],
  ['discovery', 'search.example4', ['scienceFiction']],
  ['moodRoulette', 'chatHint', ['comedy/family/animation !horror !crime']],
  ['tvV2', 'search.moodPlaceholder', ['comedy/family/animation !horror !crime']],
];
// biome-ignore lint/suspicious/noExplicitAny: the keys tell where a text stands
const TEXTS = import.meta.glob<any>('/locales/*/{explorerPrompt,discovery,moodRoulette,tvV2}.ts', {
  eager: true,
  import: 'default',
});
const examplesIn = (locale: string) =>
  EXAMPLES.flatMap(([file, path, fits]) => {
    const text: string = path.split('.').reduce((at, key) => at[key], TEXTS[`/locales/${locale}/${file}.ts`]);
    return text.split('\n').map((wish, at) => [wish.replace('{{actor}}', 'Tom Hanks'), fits[at]!] as const);
  });

/** What is new and what is old depends on the day. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 1) });
  return () => vi.useRealTimers();
});

/** A list as Xtream servers send it. */
function openList(list: string) {
  const own = new OwnTitles();
  const byId = new Map(titlesIn(list).map((title, at) => [String(at), title]));
  for (const [streamId, title] of byId) {
    const category = categoryIn(list, title);
    own.add({
      kind: title.kind,
      name: `${title.nameIn(list)} (${title.year})`,
      streamId,
      categoryLanguage: categoryLanguage(category) ?? undefined,
      looks: {
        categories: [category],
        categoryIds: [],
        picture: 'http://p/a.jpg',
        rating: title.rating,
        people: title.people.join(', '),
      },
    });
  }
  const titles = own.shownTo({ movie: [], tv: [] });
  const language = list.slice(0, 2);
  return async (prompt: string) => {
    const wish = readWish({ prompt }, undefined, language);
    const answer = await wishedFromList({ id: 'p1' } as Playlist, titles, wish, language);
    return { ...answer, titles: answer.titles.map(({ item }) => byId.get(item.streamId!)!) };
  };
}

const BEST = 7.5;

function isFit(title: KnownTitle, list: string, condition: string): boolean {
  const { kind, year, rating, facts } = title;
  const [, from, to = from] = /^(\d{4})(?:-(\d{4}))?$/.exec(condition) ?? [];
  if (from) return year >= Number(from) && year <= Number(to);
  if (condition.startsWith('!')) return !isFit(title, list, condition.slice(1));
  return condition.split('/').some((fact) => {
    if (fact === 'best') return rating >= BEST;
    if (fact.startsWith('=')) return title.nameIn(list).includes(fact.slice(1).replaceAll('_', ' '));
    return fact === kind || facts.includes(fact);
  });
}

/** The first title has to fit, and four of the first five. Few titles are about the same thing, so one is enough there. */
function isAnswered(titles: readonly KnownTitle[], list: string, wanted: string) {
  const [fits = '', orNothing] = wanted.split('|');
  if (titles.length === 0) return fits === 'nothing' || !!orNothing;
  if (fits === 'nothing') return false;
  const first = titles.slice(0, /(?<!!)[#@=]/.test(fits) ? 1 : 5);
  const misfits = first.filter(
    (title) => !fits.split(' ').every((condition) => isFit(title, list, condition)),
  );
  return misfits.length <= 1 && misfits[0] !== first[0];
}

it.each(Object.entries(WISHES))('finds what fits in a list in "%s"', async (list, wishes) => {
  const ask = openList(list);
  const unanswered: string[] = [];
  for (const [wish, fits] of [...examplesIn(list), ...wishes]) {
    const { titles, isUnsorted } = await ask(wish);
    const names = titles.slice(0, 5).map((title) => title.nameIn('en'));
    const isOpen = isUnsorted && fits.endsWith('|nothing');
    if (!isOpen && !isAnswered(titles, list, fits)) unanswered.push(`${wish}: ${names.join(', ')}`);
  }
  expect(unanswered).toEqual([]);
});
