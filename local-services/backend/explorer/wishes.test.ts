import { expect, it } from 'vitest';
import type { Playlist } from '../playlists.ts';
import { OwnTitles } from './own_titles.ts';
import { categoryIn, KNOWN_TITLES, type KnownTitle } from './testing/known_titles.ts';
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

/** A list in one language, as Xtream servers send it. */
function listIn(language: string) {
  const own = new OwnTitles();
  const byId = new Map(KNOWN_TITLES.map((title, at) => [String(at), title]));
  for (const [streamId, title] of byId)
    own.add({
      kind: title.kind,
      name: `${title.nameIn(language)} (${title.year})`,
      streamId,
      looks: {
        categories: [categoryIn(language, title)],
        categoryIds: [],
        picture: 'http://p/a.jpg',
        rating: title.rating,
        people: title.people.join(', '),
      },
    });
  const titles = own.shownTo({ movie: [], tv: [] });
  return async (prompt: string) => {
    const wish = readWish({ prompt });
    const answer = await wishedFromList({ id: 'p1' } as Playlist, titles, wish, language);
    return answer.titles.map(({ item }) => byId.get(item.streamId!)!);
  };
}

const isFit = ({ kind, year, facts }: KnownTitle, fits: string) =>
  fits.split(' ').every((condition) => {
    const [, from, to = from] = /^(\d{4})(?:-(\d{4}))?$/.exec(condition) ?? [];
    if (from) return year >= Number(from) && year <= Number(to);
    if (condition.startsWith('!')) return !facts.includes(condition.slice(1));
    return condition.split('/').some((fact) => fact === kind || facts.includes(fact));
  });

/** The first title has to fit, and four of the first five. Few titles are about the same thing, so one is enough there. */
function isAnswered(titles: readonly KnownTitle[], fits: string) {
  if (fits === 'nothing') return titles.length === 0;
  const first = titles.slice(0, /[#@]/.test(fits) ? 1 : 5);
  const misfits = first.filter((title) => !isFit(title, fits));
  return first.length > 0 && misfits.length <= 1 && misfits[0] !== first[0];
}

it.each([
  ['en', ['en']],
  ['fr', ['fr']],
  ['es', ['es']],
  ['pt', ['pt-BR', 'pt-PT']],
  ['ar', ['ar']],
])('finds what fits in a list in "%s"', async (language, locales) => {
  const ask = listIn(language);
  const unanswered = async (wishes: readonly (readonly [wish: string, fits: string])[]) => {
    const failed: string[] = [];
    for (const [wish, fits] of wishes) {
      const titles = await ask(wish);
      if (!isAnswered(titles, fits))
        failed.push(
          `${wish}: ${titles
            .slice(0, 5)
            .map(({ nameIn }) => nameIn('en'))
            .join(', ')}`,
        );
    }
    return failed;
  };
  expect(await unanswered(locales.flatMap(examplesIn))).toEqual([]);
  expect(await unanswered(WISHES[language]!)).toEqual([]);
});
