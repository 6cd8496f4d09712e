export * from '#core/storage/stored_list_jobs.ts';
export * from './catalogue/catalogue_jobs.ts';
export * from './m3u/m3u_jobs.ts';
export * from './portal/portal_jobs.ts';
export * from './xtream/xtream_jobs.ts';
