/** Numbers of providers stay far below. */
const FIRST = 2 ** 52;

/**
 * The same number for the same text, on every device and in every version: favourites and watch progress are stored
 * under it. It never meets a number that a provider gave, and two texts share one about once in 100,000 large lists.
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
