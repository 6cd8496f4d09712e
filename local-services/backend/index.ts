import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import type { Accounts } from '../accounts/accounts.ts';
import type { Realtime } from '../realtime/realtime.ts';
import type { Records } from '../records.ts';
import { Refused, refuse } from './calls.ts';
import { startRoutes } from './start.ts';

export interface BackendParts {
  records: Records;
  accounts: Accounts;
  realtime: Pick<Realtime, 'tell'>;
}
const LARGEST_BODY_BYTES = 4_000_000;

/** The application's own backend, below "/api": one file for the calls of each feature. */
export function backendRoutes(parts: BackendParts) {
  const tooLarge = () => {
    throw new Refused(400, 'Too large', { code: 'VALIDATION_ERROR' });
  };
  return new Hono()
    .onError(refuse)
    .notFound((context) => context.json({ success: false, message: 'No such call' }, 404))
    .use(bodyLimit({ maxSize: LARGEST_BODY_BYTES, onError: tooLarge }))
    .route('/', startRoutes(parts));
}
