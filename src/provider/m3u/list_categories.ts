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
  readonly #names = new Set<string>();

  constructor(private readonly encoding: ListEncoding) {}

  of(group: string) {
    let known = this.#groups.get(group);
    if (!known) {
      const names = categoriesOfGroup(group);
      for (const name of names) this.#names.add(name);
      const [category_id = '', ...others] = names.map((name) => this.encoding.idOfCategory(name));
      const row = { category_id, ...(others.length > 0 && { category_ids: [category_id, ...others] }) };
      known = { row, json: `,${JSON.stringify(row).slice(1, -1)}` };
      this.#groups.set(group, known);
    }
    return known;
  }

  rows(): CategoryRow[] {
    return Array.from(this.#names, (name) => ({
      category_id: this.encoding.idOfCategory(name),
      category_name: name,
    }));
  }
}
