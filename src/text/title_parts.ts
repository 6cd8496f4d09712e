import { titleMatchKey } from './title_keys.ts';
import type { TitleName } from './title_names.ts';

/** What a title says of the series of films that it belongs to. */
export interface TitlePart {
  /** 2 in "Rocky II", "Dune: Part Two" and "Terminator 2: Judgment Day". */
  readonly number: number | null;
  /** What is called so without a number is part 1. */
  readonly series: string;
}

const PART_WORD = 'part|chapter|episode|vol|volume|partie|chapitre|parte|capitulo|teil|الجزء';
/** Of the parts 1, 2 and 3, as they are written beside "part". */
const ORDINALS = [
  'one|premiere|primera|primeira|uno|um|erster|الاول',
  'two|deuxieme|seconde|segunda|dos|dois|zweiter|الثاني',
  'three|troisieme|tercera|terceira|tres|dritter|الثالث',
];
const WRITTEN_PARTS = ORDINALS.map(
  (words) =>
    new RegExp(`(?<!\\p{L})(?:(?:${PART_WORD}) (?:${words})|(?:${words}) (?:${PART_WORD}))(?!\\p{L})`, 'u'),
);
/** "Ocean's Eleven". A "one" alone mostly means somebody: "Ready Player One". */
const NUMBER_WORDS = 'two three four five six seven eight nine ten eleven twelve thirteen'.split(' ');
const NUMBER_WORD = new RegExp(`\\b(?:${NUMBER_WORDS.join('|')})\\b`, 'g');
const PART_AT_END = new RegExp(` (?:${PART_WORD})$`);
/** "10 Things I Hate About You" has no part 1. */
const PRONOUN = new RegExp(`(?<!(?:${PART_WORD})\\s)(?<![\\p{L}\\p{N}])I(?=,?\\s\\p{L})`, 'giu');

export function readTitlePart({ title }: Pick<TitleName, 'title'>): TitlePart {
  const key = WRITTEN_PARTS.reduce(
    (text, written, at) => text.replace(written, `${at + 1}`),
    titleMatchKey(title.replace(PRONOUN, '').replace(/\b3D\b/i, '')),
  )
    .replace(NUMBER_WORD, (word) => `${NUMBER_WORDS.indexOf(word) + 2}`)
    .replace(/ x$/, ' 10');
  const [, before, number] = /^(.*?)(\d+)\D*$/.exec(key) ?? [];
  if (number !== undefined)
    return { number: Number(number), series: before!.trim().replace(PART_AT_END, '') };
  // Match keys leave out years, also that of "Wonder Woman 1984".
  const year = title.match(/\b(?:19|20)\d\d\b/g)?.at(-1);
  return { number: year ? Number(year) : null, series: key };
}
