import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';

const BROWSERS: [name: string, ...args: string[]][] = [
  ['chromium', '--app='],
  ['chromium-browser', '--app='],
  ['google-chrome', '--app='],
  ['xdg-open', ''],
];
/** How long to watch a browser's exit code. Both a failed start and a hand-over to a running browser are quick. */
const SETTLE_MS = 1500;

/** Opens the page in an app window, or in the default browser. Returns false without a desktop or a browser. */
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
