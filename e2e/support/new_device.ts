import { type RecordedHost, startRecordedHost } from './backend_recorder.ts';
import { test as base } from './test.ts';

export { expect } from '@playwright/test';

/**
 * Gives each test a fresh installation of its own. `backend` records the requests
 * that it sends to the backend.
 */
export const test = base.extend<{ backend: RecordedHost }>({
  backend: async ({ hostOptions }, use) => {
    const backend = await startRecordedHost(hostOptions);
    await use(backend);
    await backend.close();
  },
  host: ({ backend }, use) => use(backend.host),
});
