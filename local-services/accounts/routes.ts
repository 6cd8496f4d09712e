/*
 * Answers the accounts API over HTTP: it reads the request, lets Accounts do the work, and turns
 * the result into JSON or a redirect into the application. Routes that clients call require the
 * API key, while pages that a browser opens directly go without it. A browser flow can end with a
 * code or an ID token in the callback address, which the client then exchanges at /token for a
 * session. A thrown Refusal becomes a JSON error, or error parameters of the callback where the
 * work runs inside lead. The inbox is a separate small router.
 */
import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';
import { createMiddleware } from 'hono/factory';
import { html } from 'hono/html';
import type { Records } from '../records.ts';
import { recordOf, textOf, trimmedTextOf } from '../unknown.ts';
import { type Accounts, type Challenge, describeUser, Refusal, readEmail } from './accounts.ts';
import { IDENTITY_PROVIDERS, Identities } from './identities.ts';
import { consentPage, mailsPage, page } from './pages.ts';

const VERSION_HEADER = 'X-Supabase-Api-Version';
const VERSION = '2024-01-01';
/**
 * Used when a request names no callback, or one that SIGN_IN_CALLBACK does not match.
 */
const START_ADDRESS = 'com.korvello.app://login-callback/';
/** Any web page can send a browser here, so no other link into the application may be opened. */
const SIGN_IN_CALLBACK = /^com\.korvello\.app:\/\/(login-callback|reset-password)\/?$/;
const ID_TOKEN_SECONDS = 3600;
const LINK_SECONDS = 600;

export interface AccountRoutesOptions {
  records: Records;
  accounts: Accounts;
  /** The public API key that clients must send. */
  key: string;
  /** Passes a link to the running application, for browsers that have no handler for its scheme. */
  openLink?: ((link: string) => void) | undefined;
}

/** Implements the hosted accounts API under "/auth/v1". */
export function accountRoutes({ records, accounts, key, openLink }: AccountRoutesOptions) {
  const identities = new Identities(records);
  const hasKey = createMiddleware(async (context, next) => {
    // Either place will do; the request is refused only if neither the header nor the query has
    // the key.
    if (context.req.header('apikey') !== key && context.req.query('apikey') !== key)
      throw new Refusal(401, 'no_authorization', 'Invalid API key');
    await next();
  });
  const caller = (context: Context) => {
    const known = accounts.authenticate(tokenOf(context));
    if (!known) throw new Refusal(401, 'bad_jwt', 'invalid JWT: token is expired or its session has ended');
    // Hands on ids and not the account, so that the methods of Accounts read its current record.
    return { accountId: known.account.id, sessionId: known.sessionId };
  };
  /** Redirects to the application's sign-in callback. */
  const leadBack = (context: Context, wanted: string | undefined, answer: Record<string, string>) => {
    const address = new URL(wanted && SIGN_IN_CALLBACK.test(wanted) ? wanted : START_ADDRESS);
    for (const [name, value] of Object.entries(answer)) address.searchParams.set(name, value);
    // A 303 makes the browser fetch the address with GET, even after the consent form was posted.
    if (!openLink) return context.redirect(address.href, 303);
    openLink(address.href);
    return context.html(page('Done', html`<p>Korvello goes on from here. You can close this page.</p>`));
  };

  /** Redirects to the callback with the result of `work`, or with its error. */
  const lead = async (context: Context, work: () => Promise<Record<string, string>>) => {
    const answer = await work().catch((error) => {
      // Only a Refusal is told to the application; anything else stays an error of the server. An
      // expired link, for instance, gives error_code=otp_expired.
      if (!(error instanceof Refusal)) throw error;
      return { error: 'access_denied', error_code: error.code, error_description: error.message };
    });
    return leadBack(context, context.req.query('redirect_to'), answer);
  };

  return (
    new Hono()
      .use(cors({ origin: '*', exposeHeaders: [VERSION_HEADER] }))
      .use(async (context, next) => {
        await next();
        context.header(VERSION_HEADER, VERSION);
      })
      .onError((error, context) => {
        if (!(error instanceof Refusal)) throw error;
        const reasons = error.code === 'weak_password' && { weak_password: { reasons: ['length'] } };
        context.header(VERSION_HEADER, VERSION);
        return context.json({ code: error.code, message: error.message, ...reasons }, error.status);
      })
      .get('/health', hasKey, (context) => context.json({ name: 'GoTrue', version: 'embedded' }))
      .post('/signup', hasKey, async (context) => {
        const body = await bodyOf(context);
        const metadata = recordOf(body.data);
        // Neither field means a guest. With just one of them, need refuses the request for lack of
        // the other.
        if (!body.email && !body.password) {
          const guest = await accounts.signUpGuest(metadata);
          return context.json(await accounts.startSession(guest.id));
        }
        const [email, password] = [need(body, 'email'), need(body, 'password')];
        const redirectTo = context.req.query('redirect_to');
        const account = await accounts.signUp(email, password, metadata, challengeOf(body), redirectTo);
        // An unconfirmed account gets no tokens yet, only its description.
        const answer = account.confirmedAt ? await accounts.startSession(account.id) : describeUser(account);
        return context.json(answer);
      })
      .post('/token', hasKey, async (context) => {
        const body = await bodyOf(context);
        switch (context.req.query('grant_type')) {
          case 'password': {
            const account = await accounts.byPassword(need(body, 'email'), need(body, 'password'));
            return context.json(await accounts.startSession(account.id));
          }
          case 'refresh_token':
            return context.json(accounts.refresh(need(body, 'refresh_token')));
          case 'pkce': {
            const accountId = await accounts.takeCode(need(body, 'auth_code'), need(body, 'code_verifier'));
            return context.json(await accounts.startSession(accountId));
          }
          case 'id_token': {
            // The token has to be one signed with the key of Accounts, as /identity does it, and
            // the body must name the same provider.
            const claims = accounts.read(need(body, 'id_token'));
            const [provider, email] = [textOf(claims?.iss), textOf(claims?.email)];
            if (!provider || !email || provider !== body.provider)
              throw new Refusal(400, 'bad_oauth_callback', 'Bad ID token');
            // Linking needs the caller's access token as well, since the ID token does not say
            // which account to link to.
            const guestId = body.link_identity === true ? caller(context).accountId : undefined;
            // The simulated providers have no ids for people, so the address serves as subject
            // too.
            const account = await accounts.byIdentity(provider, email, email, guestId);
            return context.json(await accounts.startSession(account.id));
          }
          default:
            throw new Refusal(400, 'invalid_grant', 'unsupported_grant_type');
        }
      })
      .post('/recover', hasKey, async (context) => {
        const body = await bodyOf(context);
        await accounts.recover(need(body, 'email'), challengeOf(body), context.req.query('redirect_to'));
        return context.json({});
      })
      .post('/resend', hasKey, async (context) => {
        const body = await bodyOf(context);
        await accounts.resend(need(body, 'email'), challengeOf(body), context.req.query('redirect_to'));
        return context.json({});
      })
      .post('/logout', hasKey, async (context) => {
        const { accountId, sessionId } = caller(context);
        // Without a scope, all sessions of the account end, not just the caller's.
        await accounts.endSessions(accountId, sessionId, context.req.query('scope') ?? 'global');
        return context.body(null, 204);
      })
      .get('/user', hasKey, (context) => {
        const { account } = accounts.authenticate(tokenOf(context)) ?? {};
        // Called for the error it throws: authenticate has just failed, and caller fails the same
        // way. After this line the account is set.
        if (!account) caller(context);
        return context.json(describeUser(account!));
      })
      .put('/user', hasKey, async (context) => {
        const body = await bodyOf(context);
        const changes = {
          password: textOf(body.password),
          email: trimmedTextOf(body.email),
          data: body.data,
        };
        const redirectTo = context.req.query('redirect_to');
        const account = await accounts.change(caller(context), changes, challengeOf(body), redirectTo);
        return context.json(describeUser(account));
      })
      .get('/verify', async (context) => {
        return lead(context, async () => {
          const { account, challenge } = await accounts.openMailLink(context.req.query('token') ?? '');
          // A link that was asked for with a challenge yields a code for the client to exchange;
          // otherwise the callback opens without one.
          return challenge ? { code: await accounts.makeCode(account.id, challenge) } : {};
        });
      })
      .on(['GET', 'POST'], '/authorize', async (context) => {
        const provider = providerOf(context.req.query('provider'));
        const challenge = challengeOf(context.req.query());
        // Thrown outside lead, so this reaches the browser as a JSON error and not as a redirect.
        if (!challenge) throw new Refusal(400, 'validation_failed', 'code challenge required');
        const person = await askPerson(context, provider);
        // A Response is the consent form, shown for the first time or again after a wrong
        // password.
        if (person instanceof Response) return person;
        // Set when the address came from /user/identities/authorize. Without a readable link token
        // this is undefined, and a plain sign-in follows.
        const guestId = textOf(accounts.read(context.req.query('link') ?? '')?.links);
        return lead(context, async () => {
          const account = await accounts.byIdentity(provider, person.email, person.email, guestId);
          return { code: await accounts.makeCode(account.id, challenge) };
        });
      })
      // The same consent page, for linking another identity to an account.
      .get('/user/identities/authorize', hasKey, (context) => {
        const address = new URL(context.req.url);
        address.pathname = address.pathname.replace('/user/identities', '');
        // The browser opens this address without the caller's Authorization header, so a signed
        // token made for ten minutes carries the account id. The other query parameters, such as
        // provider and challenge, stay as they came.
        const link = accounts.sign({ links: caller(context).accountId }, LINK_SECONDS);
        address.searchParams.set('link', link);
        return context.json({ url: address.href });
      })
      // Simulates a device's native sign-in with an external provider, which returns that provider's tokens.
      .on(['GET', 'POST'], '/identity/:provider', async (context) => {
        const provider = providerOf(context.req.param('provider'));
        const person = await askPerson(context, provider);
        if (person instanceof Response) return person;
        const idToken = accounts.sign({ iss: provider, email: person.email }, ID_TOKEN_SECONDS);
        const { redirect_to, state = '' } = context.req.query();
        return leadBack(context, redirect_to, { id_token: idToken, access_token: 'local', state });
      })
  );

  // Returns the person after a right password, or else the page to show. The caller must pass a
  // Response on unchanged.
  async function askPerson(context: Context, provider: keyof typeof IDENTITY_PROVIDERS) {
    const name = IDENTITY_PROVIDERS[provider];
    if (context.req.method === 'GET') return context.html(consentPage(name, null));
    const form = await context.req.parseBody();
    // A missing address becomes an empty text, which readEmail refuses.
    const [email, password] = [readEmail(textOf(form.email) ?? ''), textOf(form.password)];
    if (password && (await identities.isPerson(provider, email, password))) return { email };
    return context.html(consentPage(name, 'Wrong password'), 403);
  }
}

/** The inbox page. Its address is secret, and pages of other origins cannot read it. */
export function mailRoutes(accounts: Accounts, secret: string) {
  return new Hono().get(`/${secret}`, (context) => context.html(mailsPage(accounts.mails.all)));
}

/**
 * Undefined without a bearer token, which authenticate treats as not signed in. The scheme may be
 * in upper or lower case.
 */
export const tokenOf = (context: Context) =>
  /^Bearer (.+)$/i.exec(context.req.header('Authorization') ?? '')?.[1];

async function bodyOf(context: Context) {
  const body: unknown = await context.req.json().catch(() => {
    throw new Refusal(400, 'bad_json', 'Could not parse request body as JSON');
  });
  return recordOf(body);
}

function need(body: Record<string, unknown>, name: string) {
  const value = textOf(body[name]);
  // An empty text counts as missing too.
  if (!value) throw new Refusal(400, 'validation_failed', `${name} is required`);
  return value;
}

/**
 * Takes a JSON body or the query parameters. Without a method the challenge counts as plain, which
 * is also the default in PKCE.
 */
function challengeOf(body: Record<string, unknown>): Challenge | null {
  const value = textOf(body.code_challenge);
  return value ? { value, method: textOf(body.code_challenge_method) ?? 'plain' } : null;
}

/**
 * Compares with the literal names, which narrows the type. A new entry in IDENTITY_PROVIDERS has
 * to be added here too.
 */
function providerOf(name: string | undefined) {
  if (name === 'apple' || name === 'google') return name;
  throw new Refusal(400, 'validation_failed', 'Unsupported provider: provider is not enabled');
}
