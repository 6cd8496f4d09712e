import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { SavedMap } from './saved_map.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const asNumber = (json: unknown) => (typeof json === 'number' ? json : null);

it.each([
  ['has not been read yet', false],
  ['could not be read at first', true],
])('adds to a file that %s', async (_, fails) => {
  let file = new TextEncoder().encode('{"a":1,"b":1,"damaged":"x"}');
  const read = vi.fn(async () => file);
  if (fails) read.mockRejectedValueOnce(new Failure('timeout'));
  const files = {
    read,
    async write(_: string, bytes: Uint8Array) {
      file = Uint8Array.from(bytes);
    },
  };
  const map = new SavedMap({
    files,
    path: 'cache/a.json',
    read: asNumber,
    mostEntries: 3,
    saveDelayMs: 1000,
  });
  if (fails) await map.load();
  for (const key of ['b', 'c', 'd']) map.set(key, 2);
  await vi.runAllTimersAsync();
  await vi.waitFor(() => expect(new TextDecoder().decode(file)).toBe('{"b":2,"c":2,"d":2}'));
});

it('stays empty when it is cleared while the file is being read', async () => {
  const written: string[] = [];
  const files = {
    read: async () => new TextEncoder().encode('{"a":1}'),
    write: async (_: string, bytes: Uint8Array) => void written.push(new TextDecoder().decode(bytes)),
  };
  const map = new SavedMap({
    files,
    path: 'cache/a.json',
    read: asNumber,
    mostEntries: 3,
    saveDelayMs: 1000,
  });
  const loading = map.load();
  map.clear();
  await loading;
  await vi.runAllTimersAsync();
  expect([[...map.entries()], written]).toEqual([[], ['{}']]);
});
