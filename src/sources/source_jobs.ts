export * from './catalogue/catalogue_jobs.ts';
