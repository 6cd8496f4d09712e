import { execFile } from 'node:child_process';
import { promisify } from 'node:util';

const QUESTION =
  'org.freedesktop.NetworkManager /org/freedesktop/NetworkManager org.freedesktop.NetworkManager Metered';
/** NetworkManager's "Metered" values. 1 and 2 are configured; 3 and 4 are its own guesses. */
const ANSWERS: Record<string, boolean> = { 'u 1': true, 'u 2': false, 'u 3': true, 'u 4': false };

/** Whether traffic costs money, where the system knows it. A missing value means unknown. */
export async function readNetworkConstraints(): Promise<{ metered?: boolean }> {
  try {
    const asked = ['--system', 'get-property', ...QUESTION.split(' ')];
    const { stdout } = await promisify(execFile)('busctl', asked, { timeout: 500 });
    const metered = ANSWERS[stdout.trim()];
    return metered === undefined ? {} : { metered };
  } catch {
    // Not every machine has the tool or uses NetworkManager.
    return {};
  }
}
