/** How long a busy page may need to notice that the host has ended. */
const NOTICED_MS = 1000;
const lost = new Set<object>();
const waiting = new Set<() => void>();

/**
 * False while the connection to the host is lost. Any user of the machine can take its port then, so no code, worker
 * or file may be loaded from there until the host has greeted the page again.
 *
 * A busy page notices the loss a moment late. The browser checks the page's own scripts even then (`checkedScripts` in
 * `vite.config.ts`), but not those of a worker that starts in that moment, nor styles, fonts and pictures.
 */
export const isHostKnown = () => lost.size === 0;

export const whenHostIsKnown = () =>
  isHostKnown() ? Promise.resolve() : new Promise<void>((resolve) => waiting.add(resolve));

/**
 * For each `import()` that may run long after the start: it waits while the host restarts, and what the end of the host
 * has cut off is loaded from the next one (Firefox remembers the failure until the page is loaded anew). `lazyPage` and
 * `lazyOpener` use it themselves.
 */
export async function loadCode<Code>(load: () => Promise<Code>) {
  await whenHostIsKnown();
  return load().catch(async () => {
    await new Promise((resolve) => setTimeout(resolve, NOTICED_MS));
    await whenHostIsKnown();
    return load();
  });
}

/** Called by each connection when it is lost, restored or given up. */
export function setHostKnown(connection: object, isKnown: boolean) {
  if (isKnown) lost.delete(connection);
  else lost.add(connection);
  if (!isHostKnown()) return;
  for (const goOn of waiting) goOn();
  waiting.clear();
}
