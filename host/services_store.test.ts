import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { openFolders } from './folders.ts';
import { openServicesStore } from './services_store.ts';
import { SealedBox } from './storage/sealed_box.ts';

it('gives the value that was put last, the former one if that could not be written, and none once removed', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvello-store-'));
  onTestFinished(() => rmSync(data, { recursive: true }));
  const store = await openServicesStore(openFolders(data));
  onTestFinished(() => store.close());
  await store.put('film', { seen: 1 });
  expect(store.get('film')).toEqual({ seen: 1 });
  const written = store.put('film', { seen: 2 });
  expect(store.get('film')).toEqual({ seen: 2 });
  await written;
  const write = vi.spyOn(SealedBox.prototype, 'put').mockRejectedValueOnce(new Error('ENOSPC'));
  await expect(store.put('film', { seen: 3 })).rejects.toThrow();
  write.mockRestore();
  expect(store.get('film')).toEqual({ seen: 2 });
  await store.remove('film');
  expect(store.get('film')).toBeUndefined();
});
