import { createCatalogueJobs } from '../../core/storage/catalogue_jobs.ts';
import type { CatalogKind } from '../../core/storage/catalogue_keys.ts';
import type { Row } from '../../text/row_values.ts';
import { groupRows } from './group_rows.ts';
import { storedForms } from './stored_forms.ts';

export const { readCatalogueList, writeCatalogueList } = createCatalogueJobs(storedForms);

/** For rows that the page has already. What is fetched or read in a worker is better grouped there at once. */
export async function* groupCatalogueRows({ kind, rows }: { kind: CatalogKind; rows: readonly Row[] }) {
  yield groupRows(kind, rows);
}
