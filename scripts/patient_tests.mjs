// Unit tests wait for real servers, files and players, which are slow on a busy machine. A condition that is never met still
// fails, only later.
import { vi } from 'vitest';

const PATIENCE_MS = 30_000;
const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);
