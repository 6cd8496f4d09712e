import { parseJson } from '#core/parse_json.ts';
import { rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import type { CategoriesByName } from './categories_by_name.ts';

/** The names of hidden categories, by id: providers give their numbers away. */
interface KeptNames {
  readonly names: Readonly<Partial<Record<string, string>>>;
  /** The playlist leads to another provider since, whose numbers mean something else. */
  readonly isVoid: boolean;
}

/** Stores them beside each set of hidden ids, whose key is `setKey`. */
export class HiddenNames {
  constructor(private readonly preferences: Pick<Preferences, 'getText' | 'set'>) {}

  of(setKey: string): KeptNames {
    const kept = rowOf(parseJson(this.preferences.getText(keyOf(setKey))));
    const names = Object.entries(rowOf(kept.names)).filter(
      (entry): entry is [string, string] => typeof entry[1] === 'string',
    );
    return { names: Object.fromEntries(names), isVoid: kept.isVoid === true };
  }

  keep(setKey: string, names: KeptNames['names'], isVoid = false) {
    const key = keyOf(setKey);
    const former = this.preferences.getText(key);
    const text = JSON.stringify({ names, ...(isVoid && { isVoid }) });
    const hasAny = isVoid || Object.keys(names).length > 0 || former !== undefined;
    if (hasAny && text !== former) void this.preferences.set(key, text).catch(ignoreExpectedFailure);
  }
}

const keyOf = (setKey: string) => `${setKey}.names`;

/**
 * Finds the hidden categories in another list by their names. Returns all their present ids, and those of each former
 * id. If `hidden` has the present ids already, another device has found them.
 */
export function findHidden(
  hidden: ReadonlySet<string>,
  { names, isVoid }: KeptNames,
  list: { readonly now: CategoriesByName; readonly former: CategoriesByName },
) {
  const places = new Map(
    Object.entries(names).map(([id, name = '']) => [
      id,
      isVoid ? list.now.idsOf(name) : list.now.presentIdsOf(id, name, list.former),
    ]),
  );
  const moved = [...places].filter(([id, ids]) => ids.length !== 1 || ids[0] !== id);
  const targets = new Set(moved.flatMap(([, ids]) => ids));
  const isDoneElsewhere =
    [...targets].every((id) => hidden.has(id)) && !moved.some(([id]) => hidden.has(id) && !targets.has(id));
  const ids = isDoneElsewhere ? hidden : new Set([...hidden].flatMap((id) => places.get(id) ?? [id]));
  return { ids, places };
}
