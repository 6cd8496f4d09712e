/** Providers' own ids stay far below this. */
const FIRST = 2 ** 52;

/**
 * Hashes a text to an id. It must never change, because favourites and progress are stored under it. It
 * cannot collide with a provider's id, and two texts collide about once in 100,000 large lists.
 */
export function stableNumber(text: string) {
  let high = 0x811c9dc5;
  let low = 0x9747b28c;
  for (let at = 0; at < text.length; at++) {
    const unit = text.charCodeAt(at);
    high = Math.imul(high ^ unit, 0x01000193);
    low = Math.imul(low ^ unit, 0x5bd1e995);
    low ^= low >>> 15;
  }
  high = Math.imul(high ^ (high >>> 16) ^ low, 0x85ebca6b);
  high ^= high >>> 13;
  return FIRST + (high & 0xfffff) * 2 ** 32 + (low >>> 0);
}
