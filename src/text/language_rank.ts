import { readTitleName, type TitleName } from './title_names.ts';

const NEUTRAL = new Set(['multi', 'vostfr', 'vo']);
const HEAVY_FORMAT = /4K|HDR|DOLBY|3D/;
/** Lower ranks are the viewer's language or a related one. */
export const UNKNOWN_LANGUAGE = 4;
/** The original sound, with subtitles that the viewer cannot read. */
export const FOREIGN_SUBTITLES = 6;
export const OTHER_LANGUAGE = 8;
/** Brazilian and European Portuguese. */
const RELATED: Readonly<Record<string, string>> = { pt: 'br', br: 'pt' };

const codeOf = (uiLanguage: string) => {
  const [language = '', region] = uiLanguage.toLowerCase().split('-');
  return region === 'br' ? region : language;
};

/** What a provider says of a version: its name, and the language of the category that it lies in. */
export interface ListedVersion {
  readonly name: string;
  readonly categoryLanguage?: string | null | undefined;
}

/** The languages that the name says, else that of the category. `read` is the name, if it has been read. */
export const versionLanguages = (
  { name, categoryLanguage }: ListedVersion,
  read: Pick<TitleName, 'languages'> = readTitleName(name),
) => orOfCategory(read.languages, categoryLanguage);

const orOfCategory = (languages: readonly string[], categoryLanguage: string | null | undefined) =>
  languages.length === 0 && categoryLanguage ? [categoryLanguage] : languages;

/** What a name says of its language, and of formats. */
export type NameLanguages = Pick<TitleName, 'languages' | 'isSubtitled' | 'quality'>;

/** Reads many names. Most of them say the same, which is listed once: `facts[at[i]]` is what name `i` says. */
export function readLanguages(names: readonly string[]) {
  const places = new Map<string, number>();
  const facts: NameLanguages[] = [];
  const at = names.map((name) => {
    const { languages, isSubtitled, quality } = readTitleName(name);
    const key = `${languages} ${isSubtitled} ${quality}`;
    const place = places.get(key) ?? facts.push({ languages, isSubtitled, quality }) - 1;
    places.set(key, place);
    return place;
  });
  return { facts, at };
}

/**
 * How well a version suits the language of the application: 0 its own, 2 a related one, then the constants
 * above; one more for formats that many devices show badly. The lowest is best. `read` is the name, if it has
 * been read.
 */
export function languageRank(
  { name, categoryLanguage }: ListedVersion,
  uiLanguage: string,
  { languages: named, isSubtitled, quality }: NameLanguages = readTitleName(name),
) {
  const languages = orOfCategory(named, categoryLanguage);
  const own = codeOf(uiLanguage);
  const isReadable = !isSubtitled || (own === 'fr' && languages.includes('vostfr'));
  let rank = isSubtitled ? FOREIGN_SUBTITLES : OTHER_LANGUAGE;
  if (languages.includes(own)) rank = 0;
  else if (languages.includes(RELATED[own] ?? '')) rank = 2;
  else if (isReadable && languages.every((language) => NEUTRAL.has(language))) rank = UNKNOWN_LANGUAGE;
  return quality && HEAVY_FORMAT.test(quality) ? rank + 1 : rank;
}
