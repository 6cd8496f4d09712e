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
 * Milliseconds of work that a key makes: until it has moved the focus or the highlight of a list, and for the frame
 * that shows it. The wait for the frame between them is the screen's. Nine of ten keys take less.
 */
export async function pressKeys(page: Page, keys: readonly string[]) {
  await page.evaluate(() => {
    const times: number[] = [];
    let begin: number | null = null;
    const handleKey = () => {
      begin = performance.now();
    };
    const handleMove = () => {
      if (begin === null) return;
      const moved = performance.now() - begin;
      begin = null;
      requestAnimationFrame((frame) => {
        const { port1, port2 } = new MessageChannel();
        const frameBegin = Math.max(frame, performance.now());
        port1.onmessage = () => times.push(moved + performance.now() - frameBegin);
        port2.postMessage(null);
      });
    };
    const highlights = new MutationObserver(handleMove);
    highlights.observe(document, { subtree: true, attributeFilter: ['data-highlighted'] });
    addEventListener('keydown', handleKey, { capture: true });
    addEventListener('focusin', handleMove);
    const stop = () => {
      highlights.disconnect();
      removeEventListener('keydown', handleKey, { capture: true });
      removeEventListener('focusin', handleMove);
    };
    Object.assign(globalThis, { times, stop });
  });
  for (let i = 0; i < KEYS; i++) {
    await page.keyboard.press(keys[i % keys.length]!);
    await page.waitForTimeout(30);
  }
  const times = await page.evaluate(() => {
    const shared = globalThis as never as { times: number[]; stop(): void };
    shared.stop();
    return shared.times;
  });
  if (times.length < KEYS * 0.9) throw new Error(`Only ${times.length} of ${KEYS} keys moved anything.`);
  return times.sort((a, b) => a - b)[Math.floor(times.length * 0.9)]!;
}
