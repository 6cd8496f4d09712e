import { isObject } from '../read_values.ts';
import { isPacked, type PackedItems } from './packed_items.ts';

/** What is stored of a list besides its items. */
export type ListEnding = Readonly<Record<string, unknown>>;

/** It stands behind the items. Earlier versions read it as a piece without any. */
export const endingPiece = (ending: ListEnding): PackedItems & { ending: ListEnding } => ({
  patterns: [],
  versionPatterns: [],
  numbers: [],
  texts: '',
  lengths: [],
  ending,
});

/** Finds it among the last elements of a list. Null for a list of an earlier version. */
export function endingIn(elements: readonly unknown[]): ListEnding | null {
  const last = elements.at(-1);
  return isPacked(last) && 'ending' in last && isObject(last.ending) ? last.ending : null;
}
