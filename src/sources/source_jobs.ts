export * from './catalogue/catalogue_jobs.ts';
export * from './xtream/xtream_jobs.ts';
