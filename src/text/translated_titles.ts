export interface TranslatedTitle {
  /** As film data names it: "fr", "pt-BR". */
  readonly language: string;
  readonly title: string;
}

/** What providers call Brazilian Portuguese. */
const BRAZILIAN = 'br';
const MOST_LANGUAGES = 2;
const LEAST_SHARE = 0.1;

/**
 * The languages in which film data is worth requesting to find the titles of a playlist by name. `counts`
 * says how many of its `size` entries name a language and no TMDB id.
 */
export const languagesToSearch = (counts: ReadonlyMap<string, number>, size: number) =>
  [...counts]
    .filter(([language, count]) => language.length === 2 && count > size * LEAST_SHARE)
    .sort(([, a], [, b]) => b - a)
    .slice(0, MOST_LANGUAGES)
    .map(([language]) => (language === BRAZILIAN ? 'pt-BR' : language));

/**
 * Whether a provider's name that equals one of a title's many translations stands for that title. It could
 * well be another film's, so the name has to show its year, which has been compared, or its language.
 */
export function provesTranslation(languages: readonly string[], showsYear: boolean, translation: string) {
  // "multi" and "vostfr" say nothing of the name.
  const marked = languages
    .filter((language) => language.length === 2)
    .map((language) => (language === BRAZILIAN ? 'pt' : language));
  // Lists in any language use English names.
  return (
    marked.includes(translation.slice(0, 2)) || (showsYear && (marked.length === 0 || translation === 'en'))
  );
}
