import { containsName } from './contains_name.ts';
import { comparableWords } from './plain_letters.ts';
import { isOtherName, wholeTitleKey } from './title_keys.ts';
import { shownName, type TitleName } from './title_names.ts';

/** What a film database says of a title that it has found by a name. */
export interface KnownFilm {
  readonly title: string;
  readonly originalTitle?: string | null | undefined;
  /** Of the original. */
  readonly language?: string | null | undefined;
  readonly year?: number | null | undefined;
  readonly countries: readonly string[];
  readonly votes: number;
}

/** Searches a film database, in the viewer's language unless another is given. */
export type FilmSearch<Film> = (name: string, language?: string) => Promise<readonly Film[]>;

export interface IdentifiedFilm<Film> {
  readonly film: Film;
  /** The provider's name has no year, and another film of that name is known well enough to be meant. */
  readonly isGuess: boolean;
}

/** A title with so many times the votes of its namesakes is the one that is meant. */
const CLEARLY_BETTER_KNOWN = 3;
/** A namesake with a smaller share of the votes is not worth a doubt. */
const WORTH_A_DOUBT = 0.01;

/**
 * Finds the title that a provider's name means. Undefined when several fit equally well: no facts are better
 * than those of a remake. `language` is the viewer's, such as "fr".
 */
export async function identifyTitle<Film extends KnownFilm>(
  name: TitleName,
  search: FilmSearch<Film>,
  language: string,
): Promise<IdentifiedFilm<Film> | undefined> {
  const { title, addition, year } = name;
  if (addition === null) return identify(name, search, language);
  // "Mission Impossible (Fallout)" is a film of its own, "Money Heist (La Casa de Papel)" has two names.
  const whole = await identify({ ...name, title: `${title} ${addition}`, addition: null }, search, language);
  if (whole) return whole;
  const found = await identify(name, search, language);
  const isSameFilm = () =>
    isOtherName(addition, [found?.film.title, found?.film.originalTitle].map(wholeTitleKey));
  return year || isSameFilm() ? found : undefined;
}

async function identify<Film extends KnownFilm>(
  name: TitleName,
  search: FilmSearch<Film>,
  own: string,
): Promise<IdentifiedFilm<Film> | undefined> {
  const found = (await search(name.title)).filter((film) => mayBe(film, name));
  const isCalledSo = ({ title, originalTitle }: Film) =>
    isCalled(name, title) || isCalled(name, originalTitle);
  let namesakes = found.filter(isCalledSo);
  // The list may use the names of another language than the viewer.
  for (const language of name.languages.filter((code) => code.length === 2 && code !== own)) {
    if (namesakes.length > 0 || found.length === 0) break;
    namesakes = (await search(name.title, language)).filter((film) => mayBe(film, name) && isCalledSo(film));
  }
  if (namesakes.length > 0) {
    const film = bestKnown(namesakes, name);
    const mayBeMeant = (other: Film) => other !== film && other.votes >= film!.votes * WORTH_A_DOUBT;
    return film && { film, isGuess: !name.year && namesakes.some(mayBeMeant) };
  }
  // A name in a third language equals neither of a result's names, but then it has to be the only result.
  const [only, another] = found;
  const isMeant = only && !another && (name.year || !isLonger(only, name.title));
  return isMeant ? { film: only, isGuess: false } : undefined;
}

/** "French Kiss" is found by the name "Kiss", but is another film. */
const isLonger = ({ title, originalTitle }: KnownFilm, name: string) =>
  [title, originalTitle ?? title].some((other) => containsName(other, name));

function bestKnown<Film extends KnownFilm>(namesakes: readonly Film[], { year, languages }: TitleName) {
  const sameYear = namesakes.filter((film) => film.year === year);
  const [best, second] = [...(sameYear.length > 0 ? sameYear : namesakes)].sort((a, b) => b.votes - a.votes);
  if (!second || best!.votes >= second.votes * CLEARLY_BETTER_KNOWN) return best;
  const inLanguage = namesakes.filter(({ language }) => language && languages.includes(language));
  return inLanguage.length === 1 ? inLanguage[0] : undefined;
}

/** Whether year and country of a provider's name allow that it means a title of that name. */
export function mayBe({ year, countries }: Pick<KnownFilm, 'year' | 'countries'>, name: TitleName) {
  const country = name.country === 'UK' ? 'GB' : name.country;
  if (country && countries.length > 0 && !countries.includes(country)) return false;
  return !name.year || !year || Math.abs(name.year - year) <= 1;
}

/** Equal for names that differ in accents, case and punctuation only. */
export const foldedName = (text: string) => comparableWords(text).replaceAll(' ', '');

/**
 * "How to Sell Drugs Online" and "How to Sell Drugs Online (Fast)": the brackets may hold part of the title.
 */
export const foldedNamesOf = (name: TitleName) =>
  new Set([foldedName(name.title), foldedName(shownName(name))]);

const isCalled = (name: TitleName, title: string | null | undefined) =>
  Boolean(title) && foldedNamesOf(name).has(foldedName(title!));
