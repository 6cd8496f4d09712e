import type { HostFunctions } from './contract.ts';
import { withFetchedFiles } from './fetched_files.ts';
import { openDoor } from './open_door.ts';
import { PageEvents } from './page_events.ts';
import { createPlatform, type LifecycleState, type Surroundings } from './platform.ts';
import type { NotificationTray } from './push.ts';

/**
 * Connects a page, or a worker, to the host. The page survives a restart of the host: its players report
 * 'crashed' and its sockets 'closed'.
 */
export async function connectPlatform(address = `ws://${location.host}/door`) {
  const events = new PageEvents();
  const door = await openDoor(events, address);
  reloadAfterUpdate(door.host, events);
  const platform = await createPlatform(door.host, events, pageSurroundings(door));
  return { ...platform, files: withFetchedFiles(platform.files) };
}

/**
 * Loads the page anew when the host that it reconnects to is another version, whose calls and files it does
 * not know, now wants a log, or has its backend elsewhere: the former address may belong to another program, which
 * would get the viewer's logins. Until then the page's own calls wait.
 */
function reloadAfterUpdate(host: HostFunctions, events: PageEvents) {
  const describeHost = async () => {
    const { buildId, isLogged = false, settings } = await host.launchFacts();
    return [buildId, isLogged, settings.KORVELLO_API_URL, settings.KORVELLO_ACCOUNTS_URL].join(' ');
  };
  // A connection that breaks at once leaves it unknown, and the page loads anew to be sure.
  const ownHost = describeHost().catch(() => null);
  events.restorers.add(async () => {
    if ((await describeHost()) === (await ownHost)) return;
    location.reload?.(); // Workers cannot, and end with their page.
    await new Promise(() => {});
  });
}

function pageSurroundings(door: Awaited<ReturnType<typeof openDoor>>): Surroundings {
  const listeners = new Set<(state: LifecycleState) => void>();
  let lifecycle = readLifecycle();
  function change(next: LifecycleState) {
    if (next === lifecycle) return;
    lifecycle = next;
    for (const listener of [...listeners]) listener(next);
  }
  if (typeof document !== 'undefined') {
    const read = () => change(readLifecycle());
    document.addEventListener('visibilitychange', read);
    for (const name of ['focus', 'blur', 'pageshow']) addEventListener(name, read);
    addEventListener('pagehide', () => change('detached'));
  }
  return {
    hostGreeting: door.greeting!,
    tray: browserTray,
    get lifecycle() {
      return lifecycle;
    },
    onLifecycle(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    readClipboard: () => navigator.clipboard.readText(),
    writeClipboard: (text) => navigator.clipboard.writeText(text),
    restart: () => location.reload(),
    close(goodbye = '') {
      door.close();
      close();
      // Browsers keep windows that they did not open for a script.
      if (typeof document !== 'undefined') location.replace(goodbyePage(goodbye));
    },
  };
}

/** The address of a page that needs no host. */
function goodbyePage(text: string) {
  const page = document.implementation.createHTMLDocument(document.title);
  page.documentElement.dir = document.documentElement.dir;
  page.body.textContent = text;
  page.body.style.cssText =
    'display: grid; height: 100vh; margin: 0; place-items: center; background: #0d1117; color: #fff; font: 20px sans-serif';
  return URL.createObjectURL(
    new Blob(['<!doctype html>', page.documentElement.outerHTML], { type: 'text/html;charset=utf-8' }),
  );
}

/** Workers, and pages outside a secure context, have no notifications. */
const browserTray: NotificationTray = {
  permission: () => globalThis.Notification?.permission ?? 'denied',
  async requestPermission() {
    const { Notification } = globalThis;
    if (!Notification) return 'denied';
    if (Notification.permission === 'default') await waitForGesture();
    return Notification.requestPermission();
  },
  show({ title, body, tag }, onTap) {
    const notification = new Notification(title, { body, tag });
    notification.addEventListener('click', () => {
      window.focus();
      notification.close();
      onTap();
    });
    return () => notification.close();
  },
};

/** Firefox asks the viewer only in answer to a click or a key. Otherwise it refuses without showing anything. */
const waitForGesture = () =>
  new Promise<void>((resolve) => {
    const done = new AbortController();
    const check = () => {
      if (navigator.userActivation?.isActive === false) return;
      done.abort();
      resolve();
    };
    for (const name of ['click', 'keydown'])
      addEventListener(name, check, { capture: true, signal: done.signal });
    check();
  });

/** A worker has no window to be hidden. */
function readLifecycle(): LifecycleState {
  if (typeof document === 'undefined') return 'resumed';
  if (document.visibilityState === 'hidden') return 'paused';
  return document.hasFocus() ? 'resumed' : 'inactive';
}
