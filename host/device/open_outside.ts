import { spawn } from 'node:child_process';
import { Failure } from '#platform/contract.ts';

/**
 * How long to wait for a failure. Some openers exit at once, others only with the program that they started.
 */
const ENOUGH_MS = 1_500;

/** Opens an address in the browser or mail program of this machine. */
export async function openOutside(address: string) {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) throw new Failure('address');
  // The address is a separate argument and never passes through a shell.
  const opener = spawn('xdg-open', [url.href], { stdio: 'ignore', detached: true });
  opener.unref();
  await new Promise<void>((resolve, reject) => {
    const timer = setTimeout(resolve, ENOUGH_MS);
    const end = (reason?: string) => {
      clearTimeout(timer);
      reason ? reject(new Failure('unsupported', reason)) : resolve();
    };
    opener.on('error', () => end('This machine has no xdg-open: install the package xdg-utils.'));
    opener.on('exit', (code) => end(code ? 'No program of this machine opens this address.' : undefined));
  });
}
