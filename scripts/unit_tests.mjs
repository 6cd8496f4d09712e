// Every test finds what the first one of a process finds, and waits as long as its run is patient.
import { afterAll, afterEach, inject, vi } from 'vitest';

const conditionMs = inject('conditionMs');
const patient = (options) => {
  const { timeout = 0, ...rest } = typeof options === 'number' ? { timeout: options } : (options ?? {});
  return { ...rest, timeout: Math.max(timeout, conditionMs) };
};
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, patient(options));
vi.waitUntil = (check, options) => waitUntil(check, patient(options));

afterEach(() => void vi.useRealTimers());
// What a module keeps, such as a lost connection, would reach the next file. Screens load so many modules that
// their tests would need a quarter more time.
if (typeof document === 'undefined') afterAll(() => void vi.resetModules());

// Test files share their modules, so whether one is replaced would depend on who has loaded it before.
vi.mock = vi.doMock = () => {
  throw new Error('Use vi.spyOn or pass a stand-in: modules cannot be mocked here.');
};
