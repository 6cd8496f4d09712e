// What the application takes from the system, and the package of each distribution that has it. This is
// JavaScript, because `npm start` uses it before anything is installed.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const APT = {
  command: 'apt install',
  unattended:
    'export DEBIAN_FRONTEND=noninteractive; apt="apt-get -qq -o DPkg::Lock::Timeout=300"; $apt update; $apt install -y --no-install-recommends',
  libmpv: 'libmpv2',
  formerLibmpv: 'libmpv1',
  browser: 'chromium',
  firefox: 'firefox-esr',
};
/**
 * apt installs nothing if it does not know one of the packages, so those derived from Debian go without these. Chromium
 * may not start without its sandbox, which apt only recommends.
 */
const DEBIAN = { ...APT, browser: 'chromium chromium-sandbox', headlessShell: 'chromium-headless-shell' };
/** By the names in /etc/os-release. */
const DISTRIBUTIONS = {
  debian: APT,
  ubuntu: { ...APT, browser: 'chromium-browser', firefox: 'firefox' },
  fedora: {
    command: 'dnf install',
    unattended: 'dnf install -y',
    libmpv: 'mpv-libs',
    browser: 'chromium',
    firefox: 'firefox',
  },
  arch: {
    command: 'pacman -S',
    unattended: 'pacman -S --noconfirm',
    libmpv: 'mpv',
    browser: 'chromium',
    firefox: 'firefox',
  },
  suse: {
    command: 'zypper install',
    unattended: 'zypper --non-interactive install',
    libmpv: 'libmpv2',
    browser: 'chromium',
    firefox: 'firefox',
  },
};

/** Chromium and those that take its options, which open the page in a window of its own. */
export const BROWSERS = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'brave-browser',
  'brave',
  'microsoft-edge',
  'microsoft-edge-stable',
  'vivaldi',
  'vivaldi-stable',
];

/** The names under which distributions install Firefox. */
export const FIREFOX = ['firefox', 'firefox-esr'];

/** Returns the path of a program, or undefined when it is not installed. */
export const findProgram = (/** @type {string} */ name) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find(existsSync);

/**
 * Returns null for a distribution that is neither in the table nor derived from one that is. Those derived
 * from Ubuntu mostly package Chromium as Debian does, so the last of the names in ID_LIKE is looked up first.
 */
export function readDistribution(osRelease = readOsRelease()) {
  const wordsOf = (/** @type {string} */ name) =>
    new RegExp(`^${name}=["']?([^"'\n]*)`, 'm').exec(osRelease)?.[1]?.split(' ') ?? [];
  if (wordsOf('ID')[0] === 'debian') return DEBIAN;
  const known = [...wordsOf('ID'), ...wordsOf('ID_LIKE').reverse()].find((id) =>
    Object.hasOwn(DISTRIBUTIONS, id),
  );
  return known ? DISTRIBUTIONS[/** @type {keyof typeof DISTRIBUTIONS} */ (known)] : null;
}

/** The files of libmpv by which the player finds it, the newest first. */
export const LIBMPV_FILES = ['libmpv.so.2', 'libmpv.so.1'];

/**
 * The package of libmpv. Ubuntu 22.04 has only the former one. Before its first update, apt knows neither.
 */
export function libmpvPackage(distribution = readDistribution()) {
  if (!distribution) return undefined;
  const isKnown = (/** @type {string} */ name) =>
    spawnSync('apt-cache', ['show', name], { stdio: 'ignore' }).status === 0;
  const { libmpv } = distribution;
  const former = 'formerLibmpv' in distribution && distribution.formerLibmpv;
  return former && !isKnown(libmpv) && isKnown(former) ? former : libmpv;
}

/** The command for a person to copy. */
export function installCommand(/** @type {string[]} */ packages, distribution = readDistribution()) {
  const command = `${distribution?.command} ${packages.join(' ')}`;
  return findProgram('sudo') ? `sudo ${command}` : `su -c '${command}'`;
}

/** The command that installs libmpv or, on an unknown distribution, the name of the file to look for. */
export function libmpvCommand(distribution = readDistribution()) {
  const name = libmpvPackage(distribution);
  return name ? installCommand([name], distribution) : LIBMPV_FILES[0];
}

function readOsRelease() {
  try {
    return readFileSync('/etc/os-release', 'utf8');
  } catch {
    return ''; // an unknown distribution
  }
}
