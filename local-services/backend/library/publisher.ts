import type { Context } from 'hono';
import type { SignedIn } from '../calls.ts';
import type { BackendParts } from '../parts.ts';

/**
 * Returns a function that tells the account's other devices of a changed row. A
 * deleted one has only an old form.
 */
export const publisher =
  (realtime: BackendParts['realtime'], table: string) =>
  (context: Context<SignedIn>, record: object | null, oldRecord?: object) =>
    realtime.publish({
      table,
      type: record ? (oldRecord ? 'UPDATE' : 'INSERT') : 'DELETE',
      accountId: context.var.household.accountId,
      ...(record && { record }),
      ...(oldRecord && { oldRecord }),
    });
