import { expect, it } from 'vitest';
import type { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { XtreamClient } from '#provider/xtream/xtream_client.ts';
import { XtreamSource } from './xtream_source.ts';

it.each([
  ['an empty list', [], []],
  ['"false", as some servers write it', false, []],
  ['a message', { message: 'Busy' }, null],
  ['nothing', null, null],
])('takes %s for what it is', async (_, answer, categories) => {
  const xtream = { xtreamAction: async () => answer } as unknown as XtreamClient;
  const source = new XtreamSource(xtream, {} as CatalogueFolder, null);
  expect(await source.fetchCategories('series')).toEqual(categories);
});
