import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const NAME = 'korvello-tests-';

/** Creates the parent of all temporary folders of a test run, so that they can be removed together. */
export default function openTestFolder() {
  // Every Vitest project calls this. Nested folders would make paths too long for the browser's sockets.
  if (tmpdir().includes(NAME)) return undefined;
  const folder = mkdtempSync(join(tmpdir(), NAME));
  process.env.TMPDIR = folder;
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
}
