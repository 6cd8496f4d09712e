import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, readlinkSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { BROWSERS, FIREFOX } from '../device/system_packages.mjs';

/**
 * How long to watch a browser's exit code. Both a failed start and a hand-over to a
 * running browser are quick.
 */
const SETTLE_MS = 1500;

/** For the Firefox of a television, which has no mouse to answer what covers the page. */
const FIREFOX_SETTINGS = {
  // The welcome, and the terms of use before it.
  'browser.aboutwelcome.enabled': false,
  'browser.preonboarding.enabled': false,
  'datareporting.policy.dataSubmissionPolicyBypassNotification': true,
  'browser.shell.checkDefaultBrowser': false,
  // After a crash it would open the former page beside the new one.
  'browser.sessionstore.resume_from_crash': false,
};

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
    `--user-data-dir=${chromiumProfile(own)}`,
    '--no-first-run',
    '--no-default-browser-check',
    '--password-store=basic',
  ];
  for (const browser of BROWSERS) {
    // A browser that is confined to a sandbox may not be allowed to use our folder.
    if ((await starts(browser, [...app, ...profile])) || (await starts(browser, app))) return true;
  }
  return (isFullScreen && (await opensInFirefox(address, own))) || starts('xdg-open', [address]);
}

/** Ends the browser that `openWindow` started. A page cannot close its own window once it has a history. */
export function closeWindow(own: string) {
  const pid = lockedBy(chromiumProfile(own), 'SingletonLock') ?? lockedBy(firefoxProfile(own), 'lock');
  if (pid) process.kill(pid);
}

/** Fills the screen. Firefox knows no windows without bars otherwise. */
async function opensInFirefox(address: string, own: string) {
  const profile = firefoxProfile(own);
  // A second Firefox with this profile could wait for the first without end.
  if (lockedBy(profile, 'lock')) return true;
  const settings = Object.entries(FIREFOX_SETTINGS).map(
    ([name, value]) => `user_pref("${name}", ${value});\n`,
  );
  try {
    mkdirSync(profile, { recursive: true, mode: 0o700 });
    writeFileSync(join(profile, 'user.js'), settings.join(''));
  } catch {
    return false; // The viewer's own Firefox does not need this folder.
  }
  for (const browser of FIREFOX)
    if (await starts(browser, ['--kiosk', '--profile', profile, address])) return true;
  return false;
}

const chromiumProfile = (own: string) => join(own, 'browser');

/** Ubuntu's Firefox is a snap, which may not use hidden folders such as ours. */
const firefoxProfile = (own: string) =>
  existsSync('/snap/firefox')
    ? join(homedir(), 'snap/firefox/common', `korvello${own.replaceAll('/', '-')}`)
    : join(own, 'firefox');

/**
 * Returns the id of the browser that uses a profile, or null. Its lock is a link to "HOSTNAME-PID" in Chromium and to
 * "ADDRESS:+PID" in Firefox.
 */
function lockedBy(profile: string, lock: string) {
  try {
    const pid = Number(/\d+$/.exec(readlinkSync(join(profile, lock)))?.[0]);
    // After a crash the lock remains, and its id may belong to another program.
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profile) ? pid : null;
  } catch {
    return null;
  }
}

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
