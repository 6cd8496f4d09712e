/**
 * In a page: what it took, and the longest time for which the page could do nothing else. Browsers tell only of tasks
 * of 50 ms and more, so 0 means that there was no such one.
 */
export async function measure<T>(run: () => Promise<T>) {
  let longestTaskMs = 0;
  const observer = new PerformanceObserver((tasks) => {
    for (const { duration } of tasks.getEntries()) longestTaskMs = Math.max(longestTaskMs, duration);
  });
  observer.observe({ type: 'longtask' });
  // What a debugger starts is no task to the browser: the first stretch of the work would go unseen.
  await new Promise((resolve) => setTimeout(resolve));
  const start = performance.now();
  const result = await run();
  const ms = performance.now() - start;
  // Long tasks are reported a little later.
  await new Promise((resolve) => setTimeout(resolve, 200));
  observer.disconnect();
  return { result, ms, longestTaskMs };
}
