import { containsName } from '#text/contains_name.ts';
import { isOtherName, wholeTitleKey } from '#text/title_keys.ts';
import type { TitleName } from '#text/title_names.ts';
import type { FilmData } from '../film_data/film_database.ts';
import type { Kind, Summary } from '../film_data/film_records.ts';
import { isCalled, mayBe } from './playlist_titles.ts';

/** A title with so many times the votes of its namesakes is the one that is meant. */
const CLEARLY_BETTER_KNOWN = 3;

/**
 * Finds the title that a provider's name means. Undefined when several fit equally well: no facts are better than those
 * of a remake.
 */
export async function identifyByName(films: FilmData, kind: Kind, name: TitleName) {
  const { title, addition, year } = name;
  if (addition === null) return identify(films, kind, name);
  // "Mission Impossible (Fallout)" is a film of its own, "Money Heist (La Casa de Papel)" has two names.
  const whole = await identify(films, kind, { ...name, title: `${title} ${addition}`, addition: null });
  if (whole) return whole;
  const found = await identify(films, kind, name);
  const isSameFilm = () => isOtherName(addition, [found?.title, found?.originalTitle].map(wholeTitleKey));
  return year || isSameFilm() ? found : undefined;
}

async function identify(films: FilmData, kind: Kind, name: TitleName) {
  const found = (await films.search(kind, name.title)).filter((title) => mayBe(title, name));
  const isCalledSo = (title: Summary) => isCalled(name, title.title) || isCalled(name, title.originalTitle);
  let namesakes = found.filter(isCalledSo);
  // The list may use the names of another language than the viewer.
  for (const language of name.languages.filter((code) => code.length === 2 && code !== films.shortLanguage)) {
    if (namesakes.length > 0 || found.length === 0) break;
    const results = await films.inLanguage(language).search(kind, name.title);
    namesakes = results.filter((title) => mayBe(title, name) && isCalledSo(title));
  }
  if (namesakes.length > 0) return bestKnown(namesakes, name);
  // A name in a third language equals neither of a result's names, but then it has to be the only result.
  const [only, another] = found;
  return only && !another && (name.year || !isLonger(only, name.title)) ? only : undefined;
}

/** "French Kiss" is found by the name "Kiss", but is another film. */
const isLonger = ({ title, originalTitle = title }: Summary, name: string) =>
  [title, originalTitle].some((other) => containsName(other, name));

function bestKnown(namesakes: readonly Summary[], { year, languages }: TitleName) {
  const sameYear = namesakes.filter((title) => title.year === year);
  const [best, second] = [...(sameYear.length > 0 ? sameYear : namesakes)].sort((a, b) => b.votes - a.votes);
  if (!second || best!.votes >= second.votes * CLEARLY_BETTER_KNOWN) return best;
  const inLanguage = namesakes.filter(({ language = '' }) => languages.includes(language));
  return inLanguage.length === 1 ? inLanguage[0] : undefined;
}
