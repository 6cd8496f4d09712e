const LEAST_SIMILARITY = 0.7;
const MOST_LENGTH_DIFFERENCE = 0.3;
const MOST_FOUND = 4;
/** So many channels have these words that they say nothing about which one is meant. */
const GENERIC_WORDS = new Set(['sport', 'sports', 'tv', 'channel', 'قناه', 'kanal']);
/** These tell apart the channels of one broadcaster: "ESPN" is neither "ESPN+" nor "ESPN News". */
const TELLING_WORDS = new Set(['+', 'plus', 'extra', 'premium', 'max', 'news', 'action', 'live']);

interface Name {
  readonly key: string;
  readonly words: readonly string[];
  readonly tellingWords: string;
  readonly isSport: boolean;
  readonly numbers: string;
}

/** Finds the match keys that are spelled nearly like another one. */
export class SimilarNames {
  /** By the first two letters of each word, which typing errors seldom concern. */
  readonly #byStart = new Map<string, Name[]>();

  add(key: string) {
    const name = readName(key);
    for (const start of startsOf(name)) {
      const names = this.#byStart.get(start);
      if (names) names.push(name);
      else this.#byStart.set(start, [name]);
    }
  }

  /** The most similar first. */
  find(key: string): readonly string[] {
    const wanted = readName(key);
    const candidates = new Set(startsOf(wanted).flatMap((start) => this.#byStart.get(start) ?? []));
    const found: { key: string; score: number }[] = [];
    for (const name of candidates) {
      if (!couldBeMeant(wanted, name)) continue;
      // Among names that contain all the words, the one with the fewest others is meant.
      const score = Math.max(similarity(key, name.key), wordShare(wanted, name));
      if (score >= LEAST_SIMILARITY) found.push({ key: name.key, score });
    }
    return found
      .sort((one, other) => other.score - one.score || one.key.length - other.key.length)
      .slice(0, MOST_FOUND)
      .map((name) => name.key);
  }
}

function readName(key: string): Name {
  const words = key.match(/[\p{L}\p{M}]+|\+/gu) ?? [];
  const telling = new Set(words.filter((word) => TELLING_WORDS.has(word)));
  return {
    key,
    words: words.filter((word) => !GENERIC_WORDS.has(word) && !telling.has(word)),
    tellingWords: [...telling].sort().join(' '),
    isSport: /\bsports?\b/.test(key),
    numbers: key.match(/\d+/g)?.map(Number).join(' ') ?? '',
  };
}

const startsOf = ({ words }: Name) => [...new Set(words.map((word) => word.slice(0, 2)))];

/** Similar spelling is not enough: "Arena Sports 4" is neither "Arena Sports 1" nor "Sky Sports 4". */
function couldBeMeant(wanted: Name, other: Name) {
  if (wanted.tellingWords !== other.tellingWords || wanted.isSport !== other.isSport) return false;
  if (wanted.numbers !== other.numbers) {
    // "Eurosport" and "Eurosport 1" are one channel, "TVP 1" and "TVP Info" are two.
    const isFirst = (wanted.numbers || '1') === (other.numbers || '1');
    if (!isFirst || wanted.words.length !== other.words.length) return false;
  }
  return closeWords(wanted, other) > wanted.words.length / 2;
}

const closeWords = (wanted: Name, other: Name) =>
  wanted.words.filter((word) => other.words.some((each) => isClose(word, each))).length;

const isClose = (one: string, other: string) =>
  one === other ||
  (Math.min(one.length, other.length) > 3 &&
    (one.startsWith(other) ||
      other.startsWith(one) ||
      (Math.abs(one.length - other.length) < 2 && editDistance(one, other) < 2)));

const wordShare = (wanted: Name, other: Name) => closeWords(wanted, other) / wanted.words.length;

function similarity(one: string, other: string) {
  const longer = Math.max(one.length, other.length);
  return Math.abs(one.length - other.length) / longer > MOST_LENGTH_DIFFERENCE
    ? 0
    : 1 - editDistance(one, other) / longer;
}

function editDistance(one: string, other: string) {
  let above = Array.from({ length: other.length + 1 }, (_, column) => column);
  for (let row = 0; row < one.length; row++) {
    const current = [row + 1];
    for (let column = 0; column < other.length; column++) {
      const replaced = above[column]! + Number(one[row] !== other[column]);
      current.push(Math.min(replaced, above[column + 1]! + 1, current[column]! + 1));
    }
    above = current;
  }
  return above[other.length]!;
}
