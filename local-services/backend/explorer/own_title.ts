import type { HiddenCategory } from '#text/hidden_ids.ts';
import { tellNamesakesApart } from '#text/namesakes.ts';
import { groupTitles } from '#text/same_title.ts';
import { readTitleName, shownName, type TitleName } from '#text/title_names.ts';
import type { Kind } from '../film_data/film_records.ts';
import type { ListedTitle } from '../provider_clients/provider_client.ts';

/** An entry of a list. Whoever reads the whole list also knows how it is filed. */
export interface FiledTitle extends Omit<ListedTitle, 'looks'> {
  readonly filing?: Filing;
}

/**
 * A title with what the list itself says of it. Lists have 150,000 of them, so what many have in common is
 * held once.
 */
export interface OwnTitle extends FiledTitle {
  readonly streamId: string;
  readonly filing: Filing;
  /** All entries of that name, itself included: versions of this title, and remakes. */
  readonly namesakes: readonly FiledTitle[];
  readonly year: number | undefined;
  /** Tells seasons and countries apart that are called alike. Empty for most titles. */
  readonly edition: string;
  /**
   * "other" for all that the application does not speak. Empty for the original one, or
   * when the provider names none.
   */
  readonly language: string;
  /** Out of 10. */
  readonly rating: number | undefined;
  readonly picture: string | undefined;
  readonly backdrop: string | undefined;
  readonly plot: string | undefined;
  /** Who plays in it and who made it, as `comparableWords`. */
  readonly people: string | undefined;
}

/** What the categories of a title say. */
export interface Filing {
  readonly categoryIds: readonly string[];
  /** The names of the categories, and the genres that the provider names, as `comparableWords`. */
  readonly text: string;
  /** TMDB's ids, for films as for series. */
  readonly genres: readonly number[];
  readonly isAdult: boolean;
}

/** The categories that a viewer has hidden. `OwnTitles` knows what they hide in its list. */
export type HiddenChoice = Readonly<Record<Kind, readonly HiddenCategory[]>>;

/** The application's languages. Others are all alike to its viewers. */
const LANGUAGES = ['en', 'fr', 'es', 'pt', 'br', 'ar'];
const NEUTRAL = new Set(['multi', 'vo', 'vostfr']);
export const ALL_LANGUAGES = ['', ...LANGUAGES, 'other'];

/** Those of the titles that a viewer finds first. */
export const languagesFor = (viewer: string) => ['', viewer, ...(viewer === 'pt' ? ['br'] : [])];

/** The language under which a title is filed: see `OwnTitle`. */
export function languageOf({ categoryLanguage }: ListedTitle, { languages }: TitleName) {
  const named = languages.length > 0 ? languages : categoryLanguage ? [categoryLanguage] : [];
  const isNeutral = named.every((language) => NEUTRAL.has(language));
  return named.find((language) => LANGUAGES.includes(language)) ?? (isNeutral ? '' : 'other');
}

/**
 * Whether two entries are clearly versions of one title. It reads no name, so that a long list can be asked.
 * Screens show `withoutTwins`.
 */
export const areTwins = (one: OwnTitle, other: OwnTitle) =>
  one.namesakes === other.namesakes &&
  one.edition === other.edition &&
  areNear(one.year, other.year) &&
  // Yearly shows have an edition for each year.
  (one.kind === 'movie' || !one.year || !other.year || one.year === other.year);

/** Lists differ by a year about many titles, and name none for others. */
export const areNear = (one: number | undefined, other: number | undefined) =>
  !one || !other || Math.abs(one - other) <= 1;

/** Of so many, the name says nothing anyway. */
const MOST_NAMESAKES = 100;

/** Its name as devices show it: with what tells it from other titles of the list that are called alike. */
export function shownNameOf(title: OwnTitle) {
  if (title.namesakes.length > MOST_NAMESAKES) return shownName(readTitleName(title.name));
  const titles = groupTitles(title.namesakes).map((entries) => {
    const names = entries.map(({ name }) => readTitleName(name));
    const year = names.find((name) => name.year !== null)?.year ?? null;
    return { entries, name: shownName(names[0]!), country: names[0]!.country, year };
  });
  const isOwn = ({ entries }: (typeof titles)[number]) =>
    entries.some(({ streamId }) => streamId === title.streamId);
  return tellNamesakesApart(titles, (each) => each).find(isOwn)!.name;
}

/** Leaves out what is one title with an earlier one, or with one of `others`. */
export function withoutTwins(titles: readonly OwnTitle[], others: readonly OwnTitle[] = []) {
  const shown = new Set(others);
  return groupTitles([...new Set([...others, ...titles])])
    .map(([first]) => first!)
    .filter((title) => !shown.has(title));
}
