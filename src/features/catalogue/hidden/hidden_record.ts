import { categoryMergeKey } from '#text/category_merging.ts';
import { type HiddenCategory, idsOf, ListedCategories, type NamedCategory } from '#text/hidden_ids.ts';

/** The hidden categories of one kind. Those without a name have one number each. */
export type HiddenRecord = readonly HiddenCategory[];

/** What a viewer has done, or a provider by renaming a category. */
export interface HiddenChange extends HiddenCategory {
  readonly isHidden: boolean;
}

export const isSameSet = (one: ReadonlySet<string>, other: ReadonlySet<string>) =>
  one === other || (one.size === other.size && [...one].every((id) => other.has(id)));

/** Changes that stand for nothing but a number concern a single one. */
export const changesFor = (categories: readonly HiddenCategory[], isHidden: boolean): HiddenChange[] =>
  categories.flatMap(({ name, ids }): HiddenChange[] =>
    name === null ? ids.map((id) => ({ name, ids: [id], isHidden })) : [{ name, ids, isHidden }],
  );

export const isSameCategory = (one: HiddenCategory, other: HiddenCategory) =>
  one.name === null || other.name === null
    ? one.name === other.name && one.ids[0] === other.ids[0]
    : categoryMergeKey(one.name) === categoryMergeKey(other.name);

export const undone = (changes: readonly HiddenChange[]): HiddenChange[] =>
  changes.map((change) => ({ ...change, isHidden: !change.isHidden }));

/** Later changes take the place of earlier ones of the same category. */
export const joinChanges = (former: readonly HiddenChange[], changes: readonly HiddenChange[]) => [
  ...former.filter((one) => !changes.some((other) => isSameCategory(one, other))),
  ...changes,
];

export function withChanges(hidden: HiddenRecord, changes: readonly HiddenChange[]): HiddenRecord {
  let result = hidden;
  for (const change of changes) {
    const { isHidden, ...category } = change;
    const hasNumber = (one: HiddenCategory) => one.ids.some((id) => change.ids.includes(id));
    // A list may have named the number since.
    if (isHidden && change.name === null && result.some(hasNumber)) continue;
    const isMeant = (one: HiddenCategory) =>
      isSameCategory(one, change) || ((one.name === null || change.name === null) && hasNumber(one));
    const others = result.filter((one) => !isMeant(one));
    result = isHidden ? [...others, category] : others;
  }
  return result;
}

/** What leads from one record to another. */
export const changesBetween = (from: HiddenRecord, to: HiddenRecord) => [
  ...changesFor(
    from.filter((one) => !to.some((other) => isSameCategory(one, other))),
    false,
  ),
  ...changesFor(
    to.filter((one) => !from.some((other) => isSameCategory(one, other))),
    true,
  ),
];

/**
 * Gives each category the numbers that it has in this list, and numbers their names. One that the list lacks keeps its
 * last numbers, unless other categories have them now.
 */
export function inNewList(hidden: HiddenRecord, categories: readonly NamedCategory[]): HiddenRecord {
  const list = new ListedCategories(categories);
  const found = hidden.map(({ name, ids }): HiddenCategory => {
    if (name === null) return list.withId(ids[0]!) ?? { name, ids };
    const unnamed = ids.map((id) => list.withId(id)).find((category) => category?.name === null);
    return list.named(name) ?? unnamed ?? { name, ids: ids.filter((id) => !list.withId(id)) };
  });
  return found.filter((one, at) => found.findIndex((other) => isSameCategory(one, other)) === at);
}

/**
 * A category was renamed if its name is gone and its number has got one that the list before did not know. Whoever has
 * hidden it has hidden the new name, too.
 */
export function renamedIn(
  hidden: HiddenRecord,
  former: readonly NamedCategory[],
  categories: readonly NamedCategory[],
): HiddenChange[] {
  const [before, now] = [new ListedCategories(former), new ListedCategories(categories)];
  const renamed = hidden.flatMap(({ name }) => {
    if (name === null || now.named(name)) return [];
    return (before.named(name)?.ids ?? []).flatMap((id) => {
      const category = now.withId(id);
      return category?.name && !before.named(category.name) ? category : [];
    });
  });
  return changesFor(renamed, true).filter(
    (one, at, all) => all.findIndex((other) => isSameCategory(one, other)) === at,
  );
}

/** What a device without names has changed: the difference between two sets of numbers, as this list names them. */
export function changesOfNumbers(
  agreed: ReadonlySet<string>,
  numbers: ReadonlySet<string>,
  categories: readonly NamedCategory[],
): HiddenChange[] {
  const list = new ListedCategories(categories);
  const of = (ids: readonly string[]) => ids.map((id) => list.withId(id) ?? { name: null, ids: [id] });
  const shown = of([...agreed].filter((id) => !numbers.has(id)));
  const hidden = of([...numbers].filter((id) => !agreed.has(id)));
  return [
    // A merged category is hidden as long as one of its numbers is.
    ...changesFor(
      shown.filter(({ ids }) => !ids.some((id) => numbers.has(id))),
      false,
    ),
    ...changesFor(hidden, true),
  ];
}

/** The same changes for somebody who knows only numbers. */
export function numbersAfter(numbers: ReadonlySet<string>, changes: readonly HiddenChange[]) {
  const hidden = idsOf(changes.filter(({ isHidden }) => isHidden));
  const shown = idsOf(changes.filter(({ isHidden }) => !isHidden));
  return new Set([...[...numbers].filter((id) => !shown.has(id)), ...hidden]);
}
