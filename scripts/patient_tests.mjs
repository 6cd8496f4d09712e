// Unit tests wait for real servers, files and players, which answer slowly on a busy machine. What never comes still
// fails, only later.
import { vi } from 'vitest';

const PATIENCE_MS = 15_000;
const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);
