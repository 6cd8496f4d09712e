import { GENRE_WORDS } from '#text/genre_words.ts';
import { comparableWords } from '#text/plain_letters.ts';
import { SUBJECTS, type Subject } from '#text/subjects.ts';
import type { Kind } from '../film_data/film_records.ts';
import { HEAVY, MOODS, TASTES, type Taste } from './tastes.ts';
import {
  AND,
  ASKING,
  BEFORE_NO_NAME,
  BUT,
  CLASSIC,
  COMPANY,
  DECADE,
  decadeOf,
  FAMILY,
  FROM_YEAR,
  isAroundNames,
  isIdle,
  isKnown,
  KINDS,
  MEANWHILE,
  NOT,
  OF,
  OR,
  PORTUGUESE,
  RECENT,
  ROLES,
  SINCE,
  UNTIL,
  YEAR_ALONE,
} from './wish_words.ts';

/** A person or title that a wish seems to name. Only a search tells whether anybody is called so. */
export interface WishedName {
  /** What the words before it say. Without such words it has to be somebody's whole name. */
  role: keyof typeof ROLES | undefined;
  /** If nobody is called like the first text, the next one may be the name. */
  texts: readonly string[];
}

const CLASSIC_AFTER_YEARS = 20;
const RECENT_FOR_YEARS = 2;
const MOST_NAMES = 3;
const LONGEST_NAME = 6;
const LONGEST_WISH = 300;
const MOST_WORDS = 8;
/** Stands where something has been read, since no name goes on behind it. */
const CUT = ' | ';
const partsOf = (text: string) => text.split('|').map((part) => part.trim().replace(/ +/g, ' '));

/** Takes a wish in the viewer's own words apart. Capital letters tell nothing: few type them on a television. */
export function readWords(whole: string) {
  const prompt = whole.slice(0, LONGEST_WISH);
  const text = comparableWords(prompt);
  const period = new Period();
  const said = prompt
    .split(/[,;\n،()]/)
    .map((part) => period.cutFrom(comparableWords(part).replace(ASKING, CUT).replace(BUT, CUT)));
  const parts = said.map(markedNames);
  const rest = period.cutYearsFrom(parts.flatMap((part) => part.rest).join(CUT));
  const kinds = KINDS.filter(([, pattern]) => rest.search(pattern) >= 0).map(([kind]) => kind);
  const marked = parts.flatMap((part) => part.names);
  const names = [...marked, ...unmarkedNames(rest)].slice(0, MOST_NAMES);
  return {
    text,
    kinds: kinds.length > 0 ? kinds : (['movie', 'tv'] satisfies Kind[]),
    years: period.years,
    names: names.map((name) => ({ ...name, texts: name.texts.map((each) => asWritten(prompt, each)) })),
    /** What the wish says apart from names that have been found. */
    withoutNames: (found: readonly string[]) =>
      readFacts(found.reduce((all, name) => all.replace(comparableWords(name), CUT), said.join(CUT))),
  };
}

/** What a wish says apart from kinds, years and names. */
export interface Facts {
  readonly isForFamily: boolean;
  /** TMDB's ids, as for `avoided`. */
  readonly genres: readonly number[];
  readonly moods: readonly Taste[];
  readonly avoided: ReadonlySet<number>;
  readonly subjects: readonly Subject[];
  /** How the wish names the subjects that are no countries. */
  readonly topics: readonly string[];
  /** What has no meaning here, and may stand in a title's name. */
  readonly words: readonly string[];
}

/** From so much of a taste on, a genre is what somebody means who does not want it. */
const MEANT = 0.9;

function readFacts(text: string): Facts {
  const { avoided, isLight, ...said } = readNegations(text);
  let { rest } = said;
  const cut = (pattern: RegExp) => {
    const found = pattern.exec(rest)?.[0];
    if (found) rest = rest.replace(new RegExp(pattern, 'g'), CUT);
    return found;
  };
  const named = SUBJECTS.map((subject) => ({ subject, text: cut(subject.words) })).filter(({ text }) => text);
  const moods = MOODS.flatMap(([mood, words]) => (cut(words) ? [mood] : []));
  const isForFamily = cut(FAMILY);
  const genres = GENRE_WORDS.flatMap(([genre, words]) => (cut(words) ? [genre] : []));
  const words = [COMPANY, MEANWHILE, YEAR_ALONE, ...KINDS.map(([, kind]) => kind)]
    .reduce((all, pattern) => all.replace(pattern, CUT), rest)
    .split(/[ |]+/)
    .filter((word) => word && !isIdle(word));
  return {
    isForFamily: !!isForFamily,
    genres,
    moods: isLight && moods.length === 0 ? [TASTES.feelGood] : moods,
    // "Action without violence"
    avoided: new Set([...avoided].filter((genre) => !genres.includes(genre))),
    subjects: named.map(({ subject }) => subject),
    topics: named.flatMap(({ subject, text }) => (subject.isOrigin ? [] : text!)),
    words: [...new Set(words)].slice(0, MOST_WORDS),
  };
}

/** What may follow "not", and the taste of whoever wants it. */
const TO_AVOID: readonly (readonly [words: RegExp, taste?: Taste])[] = [
  ...SUBJECTS.map(({ words }) => [words] as const),
  ...MOODS.map(([taste, words]) => [words, taste] as const),
  ...GENRE_WORDS.map(([genre, words]) => [words, new Map([[genre, 1]])] as const),
];

/** The genres that a wish does not want, whether it wants something light in their place, and the rest of it. */
function readNegations(text: string) {
  const isPortuguese = text.search(PORTUGUESE) >= 0;
  const [wanted = '', ...unwanted] = (isPortuguese ? text.replaceAll(' no ', ' em ') : text).split(NOT);
  const avoided = new Set<number>();
  let isLight = false;
  const readPart = (part: string): string => {
    const start = part.trim().replace(OR, '');
    const found = TO_AVOID.find(([words]) => start.search(words) === 0);
    if (!found) return part;
    const [words, taste = new Map<number, number>()] = found;
    isLight ||= HEAVY.includes(taste);
    for (const [genre, weight] of taste) if (weight >= MEANT) avoided.add(genre);
    return readPart(start.replace(words, ''));
  };
  const rest = [wanted, ...unwanted.map(readPart)].join(CUT);
  return { avoided, isLight, rest };
}

interface Years {
  earliest?: number | undefined;
  latest?: number | undefined;
}

/** The years that a wish names. Of several periods, all that lies between. */
class Period {
  readonly #named: Years = {};
  /** "A classic" may be from any year that was long ago, unless the wish says which. */
  readonly #vague: Years = {};

  get years() {
    const { earliest, latest } = this.#named;
    return earliest || latest ? this.#named : this.#vague;
  }

  cutFrom(text: string) {
    const thisYear = new Date().getFullYear();
    return text
      .replace(DECADE, (...match) => {
        const { a, b, c, d } = match.at(-1) as Record<string, string | undefined>;
        const start = decadeOf(a ?? b ?? c ?? d ?? '');
        return widen(this.#named, start, start && start + 9);
      })
      .replace(SINCE, (_, year) => widen(this.#named, Number(year), undefined))
      .replace(UNTIL, (_, year) => widen(this.#named, undefined, Number(year)))
      .replace(FROM_YEAR, (_, year) => widen(this.#named, Number(year), Number(year)))
      .replace(CLASSIC, () => widen(this.#vague, undefined, thisYear - CLASSIC_AFTER_YEARS))
      .replace(RECENT, () => widen(this.#vague, thisYear - RECENT_FOR_YEARS, undefined));
  }

  cutYearsFrom(text: string) {
    return text.replace(YEAR_ALONE, (_, year) => widen(this.#named, Number(year), Number(year)));
  }
}

function widen(years: Years, from: number | undefined, to: number | undefined) {
  if (from) years.earliest = Math.min(years.earliest ?? from, from);
  if (to) years.latest = Math.max(years.latest ?? to, to);
  return CUT;
}

/** Finds what follows "with", "by" and "like". The rest is all that cannot be a name. */
function markedNames(text: string) {
  const names: WishedName[] = [];
  const rest: string[] = [];
  for (const part of partsOf(text)) {
    const marks = Object.entries(ROLES)
      .flatMap(([role, pattern]) =>
        [...part.matchAll(pattern)].map(({ 0: mark, index }) => ({
          role: role as keyof typeof ROLES,
          index,
          end: index + mark.length,
        })),
      )
      .sort((one, other) => one.index - other.index);
    rest.push(part.slice(0, marks[0]?.index));
    for (const [at, { role, end }] of marks.entries()) {
      const following = part.slice(end, marks[at + 1]?.index).trim();
      const named =
        role === 'like'
          ? // "Gone with the Wind"
            [titleTexts([part.slice(end).trim(), following])]
          : following.split(AND).map((name) => (BEFORE_NO_NAME.test(name) ? [] : personTexts(name)));
      const found = named.filter((texts) => texts.length > 0).map((texts) => ({ role, texts }));
      names.push(...found);
      if (found.length === 0) rest.push(following);
      else if (role === 'like') break;
    }
  }
  return { names, rest };
}

/** "Tom hanks films" and "une comédie de francis veber": what says nothing else may be somebody. */
const unmarkedNames = (rest: string) =>
  partsOf(KINDS.reduce((text, [, kind]) => text.replace(kind, CUT), rest))
    .flatMap((part) => part.split(AND))
    .flatMap((part): WishedName[] => {
      const words = part.split(' ');
      const start = words.findIndex((word) => !isKnown(word));
      if (start < 0) return [];
      const role = OF.test(words[start - 1] ?? '') ? 'by' : undefined;
      const name = words.slice(start).join(' ');
      // "Western de Sergio Leone". In Arabic, "by" is the first letter of the name.
      const behindOf = / (?:de|by|of) (.+ .+)/.exec(name)?.[1] ?? /^ل(\S{3}.*)/.exec(name)?.[1];
      const texts = [name, ...(behindOf ? [behindOf] : [])]
        .flatMap(personTexts)
        .filter((text) => role || text.includes(' '));
      return texts.length > 0 ? [{ role, texts }] : [];
    });

/** The words of a person's name. Some end like a genre or a language: "Kevin Spacey", "Claire Danes". */
function personTexts(text: string) {
  const words = text.split(' ');
  const start = words.findIndex((word) => !isAroundNames(word));
  const end = words.findLastIndex((word) => !isKnown(word)) + 1;
  if (start < 0 || end <= start) return [];
  const hasMore = words[end] && !isAroundNames(words[end]);
  return [...(hasMore ? [end + 1] : []), end]
    .map((last) => words.slice(start, last))
    .filter(({ length }) => length <= LONGEST_NAME)
    .map((name) => name.join(' '));
}

/** "Like a comedy" names no film, but "like A Quiet Place" and "like Scary Movie" do. */
const titleTexts = (texts: readonly string[]) =>
  [
    ...new Set(texts.map((text) => text.replace(/(?: (?:please|tonight|s il vous plait|por favor))+$/, ''))),
  ].filter((text) => {
    const words = text.split(' ');
    return !words.every(isKnown) || (words.length > 1 && !isAroundNames(words[0]!));
  });

/** Film data are searched for the name as it was typed, with the signs that Arabic needs. */
function asWritten(prompt: string, name: string) {
  const pieces = [...prompt.matchAll(/[\p{L}\p{M}\p{N}]+/gu)];
  const plain = pieces.map(([piece]) => comparableWords(piece));
  const words = name.split(' ');
  const at = plain.findIndex((_, first) => words.every((word, place) => plain[first + place] === word));
  const last = pieces[at + words.length - 1];
  return at < 0 || !last ? name : prompt.slice(pieces[at]!.index, last.index + last[0].length);
}
