import { PART_WORDS, withPlainParts } from './part_words.ts';
import { titleMatchKey } from './title_keys.ts';
import type { TitleName } from './title_names.ts';

/** What a title says of the series of films that it belongs to. */
export interface TitlePart {
  /** 2 in "Rocky II", "Dune: Part Two" and "Terminator 2: Judgment Day". */
  readonly number: number | null;
  /** What is called so without a number is part 1. */
  readonly series: string;
}

/** "Ocean's Eleven". A "one" alone mostly means somebody: "Ready Player One". */
const NUMBER_WORDS = 'two three four five six seven eight nine ten eleven twelve thirteen'.split(' ');
const NUMBER_WORD = new RegExp(`\\b(?:${NUMBER_WORDS.join('|')})\\b`, 'g');
/** "10 Things I Hate About You" has no part 1. */
const PRONOUN = new RegExp(`(?<!(?:${PART_WORDS})\\s)(?<![\\p{L}\\p{N}])I(?=,?\\s\\p{L})`, 'giu');

export function readTitlePart({ title }: Pick<TitleName, 'title'>): TitlePart {
  const key = withPlainParts(titleMatchKey(title.replace(PRONOUN, '').replace(/\b3D\b/i, '')))
    .replace(NUMBER_WORD, (word) => `${NUMBER_WORDS.indexOf(word) + 2}`)
    .replace(/ x$/, ' 10');
  const [, before, number] = /^(.*?)(\d+)\D*$/.exec(key) ?? [];
  if (number !== undefined) return { number: Number(number), series: before!.trim().replace(/ part$/, '') };
  // Match keys leave out years, also that of "Wonder Woman 1984".
  const year = title.match(/\b(?:19|20)\d\d\b/g)?.at(-1);
  return { number: year ? Number(year) : null, series: key };
}
