import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, readlinkSync } from 'node:fs';
import { join } from 'node:path';
import { BROWSERS } from '../device/system_packages.mjs';

/**
 * How long to watch a browser's exit code. Both a failed start and a hand-over to a
 * running browser are quick.
 */
const SETTLE_MS = 1500;

/**
 * Opens the page in an app window, or in the default browser. Returns false without a desktop or a browser.
 *
 * The window has a browser profile, and therefore a process, of its own. A browser that is already running
 * ignores `--start-fullscreen`, and could not be ended with the application.
 */
export async function openWindow(address: string, own: string, isFullScreen: boolean) {
  if (!process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) return false;
  const app = [`--app=${address}`, ...(isFullScreen ? ['--start-fullscreen'] : [])];
  const profile = [
    profileArgument(own),
    '--no-first-run',
    '--no-default-browser-check',
    '--password-store=basic',
  ];
  for (const browser of BROWSERS) {
    // A browser that is confined to a sandbox may not be allowed to use our folder.
    if ((await starts(browser, [...app, ...profile])) || (await starts(browser, app))) return true;
  }
  return starts('xdg-open', [address]);
}

/** Ends the browser that `openWindow` started. A page cannot close its own window once it has a history. */
export function closeWindow(own: string) {
  try {
    // The browser's lock is a link to "HOSTNAME-PID".
    const pid = Number(
      readlinkSync(join(profileOf(own), 'SingletonLock'))
        .split('-')
        .at(-1),
    );
    // After a crash the lock remains, and its id may belong to another program.
    if (readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profileArgument(own))) process.kill(pid);
  } catch {
    // No such browser is running.
  }
}

const profileOf = (own: string) => join(own, 'browser');
const profileArgument = (own: string) => `--user-data-dir=${profileOf(own)}`;

async function starts(program: string, args: string[]) {
  const child = spawn(program, args, { stdio: 'ignore', detached: true });
  const signal = AbortSignal.timeout(SETTLE_MS);
  try {
    const [code] = await once(child, 'exit', { signal });
    return code === 0;
  } catch {
    return signal.aborted;
  } finally {
    child.unref();
  }
}
