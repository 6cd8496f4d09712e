export interface TranslatedTitle {
  /** Two letters. */
  readonly language: string;
  readonly title: string;
}

/**
 * Whether a provider's name that equals one of a title's many translations stands for that title. It could well be another
 * film's, so the name has to show its year, which has been compared, or its language.
 */
export function provesTranslation(languages: readonly string[], showsYear: boolean, translation: string) {
  // "multi" and "vostfr" say nothing of the name.
  const marked = languages.filter((language) => language.length === 2);
  // Lists in any language use English names.
  return marked.includes(translation) || (showsYear && (marked.length === 0 || translation === 'en'));
}
