import type * as Api from '#api/index.ts';
import { objectsOf, rowOf, textOf } from '#core/read_values.ts';
import type { CatalogueItems, Category } from './records.ts';
import { storedForms } from './stored_forms.ts';

type ListCalls = Pick<
  Api.Calls,
  'GET /player/vod/movies' | 'GET /player/series' | 'GET /player/live/channels'
>;

const LIST_NAMES = { movie: 'movies', series: 'series', channel: 'channels' } as const;

/** Parses a catalogue response of the backend. Returns null when it holds no list. */
export function decodeCatalogueAnswer<Kind extends keyof CatalogueItems>(kind: Kind, text: string) {
  let answer: unknown;
  try {
    answer = JSON.parse(text);
  } catch {
    return null;
  }
  const { success, data } = rowOf(answer);
  const lists: Api.Unread<ListCalls[keyof ListCalls]['data']> = rowOf(data);
  const list = success === true && lists[LIST_NAMES[kind]];
  return Array.isArray(list) ? itemsFromJson(kind, list) : null;
}

/** Entries that have no id or cannot be read are left out. */
export function itemsFromJson<Kind extends keyof CatalogueItems>(kind: Kind, list: unknown) {
  const items: CatalogueItems[Kind][] = [];
  for (const object of objectsOf(list)) {
    const item = storedForms[kind].fromJson(object);
    if (item !== null) items.push(item);
  }
  return items;
}

/**
 * Categories look the same in the answers of providers and backend.
 * `mergeCategoriesByName` adds the divided name.
 */
export function categoryFromJson(
  object: Api.Unread<Api.Category & { divided_name: string; is_unnamed: boolean }>,
): Category {
  const dividedName = textOf(object.divided_name);
  const category = { id: textOf(object.category_id) ?? '', name: textOf(object.category_name) ?? '' };
  return {
    ...category,
    ...(dividedName && { dividedName }),
    ...(object.is_unnamed === true && { isUnnamed: true }),
  };
}
