import { type Context, type Env, Hono } from 'hono';
import type * as Api from '#api/index.ts';
import { recordOf } from '../unknown.ts';
import type { SignedIn } from './calls.ts';

declare const SENT: unique symbol;
/** A response of which the compiler knows what it holds. */
export interface Answer<Sent, Status = 200> extends Response {
  readonly [SENT]: [Sent, Status];
}
type AnswerTo<Known extends Api.Call> = Known extends { response: infer Whole }
  ? Answer<Whole, 'whole'>
  : Answer<
      Known extends { data: infer Data } ? Data : unknown,
      Known extends { status: infer Status } ? Status : 200
    >;

/** Tells `bodyOf` and `queryOf` which call they read. */
type CallContext<E extends Env, Path extends string, Known extends Api.Call> = Context<
  E,
  Path,
  { out: { call: Known } }
>;

type AddRoute<Verb extends Api.Method, Served extends keyof Api.Calls, E extends Env> = <
  Path extends Api.PathOf<Exclude<keyof Api.Calls, Served>, Verb>,
  Key extends keyof Api.Calls & `${Verb} ${Path}`,
>(
  path: Path,
  handler: (
    context: CallContext<E, Path, Api.Calls[Key]>,
  ) => AnswerTo<Api.Calls[Key]> | Promise<AnswerTo<Api.Calls[Key]>>,
) => Routes<Served | Key, E>;

/** Routes whose requests and responses the compiler checks against the contract in `src/api`. */
export interface Routes<Served extends keyof Api.Calls = never, E extends Env = SignedIn> {
  readonly served?: Served;
  get: AddRoute<'GET', Served, E>;
  post: AddRoute<'POST', Served, E>;
  put: AddRoute<'PUT', Served, E>;
  patch: AddRoute<'PATCH', Served, E>;
  delete: AddRoute<'DELETE', Served, E>;
}
/** For calls of signed-in devices. */
export const routes = () => new Hono<SignedIn>() as unknown as Routes;
/** For calls that need no token. */
export const publicRoutes = () => new Hono() as unknown as Routes<never, Env>;

/** The calls that a list of routes serves. */
export type ServedBy<All> = All extends readonly (infer Part)[]
  ? Part extends { served?: infer Served }
    ? Served
    : never
  : never;

/** Makes one application of many routes. */
export function together<E extends Env>(...parts: readonly { served?: keyof Api.Calls }[]) {
  const app = new Hono<E>();
  for (const part of parts) app.route('/', part as unknown as Hono);
  return app;
}

export const answer = <Data>(context: Context, data: NoInfer<Data>) =>
  context.json({ success: true, data }) as unknown as Answer<Data>;

/** For calls that return no data. */
export const done = (context: Context) => answer<unknown>(context, {});

export const created = <Data>(context: Context, data: NoInfer<Data>) =>
  context.json({ success: true, data }, 201) as unknown as Answer<Data, 201>;

/** For the few calls whose response has no `data`. */
export const answerWhole = <Whole extends object>(context: Context, whole: NoInfer<Whole>) =>
  context.json(whole) as unknown as Answer<Whole, 'whole'>;

type SentBody<Input> = Input extends { out: { call: { body: infer Body } } }
  ? Api.Unread<Body>
  : Record<string, unknown>;
type SentQuery<Input> = Input extends { out: { call: { query: infer Query } } }
  ? { readonly [Name in keyof Query]?: string }
  : Readonly<Record<string, string | undefined>>;

/** Returns the JSON body, or an empty object. The routes validate each field anyway. */
export const bodyOf = async <E extends Env, Path extends string, Input extends object>(
  context: Context<E, Path, Input>,
) => recordOf(await context.req.json().catch(() => null)) as SentBody<Input>;

export const queryOf = <E extends Env, Path extends string, Input extends object>(
  context: Context<E, Path, Input>,
) => context.req.query() as SentQuery<Input>;
