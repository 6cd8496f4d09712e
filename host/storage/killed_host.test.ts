import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import type { FilePath } from '#platform/contract.ts';
import type { Confirmed } from '../testing/busy_writer.ts';
import { createTestPlatform } from '../testing/platform.ts';

/** Confirmations before each kill, so that it comes at another point, whatever the speed of the machine. */
const KILLED_AFTER = [1, 5, 12, 20, 30];
/** What the writer writes side by side. */
const WRITTEN = 7;

it('keeps all that was confirmed when the host is killed while it writes', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvello-killed-'));
  const confirmed = new Map<string, Confirmed>();
  for (const [kill, count] of KILLED_AFTER.entries()) {
    const writer = fork(new URL('../testing/busy_writer.ts', import.meta.url), [
      data,
      String((kill + 1) * 100_000),
    ]);
    let received = 0;
    writer.on('message', (one: Confirmed) => {
      confirmed.set(`${one.store} ${one.key}`, one);
      // The last kill also waits for the slowest writes.
      const isEnough = kill < KILLED_AFTER.length - 1 || confirmed.size === WRITTEN;
      if (++received >= count && isEnough) writer.kill('SIGKILL');
    });
    await once(writer, 'close');

    const { boxes, preferences, files, ...host } = await createTestPlatform({ data });
    const box = await boxes.open('busy', new Uint8Array(32).fill(7));
    const readText = async (path: FilePath) => new TextDecoder().decode(await files.read(path));
    const read: Record<Confirmed['store'], (key: string) => unknown> = {
      box: (key) => box.get(key),
      preferences: (key) => preferences.getText(key),
      file: (key) => readText(`cache/${key}`),
      appended: (key) => readText(`support/${writer.pid}/${key}`),
    };
    for (const { store, key, round } of confirmed.values()) {
      const found = String(await read[store](key));
      if (store === 'appended') {
        expect(found).toContain(`${round}\n`);
        continue;
      }
      // One more may have been written before its confirmation came.
      expect(Number.parseInt(found, 10), `${store} ${key}`).toBeGreaterThanOrEqual(round);
      expect(/^\d+:x{2000,}:end$/.test(found), `${store} ${key} is whole`).toBe(true);
    }
    expect((await files.list('cache/', { deep: true })).map(({ path }) => path)).not.toContain('.unfinished');
    await host.stop();
    confirmed.delete('appended parts');
  }
  expect(confirmed.size).toBe(WRITTEN - 1);
  rmSync(data, { recursive: true });
});
