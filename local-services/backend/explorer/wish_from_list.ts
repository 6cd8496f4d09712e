import { comparableWords } from '#text/plain_letters.ts';
import { ANIME, type Subject } from '#text/subjects.ts';
import type { Playlist } from '../playlists.ts';
import { describe as describeListed } from './list_feed.ts';
import { type Placed, putInOrder, qualityOf } from './list_highlights.ts';
import { type Filing, languagesFor, type OwnTitle, withoutTwins } from './own_title.ts';
import type { ShownTitles } from './own_titles.ts';
import { fitOf } from './tastes.ts';
import { allows, isWithin, type Wish, type WishAnswer } from './wish.ts';

const MOST_TITLES = 60;
/** Of the weight of the genre that is wanted most. */
const FITS_WELL = 0.45;
const FITS = 0.15;
/** Where a word of the wish stands tells how sure it is that the title is about it. */
const SURE = 3;
const LIKELY = 2;
const POSSIBLE = 1;

/** What a wish asks for by name. */
interface Search {
  readonly names: readonly Named[];
  readonly subjects: readonly Subject[];
  readonly words: readonly Named[];
}
interface Named {
  readonly text: string;
  readonly pattern: RegExp;
}
/** How sure it is that a title has each of them. */
type Found = ReadonlyMap<Named | Subject, number>;

/**
 * The titles of a list that fit a wish. Those that have what it names come first, then those whose genres fit, and
 * among equals those in the viewer's language and the best ones.
 */
export async function wishedFromList(
  playlist: Playlist,
  titles: ShownTitles | undefined,
  wish: Wish,
  language: string,
): Promise<WishAnswer> {
  if (!titles) return { titles: [] };
  const likeNames = wish.names.flatMap(({ role, texts }) => (role === 'like' ? texts : []));
  const like = likeNames.filter((name) => titles.genresOf(name).length > 0);
  const alike = like.flatMap(titles.genresOf);
  const isLimited = (title: OwnTitle) => wish.kinds.includes(title.kind) && isWithin(title.year, wish);

  const search = searchFor(wish, like);
  const found = await findAll(titles, search, isLimited);
  const isFound = (wanted: Named | Subject) => [...found.values()].some((each) => each.has(wanted));
  const names = search.names.filter(isFound);
  const facts = wish.withoutNames([...like, ...names.map(({ text }) => text)]);
  const subjects = search.subjects.filter((subject) => facts.subjects.includes(subject));
  // Few titles have their subject in their name.
  const standIns = subjects.flatMap(({ standIn }) => standIn ?? []);
  const taste = wish.tasteOf(facts, [...alike, ...standIns]);
  const words = search.words.filter(({ text }) => facts.words.includes(text));

  const isWanted = [...taste.values()].some((weight) => weight > 0);
  const asksByName = names.length + subjects.length > 0;
  const wordsAlone = !isWanted && !asksByName ? words : [];
  const asksForNothing = !isWanted && !asksByName && words.length === 0 && likeNames.length === 0;
  const aboutOf = (title: OwnTitle) => {
    const has = found.get(title);
    if (!has) return 0;
    const worth = [...names, ...subjects].reduce((sum, each) => sum + (has.get(each) ?? 0), 0);
    const hits = wordsAlone.filter((word) => has.has(word));
    return worth + (2 * hits.length > wordsAlone.length ? sum(hits, has) : 0);
  };

  const own = languagesFor(language);
  const thisYear = new Date().getFullYear();
  const mostWanted = Math.max(0, ...taste.values());
  const fitOfFiling = remember((filing) => fitOf(filing.genres, taste));
  const isAllowed = remember(
    ({ genres, text }) =>
      allows(wish, facts, genres, false) && !(facts.isForFamily && ANIME.words.test(text)),
  );
  const counts = { all: 0, sorted: 0 };
  const best: Record<'fitting' | 'near' | 'unsorted', Placed[]> = { fitting: [], near: [], unsorted: [] };
  let place = 0;
  for await (const slice of titles.slices())
    for (const title of slice) {
      if (!isLimited(title)) continue;
      const { filing, picture } = title;
      counts.all++;
      if (filing.genres.length > 0) counts.sorted++;
      const { worth, released } = qualityOf(title, thisYear);
      const quality = (picture ? 20 : 0) + worth + released / 1e4;
      const isOwn = own.includes(title.language) ? 1e4 : 0;
      if (filing.genres.length === 0)
        putInOrder(best.unsorted, { title, place, score: isOwn + quality }, MOST_TITLES);
      const about = aboutOf(title);
      if (!isAllowed(filing) && !(about > 0 && allows(wish, facts, filing.genres, true))) continue;
      const fit = fitOfFiling(filing);
      if (about === 0 && !asksForNothing && fit < FITS * mostWanted) continue;
      if (about === 0 && !asksForNothing && !isWanted) continue;
      if (asksForNothing && fit < 0) continue;
      const fitsWell = about > 0 || asksForNothing || fit >= FITS_WELL * mostWanted;
      const has = found.get(title);
      const wordsFound = has ? words.filter((word) => has.has(word)).length : 0;
      const isSpoken = 2 * wordsFound > words.length ? 50 : 0;
      const score = 1e5 * about + isOwn + 100 * Math.round(10 * fit) + isSpoken + quality;
      putInOrder(fitsWell ? best.fitting : best.near, { title, place: place++, score }, MOST_TITLES);
    }

  const isSame = ({ item }: { item: { title: string } }) =>
    like.some((name) => comparableWords(name) === comparableWords(item.title));
  const describeAll = (placed: readonly Placed[]) =>
    withoutTwins(placed.map(({ title }) => title))
      .map((title) => {
        const item = { ...describeListed(playlist, title), year: title.year, isAvailableInPlaylist: true };
        return { key: item.id, item };
      })
      .filter((each) => !isSame(each));
  const fitting = describeAll(best.fitting);
  // What only comes close would look as if it fitted.
  const all = fitting.length > 0 ? fitting : describeAll(best.near);
  const dependsOnGenres = taste.size > 0 || facts.isForFamily || facts.avoided.size > 0;
  if (dependsOnGenres && all.length === 0 && 2 * counts.sorted < counts.all)
    return { titles: describeAll(best.unsorted), isUnsorted: true };
  return { titles: all };
}

const sum = (wanted: readonly Named[], has: Found) =>
  wanted.reduce((all, each) => all + (has.get(each) ?? 0), 0) / wanted.length;

function remember<Value>(read: (filing: Filing) => Value) {
  const known = new Map<Filing, Value>();
  return (filing: Filing) => {
    if (!known.has(filing)) known.set(filing, read(filing));
    return known.get(filing)!;
  };
}

/** What may be a name is also read as words, because only the list tells which of the two it is. */
function searchFor(wish: Wish, like: readonly string[]): Search {
  const { subjects, words } = wish.withoutNames(like);
  const names = wish.names.flatMap(({ texts }) => texts).filter((name) => !like.includes(name));
  return {
    names: names.map((text) => ({ text, pattern: wholeWords(comparableWords(text)) })),
    subjects,
    words: words.map((text) => ({ text, pattern: beginningOf(text) })),
  };
}

const wholeWords = (text: string) => new RegExp(`(?<!\\S)${text}(?!\\S)`);
/** "Chiens" is found in "Chien perdu", but short words only as they are. */
const beginningOf = (word: string) => {
  const stem = word.replace(/^ال(?=.{3})/, '').replace(/(?<=.{3})(?:es|[sx]|ات|ين)$/, '');
  return new RegExp(`(?<!\\S)(?:ال)?${stem}${stem.length < 4 ? '(?:es|s|x)?(?!\\S)' : ''}`);
};

/** Looks for what a wish names in all titles of a list: their categories, names, casts and plots. */
async function findAll(
  titles: ShownTitles,
  { names, subjects, words }: Search,
  isLimited: (title: OwnTitle) => boolean,
) {
  const found = new Map<OwnTitle, Found>();
  const named = [...names, ...words];
  const topics = subjects.filter(({ isOrigin }) => !isOrigin);
  if (named.length + subjects.length === 0) return found;
  const patterns = [
    ...named.map(({ pattern }) => pattern),
    ...topics.flatMap(({ words, titles: known }) => (known ? [words, known] : [words])),
  ];
  // Most texts have none of them, which one pattern tells faster than many.
  const any = new RegExp(patterns.map(({ source }) => `(?:${source})`).join('|') || '(?!)');
  const findFiled = remember((filing) => {
    const filed = new Map<Named | Subject, number>();
    for (const subject of subjects) if (subject.words.test(filing.text)) filed.set(subject, SURE);
    for (const each of named) if (each.pattern.test(filing.text)) filed.set(each, LIKELY);
    return filed;
  });
  const origins = new Map(
    subjects
      .filter(({ isOrigin }) => isOrigin)
      .map((subject) => [subject.language, new Map([[subject, LIKELY]])] as const),
  );
  for await (const slice of titles.slices())
    for (const title of slice) {
      if (!isLimited(title)) continue;
      const { filing, people = '', plot } = title;
      const filed = findFiled(filing);
      const origin = origins.get(title.categoryLanguage ?? title.language);
      const name = comparableWords(title.name);
      const about = plot ? comparableWords(plot) : '';
      if (!any.test(name) && !any.test(people) && !any.test(about)) {
        // Shared by many titles
        const has = filed.size > 0 ? filed : origin;
        if (has) found.set(title, has);
        continue;
      }
      const has = new Map([...(origin ?? []), ...filed]);
      const note = (wanted: Named | Subject, sureness: number) =>
        has.set(wanted, Math.max(has.get(wanted) ?? 0, sureness));
      for (const subject of topics) {
        const { words, titles: known, genres } = subject;
        const isFiledSo = filing.genres.length === 0 || filing.genres.some((genre) => genres.includes(genre));
        if (words.test(name) || known?.test(name)) note(subject, isFiledSo ? SURE : LIKELY);
        else if (words.test(about)) note(subject, POSSIBLE);
      }
      for (const each of named)
        if (each.pattern.test(name) || each.pattern.test(people)) note(each, SURE);
        else if (each.pattern.test(about)) note(each, POSSIBLE);
      found.set(title, has);
    }
  return found;
}
