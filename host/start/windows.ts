import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';

const BROWSERS: [name: string, ...args: string[]][] = [
  ['chromium', '--app='],
  ['chromium-browser', '--app='],
  ['google-chrome', '--app='],
  ['xdg-open', ''],
];
/** A browser that cannot start says so at once; one that hands over to a running one ends well as quickly. */
const SETTLE_MS = 1500;

/** Shows the page in a window of its own, or in the usual browser. False when there is no desktop or no browser. */
export async function openWindow(address: string) {
  if (!process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) return false;
  for (const [name, word] of BROWSERS) {
    const browser = spawn(name, [`${word}${address}`], { stdio: 'ignore', detached: true });
    browser.unref();
    const failed = await Promise.race([
      once(browser, 'exit').then(
        ([code]) => code !== 0,
        () => true,
      ),
      wait(SETTLE_MS, false, { ref: false }),
    ]);
    if (!failed) return true;
  }
  return false;
}
