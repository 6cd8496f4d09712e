import type { TitleName } from '#text/title_names.ts';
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
}

/** What the categories of a title say. */
export interface Filing {
  readonly categoryIds: readonly string[];
  /** TMDB's ids, for films as for series. */
  readonly genres: readonly number[];
  readonly isAdult: boolean;
}

/** The ids of the categories that a viewer has hidden. */
export type HiddenIds = Readonly<Record<Kind, readonly string[]>>;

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

type Named = Pick<OwnTitle, 'namesakes' | 'year'>;

/** Whether two entries are versions of one title, which a screen shows once. */
export const areTwins = (one: Named, other: Named) =>
  one.namesakes === other.namesakes && areNear(one.year, other.year);

/** Lists differ by a year about many titles, and name none for others. */
export const areNear = (one: number | undefined, other: number | undefined) =>
  !one || !other || Math.abs(one - other) <= 1;

/** Leaves out what has come before, or is in `others`. */
export function withoutTwins<Title extends Named>(titles: readonly Title[], others: readonly Named[] = []) {
  const seen = new Map<Named['namesakes'], Named[]>();
  const isNew = (title: Named) => {
    const alike = seen.get(title.namesakes) ?? [];
    if (alike.some((other) => areTwins(title, other))) return false;
    seen.set(title.namesakes, [...alike, title]);
    return true;
  };
  others.forEach(isNew);
  return titles.filter(isNew);
}
