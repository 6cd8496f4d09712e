/*
 * Wraps the platform's `write` so that storing a list is disturbed at a fixed moment, then checks
 * that `storeItems` returns null and that the staging file is gone.
 */
import { expect, it, onTestFinished } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { storeItems } from './store_items.ts';
import { liveChannelFromJson } from './stored_forms.ts';

it.each(['is cancelled', 'fails'])('leaves no staging file when the write %s midway', async (outcome) => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const { files } = platform;
  const job = new AbortController();
  const write: typeof files.write = async (...args) => {
    // The real write comes first, so a file exists by the time the failure is thrown or the signal
    // aborts, and the clean-up has something to delete.
    await files.write(...args);
    if (outcome === 'fails') throw new Failure('unavailable');
    job.abort();
  };
  const tools = { files: { ...files, write }, signal: job.signal };
  const channels = [liveChannelFromJson({ streamId: 1, name: 'One' })];
  expect(await storeItems(tools, 'cache/list.tmp', 'channels', channels)).toBeNull();
  expect(await files.facts('cache/list.tmp')).toBeNull();
});
