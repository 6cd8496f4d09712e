/*
 * Sends lists through sendItems and receiveItems as a worker and a page would, and checks that
 * items arrive equal and that an unfinished staging file is removed. The pieces are what the
 * generator yields, and the staging path is what it returns. The later tests wrap the platform's
 * real write, to stop the job when there is something to clean up.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { groupRows } from './group_rows.ts';
import { receiveItems, sendItems } from './send_items.ts';
import { liveChannelFromJson } from './stored_forms.ts';

async function sent<Kind extends Parameters<typeof receiveItems>[0]>(
  kind: Kind,
  ...given: Parameters<typeof sendItems<Kind>> extends [unknown, ...infer Rest] ? Rest : never
) {
  const receive = receiveItems(kind);
  const sending = sendItems(kind, ...given);
  const items = [];
  // A for await loop would discard the return value, which is the path needed here.
  for (;;) {
    const { done, value } = await sending.next();
    if (done) return { items, storedAt: value };
    // Cloning imitates the crossing between threads, so items can't pass the test by being the
    // same objects.
    items.push(...receive(structuredClone(value)));
  }
}

const names = ['Arena HD', 'FR - Arena 4K', 'قناة 😀\n"2"', '\ufeffArena', '\ude00Two', 'Three\ud83d', ''];
/**
 * One set of rows serves all three kinds, so each row has both a stream id and a series id. For
 * the third name, copy 1 has stream id 2 ** 48 + 7, series id 7, category 0 and rating 1.
 */
const rows = names.flatMap((name, at) =>
  [0, 1, 2].map((copy) => ({
    stream_id: 2 ** 48 + 3 * at + copy,
    series_id: 3 * at + copy,
    name,
    category_id: at % 2,
    tmdb: copy ? at : '',
    rating: at / 2,
    stream_icon: copy && 'a.png',
    epg_channel_id: `${at}.fr`,
  })),
);

it.each(['movie', 'series', 'channel'] as const)('brings %s over as they are', async (kind) => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const items = groupRows(kind, rows);
  const { signal } = new AbortController();
  // The null path sends the list without storing it.
  expect((await sent(kind, items, null, { files: platform.files, signal })).items).toEqual(items);
});

it('leaves no staging file when its caller leaves midway', async () => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const { files } = platform;
  const write = vi.fn(files.write);
  const films = groupRows(
    'movie',
    Array.from({ length: 3000 }, (_, at) => ({ stream_id: at, name: `Journey to island ${at}` })),
  );
  const tools = { files: { ...files, write }, signal: new AbortController().signal };
  const sending = sendItems('movie', films, 'cache/list.tmp', tools);
  // A piece is handed to the writer after its yield, so a write can happen no sooner than the
  // following call.
  while (write.mock.calls.length === 0) await sending.next();
  // Ends the generator at its yield, which runs the finally block that drops the file.
  await sending.return(null);
  expect(await files.facts('cache/list.tmp')).toBeNull();
});

it.each(['is cancelled', 'fails'])('leaves no staging file when the write %s midway', async (outcome) => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  const { files } = platform;
  const job = new AbortController();
  const write: typeof files.write = async (...args) => {
    // The real write comes first, so that there is a file to remove when the job fails or is
    // cancelled.
    await files.write(...args);
    if (outcome === 'fails') throw new Failure('unavailable');
    job.abort();
  };
  const channels = [liveChannelFromJson({ streamId: 1, name: 'One' })!];
  const tools = { files: { ...files, write }, signal: job.signal };
  const { items, storedAt } = await sent('channel', channels, 'cache/list.tmp', tools);
  // Trouble with the file costs the path, not the list.
  expect(items).toEqual(channels);
  expect(storedAt).toBeNull();
  expect(await files.facts('cache/list.tmp')).toBeNull();
});
