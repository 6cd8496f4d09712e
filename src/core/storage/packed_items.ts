import { isObject } from '../read_values.ts';
import type { CatalogueKind } from './catalogue_keys.ts';
import { KnownPatterns } from './known_patterns.ts';
import { DamagedList } from './list_file.ts';

/**
 * The fields whose values differ from item to item. All other fields of a list's items take few values, and
 * are kept once for the items that share them.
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
 * Some items of a list in the form in which they are stored and come from workers: 150,000 films take 29 MB
 * instead of 79, and reading them takes a quarter of the time.
 */
export interface PackedItems {
  /**
   * Items in their stored form, with blanks for what is not shared, and without versions. The pieces
   * that follow use them, too.
   */
  patterns: object[];
  /** The same for versions: each is the only one of an item that is otherwise blank. */
  versionPatterns: object[];
  /**
   * For each item the place of its pattern among those of all pieces, its own numbers and the number of its
   * versions; and for each of these the place of its pattern and its id.
   */
  numbers: (number | null)[];
  /**
   * The own texts of all items, joined. Slicing them out is nearly free, because the
   * engine does not copy them.
   */
  texts: string;
  /** The length of each text, or one of the marks below. */
  lengths: number[];
}
const NO_TEXT = -1;
const SAME_TEXT = -2;

/**
 * With more, their texts no longer fit into the memory that the engine reuses, and
 * packing takes twice as long.
 */
const ITEMS_A_PIECE = 250;

/** Earlier versions stored a list item by item. */
export const isPacked = (element: unknown): element is PackedItems =>
  isObject(element) && Array.isArray(element.patterns);

/** What the functions below need to know of an item. */
interface Versioned {
  readonly versions: readonly object[];
}

export function* packItems<Item>({ own, toJson }: ItemForm<Item>, items: Iterable<Item>) {
  const { versionId } = own;
  const patterns = new KnownPatterns(new Set([...own.numbers, ...own.texts, 'versions']));
  const versionPatterns = new KnownPatterns(new Set([versionId]));
  for (const itemsOfPiece of batchesOf(items, ITEMS_A_PIECE)) {
    const piece: PackedItems = { patterns: [], versionPatterns: [], numbers: [], texts: '', lengths: [] };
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
    for (const item of itemsOfPiece) {
      const { versions } = item as Versioned;
      const { place, isNew } = patterns.find(item as object);
      numbers.push(place, versions.length);
      const blank = { ...withOwn(item, own, takeNumber, takeText), versions: [] };
      if (isNew) piece.patterns.push(toJson(blank));
      for (const version of versions as readonly Record<string, number>[]) {
        const { place, isNew } = versionPatterns.find(version);
        numbers.push(place, version[versionId]!);
        if (isNew)
          piece.versionPatterns.push(toJson({ ...blank, versions: [{ ...version, [versionId]: 0 }] }));
      }
    }
    piece.texts = texts.join('');
    yield piece;
  }
}

function* batchesOf<Item>(items: Iterable<Item>, size: number) {
  let batch: Item[] = [];
  for (const item of items)
    if (batch.push(item) === size) {
      yield batch;
      batch = [];
    }
  if (batch.length > 0) yield batch;
}

/** Reads the pieces of one list, in their order. */
export class PackedReader<Item> {
  readonly #patterns: Item[] = [];
  readonly #versionPatterns: object[] = [];

  constructor(private readonly form: ItemForm<Item>) {}

  read({ patterns, versionPatterns, numbers, texts, lengths }: PackedItems): Item[] {
    const { own } = this.form;
    for (const stored of patterns) this.#patterns.push(this.#patternOf(stored));
    for (const stored of versionPatterns)
      this.#versionPatterns.push((this.#patternOf(stored) as Versioned).versions[0]!);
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
    while (numbersRead < numbers.length) {
      const pattern = this.#patterns[nextNumber()]!;
      const versions: object[] = new Array(nextNumber());
      const item = withOwn(pattern, own, nextNumber, nextText);
      for (let at = 0; at < versions.length; at++)
        versions[at] = { ...this.#versionPatterns[nextNumber()], [own.versionId]: nextNumber() };
      items.push(Object.assign(item as object, { versions }) as Item);
    }
    if (textEnd !== texts.length || textsRead !== lengths.length) throw new DamagedList();
    return items;
  }

  #patternOf(stored: object) {
    const pattern = this.form.fromJson(stored as Record<string, unknown>);
    if (pattern === null) throw new DamagedList();
    return pattern;
  }
}

/** Returns a copy of the item in which `number` and `text` have replaced each value that is its own. */
function withOwn<Item>(
  item: Item,
  { numbers, texts }: OwnFields<Item>,
  number: (value: number | null) => unknown,
  text: (value: string | null) => unknown,
) {
  const copy = { ...item } as Record<string, unknown>;
  for (const key of numbers) copy[key] = replaced(copy[key] as number, number);
  for (const key of texts) copy[key] = replaced(copy[key] as string, text);
  return copy as Item;
}

const replaced = <Value>(value: Value | readonly Value[], replace: (value: Value) => unknown) =>
  Array.isArray(value)
    ? value.length > 0
      ? // A function of its own here would cost memory for every field of every item.
        value.map(replace)
      : value // shared by all items that have none
    : replace(value as Value);
