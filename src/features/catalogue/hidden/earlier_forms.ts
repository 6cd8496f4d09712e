import { parseJson } from '#core/parse_json.ts';
import { isObject, rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { type HiddenCategory, idsOf, type NamedCategory } from '#text/hidden_ids.ts';
import { idOfCategory } from '#text/m3u/entry_ids.ts';
import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import { HIDDEN_CATEGORY_KINDS, type HiddenCategoryKind } from './hidden_categories.ts';
import { changesFor, type HiddenChange, type HiddenRecord, numbersAfter, undone } from './hidden_record.ts';
import type { KeptHidden } from './hidden_storage.ts';

/** What versions before 2027 have stored: sets of numbers, with names beside some of them. `key` is that of a scope. */
export const hasEarlierForm = (preferences: Preferences, key: string) =>
  HIDDEN_CATEGORY_KINDS.some(
    (kind) =>
      preferences.getText(`${key}.${kind}.names`) !== undefined ||
      (preferences.getTexts(`${key}.${kind}`) !== undefined &&
        preferences.getText(`${key}.${kind}.record`) === undefined),
  );

export function readEarlierForm(preferences: Preferences, key: string) {
  const kinds: Partial<Record<HiddenCategoryKind, KeptHidden>> = {};
  const changes: Partial<Record<HiddenCategoryKind, readonly HiddenChange[]>> = {};
  const unsent = rowOf(parseJson(preferences.getText(`${key}.unsent`)));
  // The first versions stored only the kinds that had changed. Whatever the viewer had hidden stays hidden.
  const unsentKinds = preferences.getTexts(`${key}.unsent`) ?? [];
  for (const kind of HIDDEN_CATEGORY_KINDS) {
    const numbers = preferences.getTexts(`${key}.${kind}`);
    if (!numbers) continue;
    const kept = rowOf(parseJson(preferences.getText(`${key}.${kind}.names`)));
    const names = rowOf(kept.names);
    // The playlist led to another provider, whose list had not come yet.
    const awaitsList = kept.isVoid === true;
    const categoryOf = (id: string): HiddenCategory => {
      const name = names[id];
      return typeof name === 'string' && name !== '' ? { name, ids: [id] } : { name: null, ids: [id] };
    };
    const edit = unsentKinds.includes(kind)
      ? Object.fromEntries(numbers.map((id) => [id, true]))
      : unsent[kind];
    const unsentOfKind = Object.entries(isObject(edit) ? edit : {}).flatMap(([id, isHidden]) =>
      changesFor([categoryOf(id)], isHidden === true),
    );
    const hidden = numbers.map(categoryOf);
    changes[kind] = unsentOfKind;
    kinds[kind] = {
      hidden: awaitsList ? withoutNumbers(hidden) : joined(hidden),
      agreed: numbersAfter(new Set(numbers), undone(unsentOfKind)),
      awaitsList,
    };
  }
  return { kinds, changes };
}

export function forgetEarlierForm(preferences: Preferences, key: string) {
  const keys = [`${key}.unsent`, ...HIDDEN_CATEGORY_KINDS.map((kind) => `${key}.${kind}.names`)];
  for (const each of keys) void preferences.remove(each).catch(ignoreExpectedFailure);
}

/** Those of a category that was merged were stored one by one. */
function joined(hidden: HiddenRecord): HiddenRecord {
  const names = new Map<string, string[]>();
  for (const { name, ids } of hidden)
    if (name !== null) names.set(name, [...(names.get(name) ?? []), ...ids]);
  const named = Array.from(names, ([name, ids]) => ({ name, ids: [...new Set(ids)] }));
  return [...named, ...hidden.filter(({ name }) => name === null)];
}

/** What the numbers of another provider mean is lost. */
export const withoutNumbers = (hidden: HiddenRecord): HiddenRecord =>
  joined(hidden).flatMap(({ name }) => (name === null ? [] : { name, ids: [] }));

/** The numbers that a list of these versions may still go by, besides those of the categories stored with it. */
export function formerNumbers(preferences: Preferences, key: string, kind: HiddenCategoryKind) {
  return preferences.getTexts(`${key}.${kind}.former`) ?? [];
}

/**
 * Names numbers by the categories that were stored beside them. Groups such as "Animation;Kids" were one category. A part
 * is hidden now if every group that names it was.
 */
export function namedByStored(hidden: HiddenRecord, categories: readonly NamedCategory[]): HiddenRecord {
  const numbers = idsOf(hidden);
  const groups = categories.map(({ id, name }) => {
    const ids = splitCategoryIds(id);
    return { ids, names: categoriesOfGroup(name), isHidden: ids.some((one) => numbers.has(one)) };
  });
  const named = hidden.flatMap(({ name, ids }): HiddenRecord => {
    const group = name === null && groups.find((each) => each.ids.includes(ids[0]!));
    if (!group) return [{ name, ids }];
    if (group.names.length === 1) return [{ name: group.names[0]!, ids: group.ids }];
    return group.names
      .filter((part) => groups.every(({ names, isHidden }) => isHidden || !names.includes(part)))
      .map((part) => ({ name: part, ids: [idOfCategory(part)] }));
  });
  return joined(named);
}
