import type { Context } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { Accounts } from '../accounts/accounts.ts';
import { tokenOf } from '../accounts/routes.ts';
import type { Records } from '../records.ts';
import { recordOf } from '../unknown.ts';
import { Household } from './household.ts';

/** Each call knows whose data it may touch; there is no other way to them. */
export interface SignedIn {
  Variables: { household: Household };
}

/** A failure in the documented form. */
export class Refused extends Error {
  readonly status: 400 | 401 | 403 | 404 | 409 | 422 | 429 | 502 | 503;
  readonly more: { code?: string; errors?: string[]; data?: object };

  constructor(status: Refused['status'], message: string, more: Refused['more'] = {}) {
    super(message);
    this.status = status;
    this.more = more;
  }
}

export const answer = (context: Context, data: unknown = {}, status: 200 | 201 = 200) =>
  context.json({ success: true, data }, status);

export function refuse(error: Error, context: Context) {
  if (!(error instanceof Refused)) throw error;
  return context.json({ success: false, message: error.message, ...error.more }, error.status);
}

export const signedIn = (accounts: Accounts, records: Records) =>
  createMiddleware<SignedIn>(async (context, next) => {
    const known = accounts.whoHas(tokenOf(context));
    if (!known) throw new Refused(401, 'Not signed in');
    context.set('household', new Household(records, known.account.id));
    await next();
  });

/** An empty object when there is none; the routes check each member anyway. */
export async function bodyOf(context: Context) {
  return recordOf(await context.req.json().catch(() => null));
}

/** Required members read like `wordOf(body.name) ?? missing('name')`. */
export function missing(name: string): never {
  throw new Refused(400, `${name} is missing or of the wrong form`, {
    code: 'VALIDATION_ERROR',
    errors: [`${name} is missing or of the wrong form`],
  });
}
