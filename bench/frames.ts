import type { Page } from '@playwright/test';

const SCROLLED_SECONDS = 6;
const KEYS = 120;

/** Scrolls by the same way in each frame, like a finger that keeps going. */
export const scroll = (page: Page, selector: string) =>
  page.locator(selector).evaluate(async (scroller, seconds) => {
    let longest = 0;
    const observer = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
    });
    observer.observe({ type: 'longtask' });
    const start = performance.now();
    let frames = 0;
    while (performance.now() - start < seconds * 1000) {
      await new Promise(requestAnimationFrame);
      scroller.scrollTop += 40;
      frames++;
    }
    const framesPerSecond = frames / ((performance.now() - start) / 1000);
    await new Promise((resolve) => setTimeout(resolve, 100));
    observer.disconnect();
    return { framesPerSecond, longest };
  }, SCROLLED_SECONDS);

/**
 * Milliseconds of processor time that a key takes from the page, with all frames that it leads to, as an average. Time
 * by the clock would tell what else the machine does: without a GPU each frame waits for all that are drawn before it.
 */
export async function pressKeys(page: Page, keys: readonly string[]) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readBusyMs = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  await page.evaluate(() => {
    const moves = { count: 0 };
    const handleMove = () => moves.count++;
    new MutationObserver(handleMove).observe(document, {
      subtree: true,
      attributeFilter: ['data-highlighted'],
    });
    addEventListener('focusin', handleMove);
    Object.assign(globalThis, { moves });
  });
  const before = await readBusyMs();
  for (let i = 0; i < KEYS; i++) {
    await page.keyboard.press(keys[i % keys.length]!);
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(500);
  const busyMs = (await readBusyMs()) - before;
  await devtools.detach();
  const { count } = await page.evaluate(() => (globalThis as never as { moves: { count: number } }).moves);
  if (count < KEYS * 0.9) throw new Error(`Only ${count} of ${KEYS} keys moved anything.`);
  return busyMs / KEYS;
}
