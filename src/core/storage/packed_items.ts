import { isObject } from '../read_values.ts';
import type { CatalogueKind } from './catalogue_keys.ts';
import { DamagedList } from './list_file.ts';

/**
 * The fields whose values differ from item to item. All other fields of a list's items take few values, and are kept
 * once for the items that share them.
 */
export interface OwnFields<Item> {
  /** Numbers, null, or lists of numbers. */
  readonly numbers: readonly (keyof Item & string)[];
  /** Strings, null, or lists of strings. */
  readonly texts: readonly (keyof Item & string)[];
  /** The field of `versions` that tells them apart. */
  readonly versionId: string;
}

/** How the items of one kind are stored. */
export interface ItemForm<Item> {
  toJson(item: Item): object;
  /** Returns null, or throws, when the object is not a valid item. */
  fromJson(object: Record<string, unknown>): Item | null;
  readonly own: OwnFields<Item>;
}

export type ItemForms<Items extends Record<CatalogueKind, unknown>> = {
  [Kind in CatalogueKind]: ItemForm<Items[Kind]>;
};

/**
 * Some items of a list in the form in which they are stored and come from workers: 150,000 films take 29 MB instead of
 * 79, and reading them takes a quarter of the time.
 */
export interface PackedItems {
  /** Items in their stored form, with blanks for what is not shared. The pieces that follow use them, too. */
  patterns: object[];
  /** For each item the place of its pattern among those of all pieces, followed by its own numbers. */
  numbers: (number | null)[];
  /** The own texts of all items, joined. Slicing them out is nearly free, because the engine does not copy them. */
  texts: string;
  /** The length of each text, or one of the marks below. */
  lengths: number[];
}
const NO_TEXT = -1;
const SAME_TEXT = -2;

/** The page unpacks this many in about 2 ms, so that even ten times slower devices stay smooth. */
const ITEMS_A_PIECE = 1000;

/** Earlier versions stored a list item by item. */
export const isPacked = (element: unknown): element is PackedItems =>
  isObject(element) && Array.isArray(element.patterns);

export function* packItems<Item>({ own, toJson }: ItemForm<Item>, items: readonly Item[]) {
  const places = new Map<string, number>();
  for (let from = 0; from < items.length; from += ITEMS_A_PIECE) {
    const piece: PackedItems = { patterns: [], numbers: [], texts: '', lengths: [] };
    const { numbers, lengths } = piece;
    const texts: string[] = [];
    let last: string | null = null;
    // Both return the blank that stands for the value in the pattern.
    const takeNumber = (number: number | null) => {
      numbers.push(number);
      return 0;
    };
    const takeText = (text: string | null) => {
      if (text === null) lengths.push(NO_TEXT);
      else if (text === last) lengths.push(SAME_TEXT);
      else {
        last = text;
        texts.push(text);
        lengths.push(text.length);
      }
      return '';
    };
    for (const item of items.slice(from, from + ITEMS_A_PIECE)) {
      const at = numbers.push(0) - 1;
      const pattern = withOwn(item, own, takeNumber, takeText);
      const key = JSON.stringify(pattern);
      let place = places.get(key);
      if (place === undefined) {
        place = places.size;
        places.set(key, place);
        piece.patterns.push(toJson(pattern));
      }
      numbers[at] = place;
    }
    piece.texts = texts.join('');
    yield piece;
  }
}

/** Reads the pieces of one list, in their order. */
export class PackedReader<Item> {
  readonly #patterns: Item[] = [];

  constructor(private readonly form: ItemForm<Item>) {}

  read({ patterns, numbers, texts, lengths }: PackedItems): Item[] {
    const { own, fromJson } = this.form;
    for (const stored of patterns) {
      const pattern = fromJson(stored as Record<string, unknown>);
      if (pattern === null) throw new DamagedList();
      this.#patterns.push(pattern);
    }
    const items: Item[] = [];
    let numbersRead = 0;
    let textsRead = 0;
    let textEnd = 0;
    let last = '';
    const nextNumber = () => numbers[numbersRead++]!;
    const nextText = () => {
      const length = lengths[textsRead++]!;
      if (length === NO_TEXT) return null;
      if (length !== SAME_TEXT) {
        last = texts.slice(textEnd, textEnd + length);
        textEnd += length;
      }
      return last;
    };
    while (numbersRead < numbers.length)
      items.push(withOwn(this.#patterns[nextNumber()]!, own, nextNumber, nextText));
    if (textEnd !== texts.length || textsRead !== lengths.length) throw new DamagedList();
    return items;
  }
}

/** Returns a copy of the item in which `number` and `text` have replaced each value that is its own. */
function withOwn<Item>(
  item: Item,
  { numbers, texts, versionId }: OwnFields<Item>,
  number: (value: number | null) => unknown,
  text: (value: string | null) => unknown,
) {
  const copy = { ...item } as Record<string, unknown>;
  for (const key of numbers) copy[key] = replaced(copy[key] as number, number);
  for (const key of texts) copy[key] = replaced(copy[key] as string, text);
  copy.versions = (copy.versions as Record<string, unknown>[]).map((version) => ({
    ...version,
    [versionId]: number(version[versionId] as number),
  }));
  return copy as Item;
}

const replaced = <Value>(value: Value | readonly Value[], replace: (value: Value) => unknown) =>
  Array.isArray(value) ? value.map((each) => replace(each)) : replace(value as Value);
