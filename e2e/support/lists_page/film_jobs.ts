export { readStoredList } from '#core/storage/stored_list_jobs.ts';

export async function fail() {
  throw new RangeError('as expected');
}
