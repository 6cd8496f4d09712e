import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const NAME = 'korvello-tests-';

/** All temporary folders of a test run lie in this one, so that nothing is left of them. */
export default function openTestFolder() {
  // Each project of a run asks for one. A folder in a folder makes paths too long for the sockets of a browser.
  if (tmpdir().includes(NAME)) return undefined;
  const folder = mkdtempSync(join(tmpdir(), NAME));
  process.env.TMPDIR = folder;
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
}
