import type { Context } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { Accounts } from '../accounts/accounts.ts';
import { tokenOf } from '../accounts/routes.ts';
import type { Records } from '../records.ts';
import { recordOf } from '../unknown.ts';
import { Household } from './household.ts';

/** Each call knows whose data it may touch; there is no other way to them. */
export interface SignedIn {
  Variables: { household: Household; sessionId: string };
}

/** A failure in the documented form. */
export class Refused extends Error {
  readonly status: 400 | 401 | 403 | 404 | 409 | 422 | 429 | 502;
  readonly more: { code?: string; errors?: string[]; data?: object };

  constructor(status: Refused['status'], message: string, more: Refused['more'] = {}) {
    super(message);
    this.status = status;
    this.more = more;
  }
}

/** Of the service itself, under the name that the caller used. */
export const originOf = (context: Context) => new URL(context.req.url).origin;

export const answer = (context: Context, data: unknown = {}, status: 200 | 201 = 200) =>
  context.json({ success: true, data }, status);

export function refuse(error: Error, context: Context) {
  if (error instanceof Refused)
    return context.json({ success: false, message: error.message, ...error.more }, error.status);
  console.error('[services]', error);
  return context.json({ success: false, message: 'Something went wrong here' }, 500);
}

export const signedIn = (accounts: Accounts, records: Records) =>
  createMiddleware<SignedIn>(async (context, next) => {
    const known = accounts.authenticate(tokenOf(context));
    if (!known) throw new Refused(401, 'Not signed in');
    context.set('household', new Household(records, known.account));
    context.set('sessionId', known.sessionId);
    await next();
  });

/** Whose favourites and progress are meant. The main profile serves without a valid one, and says so. */
export function profileOf(context: Context<SignedIn>) {
  const profiles = context.var.household.profiles();
  const asked = profiles.find((profile) => profile.id === context.req.header('X-Profile-Id'));
  const profile = asked ?? profiles.find((each) => each.isMain) ?? profiles[0]!;
  if (!asked) context.header('x-profile-fallback', profile.id);
  return profile;
}

/** What a profile keeps under one name, as a list with the newest first. */
export function profileListOf<Row extends object>(context: Context<SignedIn>, name: string) {
  const { household } = context.var;
  const key = `profile/${profileOf(context).id}/${name}`;
  return {
    rows: household.list<Row>(key),
    put: (rows: Row[]) => household.put(key, rows),
  };
}

/** An empty object when there is none; the routes check each member anyway. */
export async function bodyOf(context: Context) {
  return recordOf(await context.req.json().catch(() => null));
}

/** For members that a call cannot do without: `trimmedTextOf(body.name) ?? missing('name')`. */
export function missing(name: string): never {
  const text = `${name} is missing or of the wrong form`;
  throw new Refused(400, text, { code: 'VALIDATION_ERROR', errors: [text] });
}
