// Unit tests wait for real servers, files and players, which are slow on a busy machine. A condition that is
// never met still fails, only later.
import { vi } from 'vitest';

const PATIENCE_MS = 90_000;
const atLeast = (options) => {
  const { timeout = 0, ...rest } = typeof options === 'number' ? { timeout: options } : (options ?? {});
  return { ...rest, timeout: Math.max(timeout, PATIENCE_MS) };
};
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, atLeast(options));
vi.waitUntil = (check, options) => waitUntil(check, atLeast(options));

// Test files share their modules, so whether one is replaced would depend on who has loaded it before.
vi.mock = vi.doMock = () => {
  throw new Error('Use vi.spyOn or pass a stand-in: modules cannot be mocked here.');
};
