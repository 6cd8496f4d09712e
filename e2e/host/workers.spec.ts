import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

test.describe.configure({ mode: 'serial' });
test.beforeAll(() => buildPage('e2e/support/lists_page'));
test.beforeEach(async ({ page }) => {
  await page.goto('/lists_page/index.html');
  await page.waitForFunction(() => 'tools' in globalThis);
});

test('workers write and read a long list while the page stays free', async ({ page }) => {
  const answer = await page.evaluate(async () => {
    const { lists, createFilms, measure } = globalThis.tools;
    const films = createFilms(30_000);
    const key = 'cache_player_vod_movies_a';
    const written = await measure(() => lists.writeList(key, films));
    const read = await measure(() => lists.readCatalogueDiskCache(key, 'movie', 60_000));
    return {
      isSame: JSON.stringify(read.result?.items) === JSON.stringify(films),
      longestTaskMs: Math.max(written.longestTaskMs, read.longestTaskMs),
    };
  });
  expect(answer.isSame).toBe(true);
  // Far above the goal, because other tests run beside this one; in one piece it takes longer still.
  expect(answer.longestTaskMs).toBeLessThan(150);
});

test('what goes wrong in a worker reaches whoever waits', async ({ page }) => {
  const outcomes = await page.evaluate(async () => {
    const { work, missingWork } = globalThis.tools;
    const describe = (error: Error & { code?: string }) => [error.name, error.code, error.message];
    const missing = { path: 'cache/none.json' } as const;
    const stop = new AbortController();
    const stopped = work.run('fail', undefined, stop.signal).catch(describe);
    stop.abort();
    return [
      await work.run('fail', undefined).catch(describe),
      await work.list('readStoredList', missing).catch(describe),
      await stopped,
      await missingWork.run('fail', undefined).catch(describe),
    ];
  });
  expect(outcomes).toEqual([
    ['RangeError', undefined, 'as expected'],
    ['Failure', 'no-file', 'no such file'],
    ['Failure', 'aborted', 'aborted'],
    ['Error', undefined, 'a worker ended'],
  ]);
});
