import { createCatalogueJobs } from '../../core/storage/catalogue_jobs.ts';
import { storedForms } from './stored_forms.ts';

export const { readCatalogueList, writeCatalogueList } = createCatalogueJobs(storedForms);
