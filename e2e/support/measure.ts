/**
 * Runs in a page. Returns the duration and the longest task that blocked the page. Browsers report only tasks
 * of 50 ms or more, so 0 means that there was none.
 */
export async function measure<T>(run: () => Promise<T>) {
  let longestTaskMs = 0;
  const observer = new PerformanceObserver((tasks) => {
    for (const { duration } of tasks.getEntries()) longestTaskMs = Math.max(longestTaskMs, duration);
  });
  observer.observe({ type: 'longtask' });
  // Code started by a debugger is not reported as a task, so the work has to start in a new one.
  await new Promise((resolve) => setTimeout(resolve));
  const start = performance.now();
  const result = await run();
  const ms = performance.now() - start;
  // Long tasks are reported a little later.
  await new Promise((resolve) => setTimeout(resolve, 200));
  observer.disconnect();
  return { result, ms, longestTaskMs };
}
