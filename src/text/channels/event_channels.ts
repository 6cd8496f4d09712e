import { channelMatchKey } from './sent_key.ts';

const LEAST_SIMILARITY = 0.7;
const MOST_LENGTH_DIFFERENCE = 0.3;
const LEAST_WORD_SHARE = 0.5;
/** So many channels have these words that they say nothing about which one is meant. */
const GENERIC_WORDS = new Set(['sport', 'sports', 'tv', 'channel']);

/**
 * Finds a match's broadcasters among a playlist's channels. `displayNames` runs parallel to `channelNames`. Returns,
 * for each broadcaster, the position of its channel or null.
 */
export function matchEventChannels(
  broadcasters: readonly string[],
  channelNames: readonly string[],
  displayNames: readonly (string | null)[] = [],
) {
  const index = new Map<string, number[]>();
  for (const [position, name] of channelNames.entries())
    for (const key of new Set([channelMatchKey(displayNames[position]), channelMatchKey(name)])) {
      if (key && !index.has(key)) index.set(key, []);
      index.get(key)?.push(position);
    }
  const used = new Set<number>();
  return broadcasters.map((name) => {
    const position = matchOneChannelName(channelMatchKey(name), index, used);
    if (position !== null) used.add(position);
    return position;
  });
}

function matchOneChannelName(key: string, index: ReadonlyMap<string, number[]>, used: ReadonlySet<number>) {
  const unused = (positions: number[]) => positions.find((position) => !used.has(position));
  const exact = index.get(key);
  if (exact) return unused(exact) ?? exact[0]!;
  const couldBeMeant = plausibilityTest(key);
  const candidates = [...index].filter(
    ([other, positions]) => couldBeMeant(other) && unused(positions) !== undefined,
  );
  const bestBy = (score: (key: string, other: string) => number, least: number) => {
    let best = { position: null as number | null, score: 0 };
    for (const [other, positions] of candidates) {
      const value = score(key, other);
      if (value >= least && value > best.score) best = { position: unused(positions)!, score: value };
    }
    return best.position;
  };
  return bestBy(keySimilarity, LEAST_SIMILARITY) ?? bestBy(wordShare, LEAST_WORD_SHARE);
}

/** Similar spelling is not enough: "Arena Sports 4" is neither "Arena Sports 1" nor "Sky Sports 4". */
function plausibilityTest(key: string) {
  const numbersOf = (text: string) => text.match(/\d+/g)?.map(Number).join(' ');
  const wordsOf = (text: string) => (text.match(/\p{L}+/gu) ?? []).filter((word) => !GENERIC_WORDS.has(word));
  const lettersOf = (text: string) => text.replace(/[^\p{L}]/gu, '');
  const [numbers, words] = [numbersOf(key), wordsOf(key)];
  const isClose = (a: string, b: string) =>
    overlaps(a, b) ||
    (Math.min(a.length, b.length) > 3 && Math.abs(a.length - b.length) < 2 && editDistance(a, b) < 2);
  return (other: string) => {
    const otherNumbers = numbersOf(other);
    if (numbers && otherNumbers && numbers !== otherNumbers) return false;
    // "Sport TV1" has nothing but generic words.
    if (words.length === 0) return lettersOf(key) !== '' && lettersOf(key) === lettersOf(other);
    const otherWords = wordsOf(other);
    return words.filter((word) => otherWords.some((each) => isClose(word, each))).length > words.length / 2;
  };
}

const overlaps = (a: string, b: string) =>
  a === b || (Math.min(a.length, b.length) >= 2 && (a.includes(b) || b.includes(a)));

function wordShare(key: string, other: string) {
  const [words, otherWords] = [key.split(' '), other.split(' ')];
  return words.filter((word) => otherWords.some((each) => overlaps(word, each))).length / words.length;
}

function keySimilarity(a: string, b: string) {
  const longer = Math.max(a.length, b.length);
  return Math.abs(a.length - b.length) / longer > MOST_LENGTH_DIFFERENCE
    ? 0
    : 1 - editDistance(a, b) / longer;
}

function editDistance(a: string, b: string) {
  let above = Array.from({ length: b.length + 1 }, (_, column) => column);
  for (let row = 0; row < a.length; row++) {
    const current = [row + 1];
    for (let column = 0; column < b.length; column++) {
      const replaced = above[column]! + Number(a[row] !== b[column]);
      current.push(Math.min(replaced, above[column + 1]! + 1, current[column]! + 1));
    }
    above = current;
  }
  return above[b.length]!;
}
