import { comparableLetters } from './plain_letters.ts';
import { type TitleName, TitleNameReader } from './title_name_reader.ts';

export type { TitleName } from './title_name_reader.ts';

export const readTitleName = (name: string): TitleName => new TitleNameReader(name, true).read();

/**
 * The same for a film. Where an episode is listed as one, "(S01E02)" is part of its title. In the name of a series, it is
 * only the latest episode.
 */
export const readFilmName = (name: string) => readTitleName(name.replace(EPISODE_IN_BRACKETS, ' $1 '));
const EPISODE_IN_BRACKETS = /[([]([st]\d{1,3} ?e\d{1,4})[)\]]/i;

/** The title alone, from a name that may have been cleaned before. */
export const plainTitle = (name: string) => new TitleNameReader(name, false).read().title;

const seasonMark = ({ season }: TitleName) => (season === null ? '' : ` S${`${season}`.padStart(2, '0')}`);

/**
 * The title under which a film or series is shown. `tellNamesakesApart` adds the country where it matters.
 */
export const shownName = (name: TitleName) =>
  name.title + (name.addition ? ` (${name.addition})` : '') + seasonMark(name);

/** The same for a name that may have been cleaned before: "Wonder Woman 1984" stays whole. */
export const shownTitle = (name: string) =>
  ENDS_WITH_OWN_MARK.test(name) ? name : shownName(new TitleNameReader(name, false).read());

/**
 * Adds the year or country that tells a title from another one of the same name. The non-breaking space marks
 * it as part of the name.
 */
export const withOwnMark = (name: string, mark: number | string) => `${name}\u00a0(${mark})`;
const ENDS_WITH_OWN_MARK = /\u00a0\((?:\d{4}|[A-Z]{2})\)$/;

/** For narrow columns, where a long word with its year would be cut: "Ghostbusters (2016)". */
export const withBreakableMark = (name: string) => name.replace('\u00a0(', ' (');

/** French names have a blank before these marks, and no line begins with one: "Dune : Première partie". */
export const withBoundMarks = (name: string) => name.replace(/ (?=[:;!?»])/g, '\u00a0');

/** The name where the year stands beside it: "Dune (2021)" is "Dune". */
export const nameBesideYear = (name: string, year: number | null | undefined) =>
  year && name.endsWith(withOwnMark('', year)) ? name.slice(0, -withOwnMark('', year).length) : name;

/** What `tellNamesakesApart` has put behind a name. */
export const ownMarkOf = (name: string) => ENDS_WITH_OWN_MARK.exec(name)?.[0] ?? '';

/**
 * The same, or else the season. When an entry is shown under another name, such as
 * TMDB's, this is added to it.
 */
export const distinctionOf = (name: string) => ownMarkOf(name) || seasonMark(readTitleName(name));

/** Versions in these languages share a tile with those that name none. */
const SHARED_LANGUAGES = new Set(['fr', 'en', 'multi', 'vostfr', 'vo']);

/**
 * The key that the versions of a film or series share. Those in another language are a title of their own.
 */
export function groupingKey({ title, season, languages }: TitleName) {
  const name = comparableLetters(title) || title.toLowerCase();
  const letters = season === null ? name : `${name}|${season}`;
  const language = languages.find((code) => !SHARED_LANGUAGES.has(code));
  // A title in another script needs no mark to be one.
  return language && /[a-z]/.test(letters) ? `${letters}|${language}` : letters;
}

/** What stands behind the title of one of several that are called alike. */
export const qualifierOf = ({ country, addition }: TitleName) =>
  country ?? (addition && comparableLetters(addition));
