import { withoutEntities } from './entities.ts';
import { countryOf, isKnownCode, isOrigin, languageOfCode, type Mark, marksOf } from './name_marks.ts';
import { areSeasons, GAP, isCapitals, type NameWord, seasonOf, wordOf, yearOf } from './name_words.ts';
import { plainCapitals, unifyDividers } from './plain_letters.ts';
import { spaceOut } from './spaced_names.ts';
import { tidyName } from './tidy_name.ts';

/** What a provider's name for a film, a series or one of its versions says. */
export interface TitleName {
  /** As people write it. It is the whole name when nothing else would be left. */
  readonly title: string;
  readonly year: number | null;
  /** "US" in "The Office (US)", which is another series than "The Office (UK)". */
  readonly country: string | null;
  /** 2 in "Naruto S02", for lists in which each season is a series of its own. */
  readonly season: number | null;
  /**
   * "Fast" in "How to Sell Drugs Online (Fast)". Lists also write a second name there,
   * so titles are found without.
   */
  readonly addition: string | null;
  /** ISO codes, "multi", and "vostfr" for French subtitles. */
  readonly languages: readonly string[];
  /** The original sound, with subtitles in one of `languages`. */
  readonly isSubtitled: boolean;
  /** Such as "4K" or "IMAX 4K". Null when the name says nothing. */
  readonly quality: string | null;
  /** "Director's cut" */
  readonly edition: string | null;
  readonly isBackup: boolean;
}

/** Bounds the work on hostile names. */
const LONGEST_NAME = 400;

const isSmall = (word: string) => /\p{Ll}/u.test(word) && !/\p{Lu}/u.test(word);

/** Films whose name ends with a year. */
const ENDS_WITH_YEAR =
  /^(?:wonder woman|death race|godzilla|dracula|blues brothers|fantasia|heavy metal|airport|fear street.*|argentina|space|tn|(?:wwe|aew) .*)$/i;
/** No film of a later year is called like one that has passed. */
const LAST_YEAR_AS_NAME = 2012;
/** "Class of 1984", "Made in USA". */
const LEADS_ON = /^(?:of|in|from|since|the|to|en|de|du|des|del|von|im|depuis|aux?|à)$|[,:]$/i;
/** Two capital letters in front of a separator that begin a title: "PS - I Love You". */
const BEGINS_TITLE = /^(?:ET|PS|UP|RV|MI|AI|ID|GO|OZ|MY|XX)$/;
/** "FR | ", "EN: ": the title follows. */
const ONLY_CODES = /^[\s|]*(?:[A-Z\d+ ]{2,8}[|:–-])* *$/;
const CLEAR_ORIGIN = /^(?:netflix|disney|hulu|marvel|pixar|prime|video|.*\+)$/i;
/** "(Part 2)" and "(2ème partie)" tell a film from its first part. */
const PART =
  /^(?:(?:part(?:i?e)?|teil|vol(?:ume)?|chapter|chapitre|cap[ií]tulo|kapitel)\.?\s*(?:\d+|[ivx]+|one|two|three|une?|deux|trois|uno|d[ou]s|tres|tre|due|dois)|\S+ (?:part(?:i?e)?|teil)|الجزء \S+)$/i;
/** Between two marks: "VF et VOSTFR". */
const JOINS = /^(?:&|and|et|e|y|i|und|ve|و)$/i;
/** "Birdman or (The Unexpected Virtue of Ignorance)" */
const UNFINISHED = /\s(?:or|and|of|the|ou|et|oder|und)\s*$/i;
/** But "II" is no remark. */
const REMARK = /^(?![IVX]+$)\p{Lu}{2,}$/u;
const ARTICLE = /^(?:the|an?|les?|la|l['’]|das|der|die|el|los|las|il|lo|o|os|as)$/i;

/** Most names say nothing of one of them, so a shared list saves a third of the memory that they take. */
const NONE: readonly string[] = [];
const including = (list: readonly string[], item: string | undefined) =>
  item === undefined || list.includes(item) ? list : [...list, item];

/** Whether the word says what a version is wherever it stands beside other marks. */
const isClear = (word: NameWord | undefined) =>
  word?.marks?.every(({ sureness }) => sureness !== 'name') === true;

/**
 * Reads one name: first what stands in brackets, then what stands before and behind the title. Callers use
 * `readTitleName`.
 */
export class TitleNameReader {
  #words: NameWord[];
  /** The title lies between these two. */
  #start = 0;
  #end: number;
  #year: number | null = null;
  #country: string | null = null;
  #season: number | null = null;
  addition: string | null = null;
  #edition: string | null = null;
  #isBackup = false;
  #isSubtitled = false;
  #languages = NONE;
  #qualities = NONE;

  constructor(
    private readonly name: string,
    private readonly takesBareYears: boolean,
  ) {
    const text = unifyDividers(plainCapitals(withoutEntities(name.slice(0, LONGEST_NAME))));
    this.#words = wordsOf(this.#withoutBrackets(spaceOut(text)));
    this.#end = this.#words.length;
  }

  read(): TitleName {
    // It reads the rest, too.
    const title = this.readTitle();
    return {
      title: title ?? this.name.trim(),
      year: this.#year,
      country: this.#country,
      season: this.#season,
      addition: this.addition,
      languages: this.#languages,
      isSubtitled: this.#isSubtitled,
      quality: qualityOf(this.#qualities),
      edition: this.#edition,
      isBackup: this.#isBackup,
    };
  }

  /** The title alone. Null when the name has none, as in "[HD]". */
  readTitle() {
    this.#readStart();
    this.#readYearAtStart();
    this.#readKindAtStart();
    this.#cutRelease();
    this.#readEnd();
    return this.#title();
  }

  /**
   * Takes in what stands in brackets. A group that belongs to the title stays, as
   * in "(500) Days" and "[REC]".
   */
  #withoutBrackets(text: string) {
    if (!/[([]/.test(text)) return text;
    return text.replace(/\(([^()]*)\)|\[([^[\]]*)\]/g, (group, round, square, at: number) => {
      const content = (round ?? square).trim();
      const year = yearOf(/^(\d{4})\s*(?:[-–/]\s*(?:\d{4})?)?$/.exec(content)?.[1]);
      if (year !== null) {
        this.#year ??= year;
        return ` ${GAP} `;
      }
      if (areSeasons(content)) return ' ';
      const isFirst = () => ONLY_CODES.test(text.slice(0, at).replace(/[([][^)\]]*[)\]]/g, ' '));
      const country = countryOf(content);
      if (country && !isFirst()) this.#country ??= country;
      // Brazilian lists mark what is "legendado" like this.
      else if (square === 'L') this.#isSubtitled = true;
      else if (!this.#takeGroup(content, isFirst)) {
        const isInWord =
          /\p{L}/u.test(text[at + group.length] ?? '') ||
          /\p{L}\(\p{Ll}+$/u.test(text.slice(0, at) + group.slice(0, -1));
        const isTitle =
          /^(?:\d+|I{2,3}|IV|VI{1,3}|IX)$/.test(content) ||
          PART.test(content) ||
          UNFINISHED.test(text.slice(0, at));
        const isFromOrigin = isOrigin(content) && isCapitals(content);
        if (isInWord || isTitle || (content && !isFromOrigin && isFirst())) return group;
        const season = seasonOf(content);
        if (season !== null) this.#season ??= season;
        else if (round && isAddition(content)) {
          if (isFollowedByTitle(text.slice(at + group.length))) return group;
          this.addition ??= content;
        }
      }
      return ` ${GAP} `;
    });
  }

  /** Returns false when none of the words is a mark. */
  #takeGroup(content: string, isFirst: () => boolean) {
    const whole = marksOf(content);
    if (whole) return this.#take(whole);
    let isMark = false;
    const words = content.split(/[\s,;/+&|]+/);
    const areMarks = words.every((word) => marksOf(word));
    for (const word of words) {
      const marks = marksOf(word);
      // "(The Virtue of Ignorance)": small words are codes only among themselves, as in "(Hindi Dubbed)".
      if (marks && (areMarks || isCapitals(word) || marks.every(({ sureness }) => sureness !== 'name')))
        isMark = this.#take(marks);
      else this.#year ??= yearOf(word);
    }
    if (isMark || !/^[A-Z]{2}$/.test(content) || !isFirst()) return isMark;
    this.#languages = including(this.#languages, languageOfCode(content));
    return true;
  }

  #take(marks: readonly Mark[]) {
    for (const { quality, language, edition = null, isBackup, isSubtitled } of marks) {
      this.#edition ??= edition;
      this.#qualities = including(this.#qualities, quality);
      this.#languages = including(this.#languages, language);
      this.#isBackup ||= isBackup === true;
      this.#isSubtitled ||= isSubtitled === true;
    }
    return true;
  }

  /** Takes off what stands before the title: "|FR|VOSTFR| …", "4K-FR - …", "EN: …". */
  #readStart() {
    for (;;) {
      while (this.#words[this.#start]?.isSeparator) this.#start++;
      const end = this.#endOfCodes();
      if (end === null) return;
      this.#start = end;
    }
  }

  /** "2024 Twisters (2024)", "2024 | Twisters" */
  #readYearAtStart() {
    const year = yearOf(this.#words[this.#start]?.text);
    const isApart = year === this.#year || this.#words[this.#start + 1]?.text === '|';
    if (year === null || !isApart || !this.#hasTitle(this.#start + 1)) return;
    this.#year ??= year;
    this.#start++;
  }

  /** "Film" or "series" in front of an Arabic title. "فيلم هندي" is a film that is called so. */
  #readKindAtStart() {
    const kind = this.#words[this.#start]?.text;
    if (kind !== 'فيلم' && kind !== 'مسلسل') return;
    const title = this.#words.slice(this.#start + 1, this.#start + 3);
    if (title.length === 2 && title.every(({ endsTitle, isSeparator }) => endsTitle && !isSeparator))
      this.#start++;
  }

  /** The place behind a run of codes and its separator. Null when the title begins here. */
  #endOfCodes() {
    const words = this.#words;
    let at = this.#start;
    if (words[at]?.beginsTitle) return null;
    const codes: NameWord[] = [];
    let separator = '';
    for (; at < words.length && codes.length < 5 && !separator; at++) {
      const word = words[at]!;
      const { text } = word;
      if (word.isSeparator) separator = text;
      else if (text.length > 2 && (text.endsWith(':') || text.endsWith('-'))) {
        codes.push(wordOf(text.slice(0, -1)));
        separator = text.at(-1)!;
      } else codes.push(word);
    }
    while (words[at]?.isSeparator) at++;
    if (!separator || at === words.length) return this.#endOfBareCode();
    if (separator !== GAP && this.#isTitleWithYear(codes, at)) return null;
    // "Vod Ar: Joker"
    const isVod = /^vod$/i.test(codes[0]!.text);
    const areCodes = codes.every(
      (code, place) =>
        (isVod && codes.length > 1 && (place === 0 || languageOfCode(code.text))) ||
        this.#isCode(code, separator, at),
    );
    if (!areCodes) return this.#endOfBareCode();
    for (const code of codes) this.#takeCode(code);
    return at;
  }

  /** `rest` is the place where the title would begin. */
  #isCode(word: NameWord, separator: string, rest: number) {
    const { text, marks } = word;
    if (word.isOrigin)
      return (
        (/^(?:..|.*\+|vod)$/i.test(text) || this.#hasTitle(rest)) &&
        (separator === '|' || word.isCapitals || CLEAR_ORIGIN.test(text))
      );
    if (marks) {
      if (/^it$/i.test(text) && this.#isFilmIt(separator, this.#words[rest]!.text)) return false;
      // Brackets also stand behind titles, as in "Multi (2020) HDLight".
      if (separator === GAP && !this.#hasTitle(rest)) return false;
      if (word.isCapitals || isSmall(text)) return true;
      // "Hindi | …", but not "It - …"
      const isWord = marks.every(
        ({ sureness, language }) => sureness !== 'name' || (language && text.length > 4),
      );
      return isWord && this.#hasTitle(rest);
    }
    if (isKnownCode(text)) return word.isCapitals;
    const parts = text.split(/[-/&]/);
    if (parts.length > 1) {
      // "D-EN": a platform may be only a letter.
      const hasLanguage = parts.some(languageOfCode);
      return parts.every(
        (part) =>
          isOrigin(part) ||
          isKnownCode(part) ||
          marksOf(part) !== null ||
          (hasLanguage && /^[A-Z]$/.test(part)),
      );
    }
    const longest = separator === '|' ? 3 : 2;
    if (text.length > longest || !/^[A-Z]+$/.test(text) || BEGINS_TITLE.test(text)) return false;
    const isMixed = this.#words.slice(rest).some((other) => /[^\P{L}\p{Lu}]/u.test(other.text));
    return isMixed && this.#hasTitle(rest);
  }

  /** "IT: Chapter Two", "EN - IT: Welcome to Derry" */
  #isFilmIt(separator: string, next: string) {
    return /^(?:chap|cap|kap|welcome)/i.test(next) || (separator === ':' && this.#start > 0);
  }

  /** "FR - PK - 2014" and "US - 2019", but "US - 1917" is a film that is called so. */
  #isTitleWithYear(codes: readonly NameWord[], rest: number) {
    const words = this.#words.slice(rest).filter(({ isSeparator }) => !isSeparator);
    const year = words.length === 1 ? yearOf(words[0]!.text) : null;
    return (
      year !== null &&
      (this.#start > 0 || year > LAST_YEAR_AS_NAME) &&
      codes.every(({ marks }) => marks === null)
    );
  }

  #hasTitle(from: number) {
    return this.#words.some(
      ({ text, isSeparator, marks }, at) =>
        at >= from && !isSeparator && marks === null && yearOf(text) === null,
    );
  }

  #takeCode({ text, marks, isOrigin }: NameWord) {
    if (marks) this.#take(marks);
    else if (isKnownCode(text)) this.#languages = including(this.#languages, languageOfCode(text));
    else if (/[-/&]/.test(text)) for (const part of text.split(/[-/&]/)) this.#takeCode(wordOf(part));
    else if (!isOrigin) this.#languages = including(this.#languages, languageOfCode(text));
  }

  /** "4K Inception", "FR Inception": few codes are clear without a separator. */
  #endOfBareCode() {
    // "⭐FR⭐ Inception"
    const code = /^(\W*)(4K|UHD|FHD|FR|VF|VOSTFR|EN|MULTI)\1$/.exec(
      this.#words[this.#start]?.text ?? '',
    )?.[2];
    if (!code) return null;
    const rest = this.#words.slice(this.#start + 1);
    if (!rest.some(({ text, isCapitals }) => !isCapitals && /\p{L}/u.test(text))) return null;
    this.#take(marksOf(code)!);
    return this.#start + 1;
  }

  /** In the name of a file, everything behind the first sure mark is about the file. */
  #cutRelease() {
    const words = this.#words;
    const isFileName = () => /^\S+$/.test(this.name.trim());
    let cut = words.findIndex(
      ({ marks }, at) =>
        marks !== null &&
        at > this.#start &&
        marks.some((mark) => mark.isRelease || (mark.sureness === 'always' && isFileName())),
    );
    if (cut < 0) return;
    for (const { marks, isSureMark } of words.slice(cut)) if (isSureMark) this.#take(marks!);
    if (isFileName()) cut = this.#endOfYear(cut);
    // "Jawan 2023 1080p NF WEB-DL"
    const origin = words[cut - 1]!;
    if (cut - this.#start > 2 && origin.isOrigin && origin.isCapitals && !words[cut - 2]!.endsTitle) cut--;
    this.#words = [...words.slice(0, cut), wordOf(GAP)];
    this.#end = cut + 1;
  }

  /** What stands between year and marks is about the file as well: "Aliens.1986.Special.Edition.1080p". */
  #endOfYear(cut: number) {
    const words = this.#words;
    for (let at = cut - 1; at > this.#start; at--) {
      const { text } = words[at]!;
      if (/^S\d+E\d/i.test(text)) break;
      if (yearOf(text) === null) continue;
      for (const { marks } of words.slice(at + 1, cut)) if (marks) this.#take(marks);
      return at + 1;
    }
    return cut;
  }

  /** Takes off what stands behind the title: "… 2021 MULTI 1080p", "… - French", "… | 2021". */
  #readEnd() {
    let isNextToMark = false;
    while (this.#end > this.#start) {
      const word = this.#words[this.#end - 1]!;
      const { text, marks } = word;
      if (word.isSeparator) {
        isNextToMark ||= text === GAP && this.#end === this.#words.length && this.#year === null;
        this.#end--;
        continue;
      }
      if (this.#end - this.#start === 1) return;
      const before = this.#words[this.#end - 2]!;
      if (isNextToMark && before.marks && JOINS.test(text)) {
        this.#end--;
        continue;
      }
      const mayBePair = (word.mayEndMark || before.mayBeginMark) && this.#end - this.#start > 2;
      const pair = mayBePair ? marksOf(`${before.text} ${text}`) : null;
      if (pair?.every(({ sureness }) => sureness === 'always')) {
        this.#take(pair);
        this.#end -= 2;
        isNextToMark = true;
        continue;
      }
      if (word.endsTitle) {
        if (this.#takeSeason(word, before)) continue;
        if (!this.#isRemark(word) && !this.#isOriginAtEnd(word, before)) return;
        this.#end--;
        continue;
      }
      if (marks && this.#isMarkAtEnd(word, before, isNextToMark)) {
        this.#take(marks);
        isNextToMark = true;
      } else if (word.season !== null) this.#season ??= word.season;
      else if (!areSeasons(text) && !this.#isYearAtEnd(text, before) && !this.#isCountryAtEnd(word, before))
        return;
      this.#end--;
    }
  }

  /** "Naruto - Saison 2", but "Open Season 2" is a film. */
  #takeSeason({ text }: NameWord, before: NameWord) {
    // "Season 1-6" is the whole series.
    if (before.isSeason && /^\d{1,2}-\d{1,2}$/.test(text) && this.#end - this.#start > 2) {
      this.#end -= 2;
      return true;
    }
    if (!before.isSeason || !/^\d{1,2}$/.test(text) || this.#end - this.#start < 3) return false;
    if (/^season$/i.test(before.text) && !this.#words[this.#end - 3]!.isSeparator) return false;
    this.#season ??= Number(text);
    this.#end -= 2;
    return true;
  }

  #isMarkAtEnd(word: NameWord, before: NameWord, isNextToMark: boolean) {
    if (word.isSureMark || before.isSeparator || before.isSureMark) return true;
    // "Türkçe Dublaj & Altyazı"
    if (JOINS.test(before.text) && isClear(word) && isClear(this.#words[this.#end - 3])) return true;
    // These are clear enough where the whole name is in capitals. The first means subtitled in Portuguese.
    if (/^(?:LEG|LATINO|CASTELLANO)$/.test(word.text) && !ARTICLE.test(before.text)) return true;
    if (this.#isBehindEnd()) return true;
    if (!/\d/.test(word.text) && this.#isCapitalsBesideOthers(word)) return true;
    return isNextToMark && isClear(word) && !(this.#end - this.#start === 2 && ARTICLE.test(before.text));
  }

  /**
   * Only marks stand between this word and a year or separator: "Hindi Dubbed" in "Jailer 2023 Hindi Dubbed".
   */
  #isBehindEnd() {
    let at = this.#end - 2;
    while (at > this.#start && this.#words[at]!.marks) at--;
    const { isSeparator, text } = this.#words[at]!;
    return at > this.#start && (isSeparator || yearOf(text) !== null);
  }

  /** "Coco (2017) SWESUB": capitals behind the year in brackets say something of the version. */
  #isRemark(word: NameWord) {
    if (!word.isCapitals || this.#year === null || !REMARK.test(word.text)) return false;
    let at = this.#end - 2;
    while (at > this.#start && REMARK.test(this.#words[at]!.text)) at--;
    return at > this.#start && this.#words[at]!.text === GAP && this.#isCapitalsBesideOthers(word);
  }

  /** "Encanto |disney|", "Duna - CINEMA" */
  #isOriginAtEnd(word: NameWord, before: NameWord) {
    if (!word.isOrigin || !before.isSeparator) return false;
    const isInBars = before.text === '|' && this.#words[this.#end]?.text === '|';
    return isInBars || this.#isCapitalsBesideOthers(word);
  }

  #isCapitalsBesideOthers(word: NameWord) {
    if (!word.isCapitals) return false;
    for (let at = this.#start; at < this.#end - 1; at++)
      if (/\p{Ll}|\p{Lo}/u.test(this.#words[at]!.text)) return true;
    return false;
  }

  #isYearAtEnd(word: string, before: NameWord) {
    const year = yearOf(word);
    if (year === null) return false;
    // "All Souls 2023 2023 (2001)"
    if (before.text === word && this.#end - this.#start > 2) {
      this.#end--;
    } else if (!before.isSeparator) {
      // What stands before a mark has not been cleaned yet.
      const takesYear = this.takesBareYears || this.#end < this.#words.length;
      if (!takesYear || (this.#year !== null && this.#year !== year)) return false;
      const title = this.#words.slice(this.#start, this.#end - 1).map(({ text }) => text);
      if (LEADS_ON.test(before.text) || ENDS_WITH_YEAR.test(title.join(' '))) return false;
    }
    this.#year ??= year;
    return true;
  }

  #isCountryAtEnd(word: NameWord, before: NameWord) {
    // "Invasion U.S.A."
    const country = word.text.includes('.') ? undefined : countryOf(word.text);
    if (!country || LEADS_ON.test(before.text) || !this.#isCapitalsBesideOthers(word)) return false;
    this.#country ??= country;
    return true;
  }

  #title() {
    const kept: string[] = [];
    const isOnlyWord = this.#end - this.#start === 1;
    let isBehindSeparator = false;
    for (let at = this.#start; at < this.#end; at++) {
      const word = this.#words[at]!;
      // "SD Gundam World": nobody writes this quality in front.
      const isName = at === this.#start && word.text === 'SD';
      if (word.isSureMark && !isOnlyWord && !isSmall(word.text) && !isName) this.#take(word.marks!);
      else if (word.text !== GAP && !(word.isSeparator && isBehindSeparator)) {
        kept.push(word.text);
        isBehindSeparator = word.isSeparator;
      }
    }
    return tidyName(kept.join(' '));
  }
}

/** Lists also say there what a version is, or a collection: "Nordic Subs", "Disney", "TV Series". */
function isAddition(content: string) {
  if (/^(?:imdb|tmdb|tvdb)\b/i.test(content)) return false;
  const words = content.split(/[\s,;/+&|-]+/);
  // "de" in "(La casa de papel)" is no code.
  const isMark = (word: string) => marksOf(word) !== null && !/^\p{Ll}{2}$/u.test(word);
  return /^\p{L}.*\p{Ll}/u.test(content) && !isOrigin(words.at(-1)!) && !words.some(isMark);
}

/** "Kevin (Probably) Saves the World" */
const isFollowedByTitle = (rest: string) =>
  wordsOf(rest.replace(/\([^()]*\)|\[[^[\]]*\]/g, ' ')).some(
    ({ text, endsTitle, isSeparator }) => endsTitle && !isSeparator && /\p{Ll}/u.test(text),
  );

const wordsOf = (text: string) => (text.match(/\S+/g) ?? []).map(wordOf);

const RESOLUTIONS = ['4K', 'FHD+', 'FHD', 'HD', 'SD'];

function qualityOf(found: readonly string[]) {
  if (found.length < 2) return found[0] ?? null;
  if (found.includes('CAM')) return 'CAM';
  const formats = ['IMAX', 'DOLBY VISION', '3D'].filter((format) => found.includes(format));
  const resolution =
    RESOLUTIONS.find((label) => found.includes(label)) ?? (found.includes('HDR') ? 'HDR' : null);
  return [...formats, ...(resolution ? [resolution] : [])].join(' ');
}
