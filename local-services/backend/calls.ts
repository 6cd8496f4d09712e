import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';
import { createMiddleware } from 'hono/factory';
import type { Accounts } from '../accounts/accounts.ts';
import { tokenOf } from '../accounts/routes.ts';
import type { Records } from '../records.ts';
import { reportBug } from '../report_bug.ts';
import { Household } from './household.ts';
import { Refused } from './refused.ts';

/** The context of a signed-in call. `household` is its only access to stored data. */
export interface SignedIn {
  Variables: { household: Household; sessionId: string };
}

/** Returns this service's origin, with the host name that the caller used. */
export const originOf = (context: Context) => new URL(context.req.url).origin;

/** Returns the caller's network address; undefined when a test calls the service without a connection. */
export const addressOf = (context: Context) =>
  (context.env as Partial<HttpBindings> | undefined)?.incoming?.socket.remoteAddress;

export function refuse(error: Error, context: Context) {
  if (error instanceof Refused)
    return context.json({ success: false, message: error.message, ...error.more }, error.status);
  reportBug(error);
  // Clients look for a code to translate in either field.
  return context.json({ success: false, code: 'INTERNAL_ERROR', message: 'INTERNAL_ERROR' }, 500);
}

export const signedIn = (accounts: Accounts, records: Records) =>
  createMiddleware<SignedIn>(async (context, next) => {
    const known = accounts.authenticate(tokenOf(context));
    if (!known) throw new Refused(401, 'Not signed in');
    context.set('household', new Household(records, known.account, context.req.method === 'GET'));
    context.set('sessionId', known.sessionId);
    await next();
  });

/**
 * Returns the profile named by the request. Falls back to the main profile and reports that in a header. What a
 * profile that is gone would write belongs to nobody, so it is refused.
 */
export function profileOf(context: Context<SignedIn>) {
  const profiles = context.var.household.profiles();
  const id = context.req.header('X-Profile-Id');
  const asked = profiles.find((profile) => profile.id === id);
  const profile = asked ?? profiles.find((each) => each.isMain) ?? profiles[0]!;
  if (!asked) context.header('x-profile-fallback', profile.id);
  if (!asked && id && context.req.method !== 'GET')
    throw new Refused(404, 'No such profile', { code: 'NOT_FOUND' });
  return profile;
}

/** Returns the calling profile's list of that name, newest first, and a function that replaces it. */
export function profileListOf<Row extends object>(context: Context<SignedIn>, name: string) {
  const { household } = context.var;
  const key = `profile/${profileOf(context).id}/${name}`;
  return {
    rows: household.list<Row>(key),
    put: (rows: Row[]) => household.put(key, rows),
  };
}

/** Rejects a request that lacks a required field: `trimmedTextOf(body.name) ?? missing('name')`. */
export function missing(name: string): never {
  const text = `${name} is missing or of the wrong form`;
  throw new Refused(400, text, { code: 'VALIDATION_ERROR', errors: [text] });
}

/** Returns an id of the film database that is part of the address. */
export function idInPath(context: Context, name: string) {
  const id = context.req.param(name) ?? '';
  return /^\d{1,15}$/.test(id) ? Number(id) : notFound();
}

export function notFound(): never {
  throw new Refused(404, 'No such title', { code: 'NOT_FOUND' });
}
