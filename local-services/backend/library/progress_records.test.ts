import { expect, it } from 'vitest';
import { Records } from '../../records.ts';
import { MemoryStore } from '../../store.ts';
import { Household } from '../household.ts';
import { ProgressRecords, type StoredProgress } from './progress_records.ts';

const rowOf = (streamId: number, minute: number): StoredProgress => ({
  playlist_id: 'home',
  stream_id: streamId,
  media_type: 'movie',
  title: `Film ${streamId}`,
  position_ms: 0,
  duration_ms: 1000,
  updated_at: new Date(Date.UTC(2026, 0, 1, 0, minute)).toISOString(),
});

function open(store: MemoryStore) {
  const household = new Household(new Records(store), { id: 'ada' } as never);
  return { household, progress: new ProgressRecords(household, 'main') };
}

it('moves the rows of the former list to records of their own, and writes only what changes', async () => {
  const store = new MemoryStore();
  const old = [rowOf(2, 20), rowOf(1, 10)];
  await open(store).household.put('profile/main/watch_progress', old);
  expect(open(store).progress.all()).toEqual(old);

  const keys = [...store.keys()];
  expect(keys).toHaveLength(2);
  const written: string[] = [];
  const put = store.put.bind(store);
  store.put = (key, value) => {
    written.push(key);
    return put(key, value);
  };
  const { progress } = open(store);
  await progress.put(rowOf(1, 30));
  expect(written).toEqual([keys.find((key) => key.endsWith('/1'))]);
  expect(progress.all()).toEqual([rowOf(1, 30), rowOf(2, 20)]);
});
