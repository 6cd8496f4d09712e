import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { isObject } from '../read_values.ts';
import type { JobTools } from '../workers/jobs.ts';
import type { CatalogueKind } from './catalogue_keys.ts';
import { DamagedList, readList, writeList } from './list_file.ts';
import { type PackedForm, packList } from './packed_list.ts';

/** How the items of one kind are stored. */
export interface ItemForm<Item> {
  toJson(item: Item): object;
  /** Returns null, or throws, when the object is not a valid item. */
  fromJson(object: Record<string, unknown>): Item | null;
  /** For lists that are read while the application starts. */
  packed?: PackedForm<Item>;
}
export type ItemForms<Items extends Record<CatalogueKind, unknown>> = {
  [Kind in CatalogueKind]: ItemForm<Items[Kind]>;
};

export interface ReadQuestion {
  path: FilePath;
  kind: CatalogueKind;
  limit: number | null;
}
export interface WriteQuestion {
  path: FilePath;
  /** Null when the items are in their stored form already. */
  kind: CatalogueKind | null;
  /** The list as JSON, which the page produces in half the time of a structured clone. */
  json: string;
  isFirst: boolean;
  isLast: boolean;
}
export interface PackQuestion {
  path: FilePath;
  kind: CatalogueKind;
  /** Where the copy is written. */
  stagedPath: FilePath;
}
export type CatalogueJobs = ReturnType<typeof createCatalogueJobs>;

/** What the worker of the catalogue does for its files. */
export function createCatalogueJobs<Items extends Record<CatalogueKind, unknown>>(forms: ItemForms<Items>) {
  return {
    /** Yields the items. Returns false when the file was damaged. */
    async *readCatalogueList({ path, kind, limit }: ReadQuestion, { files }: JobTools) {
      try {
        yield* readStored(files, path, forms[kind] as ItemForm<unknown>, limit ?? undefined);
        return true;
      } catch (error) {
        if (error instanceof DamagedList) return false;
        throw error;
      }
    },

    async writeCatalogueList(question: WriteQuestion, { files }: JobTools) {
      const { path, kind, json, ...position } = question;
      const items: unknown[] = JSON.parse(json);
      const form = kind && (forms[kind] as ItemForm<unknown>);
      const objects = form ? items.map((item) => form.toJson(item)) : items.filter(isObject);
      await writeList(files, path, objects, position);
    },

    /** Packs from the file rather than from the original items, so that both read back the same. */
    async packCatalogueList({ path, kind, stagedPath }: PackQuestion, { files }: JobTools) {
      const form = forms[kind] as ItemForm<unknown>;
      const original = await files.facts(path);
      if (!original || !form.packed) return;
      const pieces: unknown[][] = [];
      for await (const items of readStored(files, path, form)) pieces.push(items);
      await files.write(stagedPath, packList(form.packed, original, pieces.flat()));
    },
  };
}

/** Yields the items while the file is read. */
export async function* readStored<Item>(files: Files, path: FilePath, form: ItemForm<Item>, limit?: number) {
  for await (const objects of readList(files, path, limit)) yield readItems(form, objects);
}

/** What cannot be read is left out: one broken row never costs the whole list. */
function readItems<Item>({ fromJson }: ItemForm<Item>, objects: readonly unknown[]) {
  const items: Item[] = [];
  for (const object of objects) {
    try {
      const item = isObject(object) ? fromJson(object) : null;
      if (item !== null) items.push(item);
    } catch {
      // A form may refuse an object by failing.
    }
  }
  return items;
}
