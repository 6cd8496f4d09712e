import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import type { ListEncoding } from '#text/m3u/list_encoding.ts';
import type { CategoryRow } from '../catalogue/rows.ts';

/** The categories of an entry, in the form of a provider's row. */
export interface EntryCategories {
  readonly category_id: string;
  readonly category_ids?: readonly string[];
}

/** The categories that the groups of a playlist name. */
export class ListCategories {
  readonly #groups = new Map<string, { row: EntryCategories; json: string }>();
  readonly #groupIds = new Map<string, Set<string>>();

  constructor(private readonly encoding: ListEncoding) {}

  of(group: string) {
    let known = this.#groups.get(group);
    if (!known) {
      const names = categoriesOfGroup(group);
      for (const name of names) {
        const groupIds = this.#groupIds.get(name) ?? new Set();
        this.#groupIds.set(name, groupIds.add(this.encoding.idOfCategory(group)));
      }
      const [category_id = '', ...others] = names.map((name) => this.encoding.idOfCategory(name));
      const row = { category_id, ...(others.length > 0 && { category_ids: [category_id, ...others] }) };
      known = { row, json: `,${JSON.stringify(row).slice(1, -1)}` };
      this.#groups.set(group, known);
    }
    return known;
  }

  rows(): CategoryRow[] {
    return Array.from(this.#groupIds, ([name, groupIds]) => {
      const category_id = this.encoding.idOfCategory(name);
      const isOwnGroup = groupIds.size === 1 && groupIds.has(category_id);
      return { category_id, category_name: name, ...(!isOwnGroup && { group_ids: [...groupIds] }) };
    });
  }
}
