import { SEASON } from './name_words.ts';

/** "Season # 2", "2ª Temporada", "(2 сезон)", "2nd Season"; but "The 4 Seasons" is a name. */
const NUMBERED_SEASON = new RegExp(`(?<=\\b${SEASON}) ?# ?(?=\\d)`, 'i');
const SEASON_BEHIND_NUMBER = new RegExp(
  `(?<![^\\s([])(\\d{1,2})(?:[ªº°.] ?|(?:st|nd|rd|th) | (?!season|saison))${SEASON}(?![^\\s)\\]])(?! ?\\d)`,
  'i',
);

/** "Dune *NEU*" */
const REMARK_IN_STARS = /(?<=\S) \*+ ?([^*]{2,30}?) ?\*+(?!\S)/g;

/** "•TAMIL•CAM•", "♥︎2026♥︎"; but "WALL•E" is a name. */
const IN_SYMBOLS =
  /(?<!\S)([•●♥❤★☆✪])[\ufe0e\ufe0f]?([^\s•●♥❤★☆✪]{1,24}(?:\1[^\s•●♥❤★☆✪]{1,24})*)\1[\ufe0e\ufe0f]?(?!\S)/gu;

/** Puts blanks where names have bars, underscores, or the dots of a file name: "Dune.Part.Two.2024". */
export function spaceOut(name: string) {
  let text = name;
  if (text.includes('*')) text = text.replace(REMARK_IN_STARS, ' [$1]');
  if (/[•●♥❤★☆✪]/.test(text))
    text = text.replace(IN_SYMBOLS, (_, symbol, marks) => `[${marks.replaceAll(symbol, ' ')}]`);
  if (/[_▀▄®™{}«]/.test(text)) text = text.replace(/[_▀▄®™«]+/g, ' ').replace(/\{([^{}]*)\}/g, '($1)');
  text = text.replaceAll('|', ' | ');
  if (text.includes('#')) text = text.replace(NUMBERED_SEASON, ' ');
  if (/\d(?:[ªº°.]|[snrt][tdh])? ?[stéсσم]/i.test(text)) text = text.replace(SEASON_BEHIND_NUMBER, 'S$1');
  // Providers also cut long names off.
  if (/[([]\s*\d{4}\s*$/.test(text)) text += text.lastIndexOf('(') > text.lastIndexOf('[') ? ')' : ']';
  if (text.includes(':')) text = text.replace(/^([A-Z][A-Z0-9+]+):(?=\S)/, '$1: ');
  if (text.includes('-')) {
    text = text.replace(/^(FR|EN|VF|VOSTFR|MULTI|4K)-(?=\p{Lu}\p{Ll})/u, '$1 - ');
    if (/^\S+-(?:19|20)\d\d(?:-\S+)?$/.test(text)) text = text.replaceAll('-', ' ');
    text = text.replace(/(?<=\p{L}{3})-(?=(?:19|20)\d\d$)/u, ' ');
  }
  if (!text.includes('.')) return text;
  text = text.replace(/\.(?:mkv|mp4|avi|ts|m4v)\s*$/i, '');
  // "Past Lives.2023", "Mother.2017 [HD]"
  text = text.replace(/(?<=\s\S*[^\s.]{2}|^[^\s.]{2,})\.(?=(?:19|20)\d\d\s*(?:$|[([]))/, ' ');
  text = text.replace(/(?:\s(?:\||IMDB:?|[★⭐])|(?<=[)\]]))\s*(?:10|\d)[.,]\d(?:\/10)?\s*$/i, '');
  return text.replace(/\S+/g, (word) => {
    const isFileName = /\..*\./.test(word) || (word === name.trim() && /^[^.]{2,}\.[^.]{2,}$/.test(word));
    // "11.22.63" is a date.
    if (!isFileName || /^\d\d?\.\d\d?\.\d{2,4}$/.test(word)) return word;
    return word
      .replace(/(?<=(?:^|\.)\p{L}\.\p{L})\.(?=[\p{L}\p{N}]{2})/gu, '. ')
      .replace(/(?<=[^\s.()[\]]{2})\.(?=[^\s.])|(?<=[^\s.])\.(?=[^\s.()[\]:]{2})/g, ' ');
  });
}
