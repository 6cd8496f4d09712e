/*
 * Measures how smoothly a page scrolls and how much work a key press costs until its frame.
 * `scroll` runs its loop inside the page and counts frames there, while `pressKeys` traces the
 * browser through a DevTools session and works out the cost of the keys from the events
 * afterwards. Both return plain numbers, which the caller compares with a yardstick.
 */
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
    // Long tasks are reported with a delay, so the observer stays connected a little longer. If
    // none is reported, `longest` stays 0.
    await new Promise((resolve) => setTimeout(resolve, 100));
    observer.disconnect();
    return { framesPerSecond, longest };
  }, SCROLLED_SECONDS);

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Start, duration and processor time, in microseconds. */
  ts: number;
  dur?: number;
  tdur?: number;
  args: { data?: { type?: string } };
}

/**
 * Returns the 90th percentile of the processor time, in milliseconds, from a key press to the frame that
 * shows its effect. Wall-clock time would include other load on the machine.
 */
export async function pressKeys(page: Page, keys: readonly string[]) {
  const devtools = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  devtools.on('Tracing.dataCollected', ({ value }) => events.push(...(value as never as TraceEvent[])));
  const categories = 'devtools.timeline,disabled-by-default-devtools.timeline';
  await devtools.send('Tracing.start', { transferMode: 'ReportEvents', categories });
  for (let i = 0; i < KEYS; i++) {
    await page.keyboard.press(keys[i % keys.length]!);
    await page.waitForTimeout(30);
  }
  await page.waitForTimeout(500);
  // Listens before asking for the end, or the event could pass unheard.
  const isComplete = new Promise((resolve) => devtools.once('Tracing.tracingComplete', resolve));
  await devtools.send('Tracing.end');
  await isComplete;
  await devtools.detach();

  const isKey = ({ name, args }: TraceEvent) => name === 'EventDispatch' && args.data?.type === 'keydown';
  // The trace covers other threads and processes too. The thread that handled the first keydown is
  // the page's main thread.
  const { pid, tid } = events.find(isKey)!;
  const own = events.filter((event) => event.pid === pid && event.tid === tid).sort((a, b) => a.ts - b.ts);
  const endOf = ({ ts, dur = 0 }: TraceEvent) => ts + dur;
  const times = own.filter(isKey).flatMap((key) => {
    const frame = own.find(({ name, ts }) => name === 'Commit' && ts > key.ts);
    // Takes whole tasks that overlap the time from the key to the end of its frame. For a key at
    // 1000 and a commit from 5000 to 5400, a task from 900 to 3000 counts and so does one starting
    // at 5300, but not one starting at 5400.
    const tasks = own.filter(
      (event) => event.name === 'RunTask' && endOf(event) > key.ts && frame && event.ts < endOf(frame),
    );
    return frame ? [tasks.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000] : [];
  });
  if (times.length < KEYS * 0.9) throw new Error(`Only ${times.length} of ${KEYS} keys led to a frame.`);
  // 120 times give index 108. The fewest accepted, 108, give index 97.
  return times.sort((a, b) => a - b)[Math.floor(times.length * 0.9)]!;
}
