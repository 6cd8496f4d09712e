import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { TimeSlices } from '#core/time_slices.ts';
import {
  foldNames,
  mayBeMistyped,
  type NamesToFold,
  type SearchQuery,
  scoreLabelMatch,
  scoreSimilarLabel,
} from '#text/search_text.ts';
import { letterPairsOf, noteLetterPairs } from '../services/letter_pairs.ts';
import type { SearchWork } from '../services/search_work.ts';

/** Two swapped letters change the pairs before, between and after them. */
const PAIRS_OF_MISTAKE = 3;
/** Copying this many names to the worker and back takes the page a few milliseconds. */
const ITEMS_PER_JOB = 5000;

interface Labels<Item> {
  readonly items: readonly Item[];
  /** Item i has its name at 2i and its display name, if that differs, at 2i + 1. */
  readonly labels: readonly string[];
  /** The letter pairs of both, at 2i and 2i + 1. */
  readonly pairs: Uint32Array;
}
const NO_LABELS = { items: [], labels: [], pairs: new Uint32Array() };

interface Named {
  readonly name: string;
  readonly displayName?: string | null;
  /** As the provider writes them. */
  readonly rawNames?: readonly string[];
  readonly versions?: readonly { readonly quality: string }[];
}

/** What all copies of an item have in common. Null for an item that is not to be found. */
type TitleOf<Item> = (item: Item) => object | null;

/** The folded names of one catalogue list. Each list is folded once, in a worker. */
export class LabelIndex<Item extends Named> {
  #ready: Labels<Item> = NO_LABELS;
  #building: { items: readonly Item[]; done: Promise<void> } | null = null;

  constructor(
    private readonly work: Pick<SearchWork, 'run'>,
    private readonly onChange: () => void,
  ) {}

  /** True while the first list is being folded. Later ones replace their predecessor when they are ready. */
  get isPending() {
    return this.#building !== null && this.#ready.items.length === 0;
  }

  async update(items: readonly Item[]) {
    if (items === (this.#building ?? this.#ready).items) return this.#building?.done;
    if (items.length === 0) {
      const wasFilled = this.#building !== null || this.#ready.items.length > 0;
      this.#building = null;
      this.#ready = { ...NO_LABELS, items };
      if (wasFilled) this.onChange();
      return;
    }
    const building = { items, done: Promise.resolve() };
    this.#building = building;
    building.done = this.#build(items, () => this.#building === building);
    if (this.isPending) this.onChange();
    return building.done;
  }

  /** The best match of each title, the best first. */
  rankLabelMatches(query: SearchQuery, limit: number, titleOf: TitleOf<Item> = (item) => item) {
    const { items, labels, pairs } = this.#ready;
    const [first = 0, second = 0] = letterPairsOf(query.words);
    const best = new Leaders<Item>(limit);
    for (let at = 0; at < items.length; at++) {
      // Rules out most labels without reading them: a key that took 32 ms with 230,000 names takes 5.
      if (first & ~pairs[2 * at]! || second & ~pairs[2 * at + 1]!) continue;
      const score = Math.max(
        scoreLabelMatch(query, labels[2 * at]!, best.scoreToBeat),
        scoreLabelMatch(query, labels[2 * at + 1]!, best.scoreToBeat),
      );
      if (score > best.scoreToBeat) best.add(items[at]!, titleOf(items[at]!), score);
    }
    return best.items;
  }

  /** Names that the query may mean if a letter of it is wrong. */
  rankSimilarLabels(query: SearchQuery, limit: number, titleOf: TitleOf<Item> = (item) => item) {
    const { items, labels, pairs } = this.#ready;
    const best = new Leaders<Item>(limit);
    if (!query.words.some(mayBeMistyped)) return best.items;
    const [longest = ''] = query.words;
    const [first = 0, second = 0] = letterPairsOf([longest]);
    for (let at = 0; at < items.length; at++) {
      const missing = countBits(first & ~pairs[2 * at]!) + countBits(second & ~pairs[2 * at + 1]!);
      if (missing > PAIRS_OF_MISTAKE) continue;
      const score = Math.max(
        scoreSimilarLabel(query, labels[2 * at]!, best.scoreToBeat),
        scoreSimilarLabel(query, labels[2 * at + 1]!, best.scoreToBeat),
      );
      if (score > best.scoreToBeat) best.add(items[at]!, titleOf(items[at]!), score);
    }
    return best.items;
  }

  async #build(items: readonly Item[], isWanted: () => boolean) {
    const labels: string[] = [];
    const pairs = new Uint32Array(2 * items.length);
    const slices = new TimeSlices();
    for (let from = 0; from < items.length; from += ITEMS_PER_JOB) {
      const names = items.slice(from, from + ITEMS_PER_JOB).map(namesOf);
      const folded = await this.work.run('foldLabels', { names }).catch(ignoreExpectedFailure);
      await slices.rest();
      if (!isWanted()) return;
      // If the worker has failed, a slow search is better than none.
      for (const label of folded ?? foldNames(names)) {
        noteLetterPairs(pairs, labels.length & ~1, label);
        labels.push(label);
      }
    }
    this.#building = null;
    this.#ready = { items, labels, pairs };
    this.onChange();
  }
}

/** Keeps the best matches only: two letters can match most of a list, and sorting all of them takes long. */
class Leaders<Item> {
  readonly #best: { item: Item; title: object; score: number }[] = [];
  scoreToBeat = 0;

  constructor(private readonly limit: number) {}

  get items() {
    return this.#best.map(({ item }) => item);
  }

  add(item: Item, title: object | null, score: number) {
    if (!title) return;
    const best = this.#best;
    const known = best.findIndex((other) => other.title === title);
    if (known >= 0 && best[known]!.score >= score) return;
    if (known >= 0) best.splice(known, 1);
    best.splice(best.findLastIndex((other) => other.score >= score) + 1, 0, { item, title, score });
    if (best.length > this.limit) best.pop();
    if (best.length === this.limit) this.scoreToBeat = best[this.limit - 1]!.score;
  }
}

function countBits(bits: number) {
  const pairs = bits - ((bits >>> 1) & 0x55555555);
  const fours = (pairs & 0x33333333) + ((pairs >>> 2) & 0x33333333);
  return Math.imul((fours + (fours >>> 4)) & 0x0f0f0f0f, 0x01010101) >>> 24;
}

/** The names of a channel's streams are not kept, but their qualities are. */
const namesOf = ({ name, displayName, rawNames, versions = [] }: Named): NamesToFold => [
  name,
  displayName === name ? '' : (displayName ?? ''),
  (rawNames ?? versions.map(({ quality }) => quality)).join(' '),
];
