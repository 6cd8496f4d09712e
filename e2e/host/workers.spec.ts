import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

test.describe.configure({ mode: 'serial' });
test.beforeAll(() => buildPage('e2e/support/lists_page'));
test.beforeEach(async ({ page }) => {
  await page.goto('/lists_page/index.html');
  await page.waitForFunction(() => 'tools' in globalThis);
});

test('workers write and read a long list while the page stays free', async ({ page, browser }) => {
  const films = await page.evaluateHandle(() => globalThis.tools.createFilms(30_000));
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline'] });
  const read = await page.evaluateHandle(async (films) => {
    const { lists } = globalThis.tools;
    const key = 'cache_player_vod_movies_a';
    await lists.writeList(key, films);
    return lists.readCatalogueDiskCache(key, 'movie', 60_000);
  }, films);
  const tasks = processorTimes(await browser.stopTracing());
  const isSame = await page.evaluate(
    ([films, read]) => JSON.stringify(read?.items) === JSON.stringify(films),
    [films, read] as const,
  );
  expect(isSame).toBe(true);
  // The longest of these tasks takes a twentieth of the time; if the list is written in one piece, two fifths.
  expect(Math.max(...tasks) / tasks.reduce((sum, task) => sum + task)).toBeLessThan(0.25);
});

/**
 * How long the processor worked on each task of the page. On a busy machine tasks also wait for the processor,
 * which says nothing about how much the page does in one piece.
 */
function processorTimes(trace: Buffer) {
  const { traceEvents } = JSON.parse(String(trace)) as { traceEvents: TraceEvent[] };
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const pages = traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(threadOf);
  return traceEvents.flatMap((event) =>
    event.name === 'RunTask' && pages.includes(threadOf(event)) ? (event.tdur ?? 0) : [],
  );
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** In the processor's time. */
  tdur?: number;
  args: { name?: string };
}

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
