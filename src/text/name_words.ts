import { countryOf, isOrigin, type Mark, marksOf, mayEndMark } from './name_marks.ts';
import { rememberWords } from './remembered_words.ts';

/** What a word of a provider's name says by itself. */
export interface NameWord {
  readonly text: string;
  readonly isSeparator: boolean;
  readonly isCapitals: boolean;
  /** Such as a platform. */
  readonly isOrigin: boolean;
  readonly marks: readonly Mark[] | null;
  /** It is a mark wherever it stands. */
  readonly isSureMark: boolean;
  /** Where it stands first, no code or origin stands before the title. */
  readonly beginsTitle: boolean;
  /** It may be a mark together with the next word, as in "x264, AAC". */
  readonly mayBeginMark: boolean;
  /** It may be a mark together with the word before it, as in "Dolby Vision". */
  readonly mayEndMark: boolean;
  /** 2 in "Naruto S02". */
  readonly season: number | null;
  /** A number may follow, as in "Naruto - Saison 2". */
  readonly isSeason: boolean;
  /** Where it stands last, no mark, year or country stands behind the title. */
  readonly endsTitle: boolean;
}

/** Stands where brackets with marks stood. Like a separator, it ends a title. */
export const GAP = '\u0001';
const SEPARATORS = new Set([GAP, ...'|-–—:/•·~+*.,;=_#'.split(''), '++']);
/** "🔥 Dune", but "I ♥ Huckabees" is a name. */
const IS_PICTURE = /^(?:(?![♥❤])[\p{Extended_Pictographic}→]\ufe0f?)+$/u;

const LAST_YEAR = 2035;
export const yearOf = (word: string | undefined) =>
  word && /^(?:19|20)\d\d$/.test(word) && Number(word) <= LAST_YEAR ? Number(word) : null;
/** "S01-S09": the whole series, which is listed without it as well. */
const SEASONS = /^S\d{1,2}\s?-\s?S?\d{1,2}$/i;
export const areSeasons = (text: string) => SEASONS.test(text);

export const SEASON =
  '(?:seasons?|saison|temporada|temp|stagione|staffel|seizoen|säsong|sæson|sesong|kausi|sezona?|évad|сезона?|σεζόν|الموسم|موسم)';
const IS_SEASON = new RegExp(`^${SEASON}\\.?$`, 'i');
const ONE_SEASON = new RegExp(`^(?:s|t(?=0)|${SEASON}) ?(\\d{1,2})$`, 'i');
/** A season that is listed as a series of its own. */
export const seasonOf = (text: string) => {
  const number = ONE_SEASON.exec(text)?.[1];
  return number === undefined ? null : Number(number);
};

export const isCapitals = (text: string) => /\p{Lu}/u.test(text) && !/\p{Ll}/u.test(text);

export const wordOf = rememberWords(readWord);

function readWord(text: string): NameWord {
  const marks = marksOf(text);
  const isFromOrigin = isOrigin(text);
  const isPlain = /^[A-Z]?[a-z]{2,}$/.test(text);
  const season = /^(?:S\d|T0)/.test(text) ? seasonOf(text) : null;
  return {
    text,
    isSeparator: SEPARATORS.has(text) || IS_PICTURE.test(text),
    isCapitals: !isPlain && isCapitals(text),
    isOrigin: isFromOrigin,
    marks,
    isSureMark: marks?.every(({ sureness }) => sureness === 'always') ?? false,
    beginsTitle: isPlain && marks === null && !isFromOrigin,
    mayBeginMark: !isPlain && /[/+&,-]$/.test(text),
    mayEndMark: mayEndMark(text),
    season,
    isSeason: IS_SEASON.test(text),
    endsTitle:
      marks === null &&
      season === null &&
      yearOf(text) === null &&
      !areSeasons(text) &&
      countryOf(text) === undefined,
  };
}
