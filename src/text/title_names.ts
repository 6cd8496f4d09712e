import { countryOf, isKnownCode, isSource, languageOfCode, type Mark, marksOf } from './name_marks.ts';
import { comparableWords, plainCapitals, unifyDividers } from './plain_letters.ts';

/** What a provider's name for a film, a series or one of its versions says. */
export interface TitleName {
  /** As people write it. It is the whole name when nothing else would be left. */
  readonly title: string;
  readonly year: number | null;
  /** "US" in "The Office (US)", which is another series than "The Office (UK)". */
  readonly country: string | null;
  /** ISO codes, "multi", and "vostfr" for French subtitles. */
  readonly languages: readonly string[];
  /** Such as "4K" or "IMAX 4K". Null when the name says nothing. */
  readonly quality: string | null;
  readonly isBackup: boolean;
}

/** Bounds the work on hostile names. */
const LONGEST_NAME = 400;
/** Stands where brackets with marks stood. Like a separator, it ends a title. */
const GAP = '\u0001';
const SEPARATORS = new Set([GAP, ...'|-–—:/•·~+*.,;=_#'.split(''), '++']);
const isSeparator = (word: string | undefined) => word !== undefined && SEPARATORS.has(word);

const LAST_YEAR = 2035;
const yearOf = (word: string | undefined) =>
  word && /^(?:19|20)\d\d$/.test(word) && Number(word) <= LAST_YEAR ? Number(word) : null;
const isCapitals = (word: string) => /\p{Lu}/u.test(word) && !/\p{Ll}/u.test(word);
const isSmall = (word: string) => /\p{Ll}/u.test(word) && !/\p{Lu}/u.test(word);

/** Films whose name ends with a year. */
const ENDS_WITH_YEAR =
  /^(?:wonder woman|death race|godzilla|dracula|blues brothers|fantasia|heavy metal|airport|fear street.*|argentina|space)$/i;
/** "Class of 1984", "Made in USA". */
const LEADS_ON = /^(?:of|in|from|since|the|to|en|de|du|des|del|von|im|depuis|aux?|à)$|[,:]$/i;
/** Two capital letters in front of a separator that begin a title: "PS - I Love You". */
const BEGINS_TITLE = /^(?:ET|PS|UP|RV|MI|AI|ID|GO|OZ|MY|XX)$/;
/** "FR | ", "EN: ": the title follows. */
const ONLY_CODES = /^[\s|]*(?:[A-Z\d+ ]{2,8}[|:–-])* *$/;
const CLEAR_SOURCE = /^(?:netflix|disney|hulu|marvel|pixar|prime|video|.*\+)$/i;
/** "S01-S09": the whole series, which is listed without it as well. */
const SEASONS = /^S\d{1,2}\s?-\s?S?\d{1,2}$/i;
const ARTICLE = /^(?:the|an?|les?|la|l['’]|das|der|die|el|los|las|il|lo|o|os|as)$/i;

export const readTitleName = (name: string): TitleName => new NameReading(name, true).read();

/** The title under which a film or series is shown. */
export const shownName = ({ title, country }: TitleName) => (country ? `${title} (${country})` : title);

/** The same for a name that may have been cleaned before: "Wonder Woman 1984" stays whole. */
export const shownTitle = (name: string) =>
  ENDS_WITH_OWN_YEAR.test(name) ? name : shownName(new NameReading(name, false).read());

/** Tells namesakes apart. The year belongs to the name then, which the blank that never breaks says. */
export const withYear = (name: string, year: number) => `${name}\u00a0(${year})`;
const ENDS_WITH_OWN_YEAR = /\u00a0\(\d{4}\)$/;

/** Versions in these languages share a tile with those that name none. */
const SHARED_LANGUAGES = new Set(['fr', 'en', 'multi', 'vostfr', 'vo']);

/** The key that the versions of a film or series share. Those in another language are a title of their own. */
export function groupingKey({ title, country, languages }: TitleName) {
  const letters = comparableWords(title).replaceAll(' ', '') || title.toLowerCase();
  // A title in another script needs no mark to be one.
  const language = /[a-z]/.test(letters) ? languages.find((code) => !SHARED_LANGUAGES.has(code)) : undefined;
  return [letters, country, language].filter(Boolean).join('|');
}

/** Most names say nothing of one of them, so a shared list saves a third of the memory that they take. */
const NONE: readonly string[] = [];
const including = (list: readonly string[], item: string) => (list.includes(item) ? list : [...list, item]);

class NameReading {
  #words: string[];
  /** The title lies between these two. */
  #start = 0;
  #end: number;
  #year: number | null = null;
  #country: string | null = null;
  #isBackup = false;
  #languages = NONE;
  #qualities = NONE;

  constructor(
    private readonly name: string,
    private readonly takesBareYears: boolean,
  ) {
    const text = unifyDividers(plainCapitals(name.slice(0, LONGEST_NAME)));
    this.#words = this.#withoutBrackets(spaceOut(text)).split(/\s+/).filter(Boolean);
    this.#end = this.#words.length;
  }

  read(): TitleName {
    this.#readStart();
    this.#cutRelease();
    this.#readEnd();
    const title = this.#title();
    return {
      title: title || this.name.trim(),
      year: this.#year,
      country: this.#country,
      languages: this.#languages,
      quality: qualityOf(this.#qualities),
      isBackup: this.#isBackup,
    };
  }

  /** Takes in what stands in brackets. A group that belongs to the title stays, as in "(500) Days" and "[REC]". */
  #withoutBrackets(text: string) {
    if (!/[([]/.test(text)) return text;
    return text.replace(/\(([^()]*)\)|\[([^[\]]*)\]/g, (group, round, square, at: number) => {
      const content = (round ?? square).trim();
      const isFirst = ONLY_CODES.test(text.slice(0, at).replace(/[([][^)\]]*[)\]]/g, ' '));
      const year = yearOf(/^(\d{4})\s*(?:[-–/]\s*(?:\d{4})?)?$/.exec(content)?.[1]);
      const country = countryOf(content);
      if (year !== null) this.#year ??= year;
      else if (SEASONS.test(content)) return ' ';
      else if (country && !isFirst) this.#country ??= country;
      else if (!this.#takeGroup(content, isFirst)) {
        const isInWord =
          /\p{L}/u.test(text[at + group.length] ?? '') ||
          /\p{L}\(\p{Ll}+$/u.test(text.slice(0, at) + group.slice(0, -1));
        if (isInWord || /^\d+$/.test(content) || (isFirst && content)) return group;
      }
      return ` ${GAP} `;
    });
  }

  /** Returns false when none of the words is a mark. */
  #takeGroup(content: string, isFirst: boolean) {
    const whole = marksOf(content);
    if (whole) return this.#take(whole);
    let isMark = false;
    for (const word of content.split(/[\s,;/+&|]+/)) {
      const marks = marksOf(word);
      // "(The Virtue of Ignorance)": small words are no codes.
      if (marks && (isCapitals(word) || marks.every(({ sureness }) => sureness !== 'name')))
        isMark = this.#take(marks);
      else this.#year ??= yearOf(word);
    }
    if (isMark || !isFirst || !/^[A-Z]{2}$/.test(content)) return isMark;
    this.#languages = including(this.#languages, languageOfCode(content));
    return true;
  }

  #take(marks: readonly Mark[]) {
    for (const { quality, language, isBackup } of marks) {
      if (quality) this.#qualities = including(this.#qualities, quality);
      if (language) this.#languages = including(this.#languages, language);
      this.#isBackup ||= isBackup === true;
    }
    return true;
  }

  /** Takes off what stands before the title: "|FR|VOSTFR| …", "4K-FR - …", "EN: …". */
  #readStart() {
    for (;;) {
      while (isSeparator(this.#words[this.#start])) this.#start++;
      const end = this.#endOfCodes();
      if (end === null) return;
      this.#start = end;
    }
  }

  /** The place behind a run of codes and its separator. Null when the title begins here. */
  #endOfCodes() {
    const words = this.#words;
    let at = this.#start;
    // Most titles begin with a word that can be none.
    const first = words[at] ?? '';
    if (/^[A-Z]?[a-z]{2,}$/.test(first) && marksOf(first) === null && !isSource(first)) return null;
    const codes: string[] = [];
    let separator = '';
    for (; at < words.length && codes.length < 5 && !separator; at++) {
      const word = words[at]!;
      if (isSeparator(word)) separator = word;
      else if (word.length > 2 && /[:-]$/.test(word)) {
        codes.push(word.slice(0, -1));
        separator = word.at(-1)!;
      } else codes.push(word);
    }
    const rest = words.slice(at).filter((word) => !isSeparator(word));
    if (!separator || rest.length === 0) return this.#endOfBareCode();
    const isMixed = rest.some((word) => /[^\P{L}\p{Lu}]/u.test(word));
    const isTitle = rest.some((word) => yearOf(word) === null && marksOf(word) === null);
    const isCode = (code: string) => {
      if (isSource(code))
        return (
          (isTitle || /^(?:..|.*\+|vod)$/i.test(code)) &&
          (separator === '|' || isCapitals(code) || CLEAR_SOURCE.test(code))
        );
      const marks = marksOf(code);
      if (marks) {
        if (/^it$/i.test(code) && /^(?:chap|cap|kap)/i.test(rest[0]!)) return false;
        // Brackets also stand behind titles, as in "Multi (2020) HDLight".
        if (separator === GAP && !isTitle) return false;
        return (
          isCapitals(code) || isSmall(code) || (isTitle && marks.every(({ sureness }) => sureness !== 'name'))
        );
      }
      if (isKnownCode(code)) return isCapitals(code);
      const parts = code.split(/[-/&]/);
      if (parts.length > 1)
        return parts.every((part) => isSource(part) || isKnownCode(part) || marksOf(part) !== null);
      const longest = separator === '|' ? 3 : 2;
      return (
        isMixed && isTitle && /^[A-Z]+$/.test(code) && code.length <= longest && !BEGINS_TITLE.test(code)
      );
    };
    if (!codes.every(isCode)) return this.#endOfBareCode();
    for (const code of codes) this.#takeCode(code);
    return at;
  }

  #takeCode(code: string) {
    const marks = marksOf(code);
    if (marks) this.#take(marks);
    else if (isKnownCode(code)) this.#languages = including(this.#languages, languageOfCode(code));
    else if (/[-/&]/.test(code)) for (const part of code.split(/[-/&]/)) this.#takeCode(part);
    else if (!isSource(code)) this.#languages = including(this.#languages, languageOfCode(code));
  }

  /** "4K Inception", "FR Inception": few codes are clear without a separator. */
  #endOfBareCode() {
    const [word = '', ...rest] = this.#words.slice(this.#start);
    const isClear = /^(?:4K|UHD|FHD|FR|VF|VOSTFR|EN|MULTI)$/.test(word);
    if (!isClear || !rest.some((other) => /\p{L}/u.test(other) && !isCapitals(other))) return null;
    this.#take(marksOf(word)!);
    return this.#start + 1;
  }

  /** In the name of a file, everything behind the first sure mark is about the file. */
  #cutRelease() {
    const words = this.#words;
    const isFileName = /^\S+$/.test(this.name.trim());
    const cut = words.findIndex(
      (word, at) =>
        at > this.#start &&
        marksOf(word)?.some((mark) => mark.isRelease || (isFileName && mark.sureness === 'always')),
    );
    if (cut < 0) return;
    for (const word of words.slice(cut)) {
      const marks = marksOf(word);
      if (marks?.every(({ sureness }) => sureness === 'always')) this.#take(marks);
    }
    this.#words = [...words.slice(0, cut), GAP];
    this.#end = cut + 1;
  }

  /** Takes off what stands behind the title: "… 2021 MULTI 1080p", "… - French", "… | 2021". */
  #readEnd() {
    let isNextToMark = false;
    while (this.#end > this.#start) {
      const word = this.#words[this.#end - 1]!;
      const before = this.#words[this.#end - 2];
      if (isSeparator(word)) {
        isNextToMark ||= word === GAP && this.#end === this.#words.length && this.#year === null;
        this.#end--;
        continue;
      }
      if (this.#end - this.#start === 1) return;
      const pair = this.#end - this.#start > 2 ? marksOf(`${before} ${word}`) : null;
      if (pair?.every(({ sureness }) => sureness === 'always')) {
        this.#take(pair);
        this.#end -= 2;
        isNextToMark = true;
        continue;
      }
      const marks = marksOf(word);
      if (marks && this.#isMarkAtEnd(word, marks, isNextToMark)) {
        this.#take(marks);
        isNextToMark = true;
      } else if (!SEASONS.test(word) && !this.#isYearAtEnd(word) && !this.#isCountryAtEnd(word)) return;
      this.#end--;
    }
  }

  #isMarkAtEnd(word: string, marks: readonly Mark[], isNextToMark: boolean) {
    if (marks.every(({ sureness }) => sureness === 'always')) return true;
    const before = this.#words[this.#end - 2]!;
    if (isSeparator(before) || marksOf(before)?.every(({ sureness }) => sureness === 'always')) return true;
    if (yearOf(before) !== null && this.#end - this.#start > 2) return true;
    if (!/\d/.test(word) && this.#isCapitalsBesideOthers(word)) return true;
    const isWord = marks.every(({ sureness }) => sureness !== 'name');
    return isNextToMark && isWord && !(this.#end - this.#start === 2 && ARTICLE.test(before));
  }

  #isCapitalsBesideOthers(word: string) {
    if (!isCapitals(word)) return false;
    for (let at = this.#start; at < this.#end - 1; at++)
      if (/\p{Ll}|\p{Lo}/u.test(this.#words[at]!)) return true;
    return false;
  }

  #isYearAtEnd(word: string) {
    const year = yearOf(word);
    if (year === null) return false;
    const before = this.#words[this.#end - 2]!;
    if (!isSeparator(before)) {
      // What stands before a mark has not been cleaned yet.
      const takesYear = this.takesBareYears || this.#end < this.#words.length;
      if (!takesYear || (this.#year !== null && this.#year !== year)) return false;
      const title = this.#words.slice(this.#start, this.#end - 1).join(' ');
      if (LEADS_ON.test(before) || ENDS_WITH_YEAR.test(title)) return false;
    }
    this.#year ??= year;
    return true;
  }

  #isCountryAtEnd(word: string) {
    const country = countryOf(word);
    if (!country || LEADS_ON.test(this.#words[this.#end - 2]!) || !this.#isCapitalsBesideOthers(word))
      return false;
    this.#country ??= country;
    return true;
  }

  #title() {
    const kept: string[] = [];
    for (let at = this.#start; at < this.#end; at++) {
      const word = this.#words[at]!;
      const marks = this.#end - this.#start > 1 ? marksOf(word) : null;
      if (marks?.every(({ sureness }) => sureness === 'always') && !isSmall(word)) this.#take(marks);
      else if (word !== GAP && !(isSeparator(word) && isSeparator(kept.at(-1)))) kept.push(word);
    }
    const title = trimMarks(kept.join(' '));
    return /[^\s.]{4}\.$/.test(title.slice(-5)) ? title.slice(0, -1) : title;
  }
}

const EDGES = ' |:,;/–—-';

function trimMarks(text: string) {
  let start = 0;
  let end = text.length;
  while (start < end && EDGES.includes(text[start]!)) start++;
  while (end > start && EDGES.includes(text[end - 1]!)) end--;
  return text.slice(start, end);
}

const ENTITIES: Readonly<Record<string, string>> = {
  amp: '&',
  quot: '"',
  apos: "'",
  '#39': "'",
  '#039': "'",
};

/** Puts blanks where names have bars, underscores, or the dots of a file name: "Dune.Part.Two.2024". */
function spaceOut(name: string) {
  let text = name;
  if (text.includes('&')) text = text.replace(/&(amp|quot|apos|#0?39);/g, (_, entity) => ENTITIES[entity]!);
  if (/[|_▀▄®™{}«]/.test(text))
    text = text
      .replace(/[_▀▄®™«]+/g, ' ')
      .replaceAll('|', ' | ')
      .replace(/\{([^{}]*)\}/g, '($1)');
  // Providers also cut long names off.
  if (/[([]\s*\d{4}\s*$/.test(text)) text += text.lastIndexOf('(') > text.lastIndexOf('[') ? ')' : ']';
  text = text
    .replace(/^([A-Z][A-Z0-9+]+):(?=\S)/, '$1: ')
    .replace(/^(FR|EN|VF|VOSTFR|MULTI|4K)-(?=\p{Lu}\p{Ll})/u, '$1 - ');
  if (/^\S+-(?:19|20)\d\d(?:-\S+)?$/.test(text)) text = text.replaceAll('-', ' ');
  if (!text.includes('.')) return text;
  text = text.replace(/\s(?:\||IMDB:?|[★⭐])\s*\d[.,]\d(?:\/10)?\s*$/i, '');
  return text.replace(/\S+/g, (word) => {
    const isFileName = /\..*\./.test(word) || (word === name.trim() && /^[^.]{2,}\.[^.]{2,}$/.test(word));
    if (!isFileName) return word;
    return word
      .replace(/\.(?:mkv|mp4|avi|ts|m4v)$/i, '')
      .replace(/(?<=(?:^|\.)\p{L}\.\p{L})\.(?=[^\s.]{2})/gu, '. ')
      .replace(/(?<=[^\s.()[\]]{2})\.(?=[^\s.])|(?<=[^\s.])\.(?=[^\s.()[\]]{2})/g, ' ');
  });
}

const RESOLUTIONS = ['4K', 'FHD+', 'FHD', 'HD', 'SD'];

function qualityOf(found: readonly string[]) {
  if (found.length === 0) return null;
  if (found.includes('CAM')) return 'CAM';
  const formats = ['IMAX', 'DOLBY VISION', '3D'].filter((format) => found.includes(format));
  const resolution =
    RESOLUTIONS.find((label) => found.includes(label)) ?? (found.includes('HDR') ? 'HDR' : null);
  return [...formats, ...(resolution ? [resolution] : [])].join(' ');
}
