import { randomInt } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import type { Accounts } from '../accounts/accounts.ts';
import { page } from '../accounts/pages.ts';
import { MINUTE_MS } from '../durations.ts';
import { textOf } from '../unknown.ts';
import { addressOf, originOf } from './calls.ts';
import { languageOf } from './monitoring/incident_texts.ts';
import { Refused } from './refused.ts';
import { answer, created, done, publicRoutes, routes } from './routes.ts';
import { TYPING_TEXTS } from './typing_texts.ts';

const CODE_SECONDS = 300;
const INPUT_MS = 15 * MINUTE_MS;
/** Unused ones. More push out the oldest of the same caller, so that nobody can keep others from pairing. */
const MOST_CODES_EACH = 20;
const MOST_CODES = 5000;
/** Longer than a television takes to ask again after it has waited in vain for an answer. */
const REPEATED_MS = 15_000;
/** Omits characters that look alike on a television across the room. */
const LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

interface Code {
  until: number;
  /** Whoever asked for the code. */
  owner: string | undefined;
}
interface Pairing extends Code {
  /** The account that a phone has chosen, and then the television's own session. */
  accountId: string | null;
  handedOut: { to: string | undefined; until: number; session: ReturnType<Accounts['startSession']> } | null;
}
interface Typing extends Code {
  owner: string;
  input: Record<string, string> | null;
}

/** Short-lived codes with which a phone signs a television in or types for it. */
export class TelevisionCodes {
  readonly #pairings = new Map<string, Pairing>();
  readonly #typings = new Map<string, Typing>();
  readonly #accounts: Accounts;

  constructor({ accounts }: { accounts: Accounts }) {
    this.#accounts = accounts;
  }

  /** What the television asks before anybody is signed in there. */
  publicRoutes() {
    return publicRoutes()
      .post('/tv/pair', (context) => {
        const until = Date.now() + CODE_SECONDS * 1000;
        const pairing = { until, owner: addressOf(context), accountId: null, handedOut: null };
        const code = addCode(this.#pairings, pairing, ({ accountId }) => !accountId);
        return answer(context, {
          code,
          qrData: `korvello://pair?code=${code}`,
          expiresIn: CODE_SECONDS,
        });
      })
      .get('/tv/pair/:code/status', async (context) => {
        const pairing = findCode(this.#pairings, context.req.param('code'));
        const remainingSeconds = Math.round((pairing.until - Date.now()) / 1000);
        const { accountId } = pairing;
        if (!accountId) return answer(context, { status: 'waiting', remainingSeconds });
        const address = addressOf(context);
        pairing.handedOut ??= {
          to: address,
          until: Date.now() + REPEATED_MS,
          session: this.#accounts.startSession(accountId),
        };
        // Everybody in the room can read the code, so only the same television gets its tokens again.
        const { to, until, session: started } = pairing.handedOut;
        if (to !== address || until < Date.now()) return answer(context, { status: 'expired' });
        const session = await started.catch((error) => {
          pairing.handedOut = null;
          throw error;
        });
        return answer(context, {
          status: 'validated',
          accessToken: session.access_token,
          refreshToken: session.refresh_token,
          email: session.user.email || null,
          remainingSeconds,
        });
      });
  }

  routes() {
    return routes()
      .post('/tv/pair/:code/validate', (context) => {
        const pairing = findCode(this.#pairings, context.req.param('code'));
        if (pairing.accountId) throw new Refused(409, 'This code was used already');
        pairing.accountId = context.var.household.accountId;
        return done(context);
      })
      .post('/tv/input', (context) => {
        const { accountId } = context.var.household;
        const typing = { until: Date.now() + INPUT_MS, owner: accountId, input: null };
        const code = addCode(this.#typings, typing, ({ input }) => !input);
        return created(context, { code, url: `${originOf(context)}/type/${code}` });
      })
      .get('/tv/input/:code', (context) => {
        const typing = findCode(this.#typings, context.req.param('code'));
        if (typing.owner !== context.var.household.accountId) throw new Refused(404, 'No such code');
        return answer(
          context,
          typing.input ? { status: 'ready', input: typing.input } : { status: 'waiting' },
        );
      });
  }

  /** The pages on which the phone types, under "/type". */
  pages() {
    const pageFor = (context: Context) => {
      const wanted = context.req.header('Accept-Language');
      const language = wanted?.startsWith('pt-BR') ? 'pt-BR' : languageOf(wanted);
      const show = (title: string, content: ReturnType<typeof html>) => page(title, content, language);
      return { show, texts: TYPING_TEXTS[language] };
    };
    return new Hono()
      .onError((error, context) => {
        if (!(error instanceof Refused)) throw error;
        const { show, texts } = pageFor(context);
        return context.html(show(texts.gone, html`<p>${texts.goneBody}</p>`), 404);
      })
      .get('/:code', (context) => {
        this.#openTyping(context.req.param('code'));
        const { show, texts } = pageFor(context);
        const form = html`<form method="post">
          <label>${texts.link} <textarea name="text" dir="ltr" rows="4" autofocus></textarea></label>
          <p>${texts.or}</p>
          <label>${texts.server} <input name="host" dir="ltr" /></label>
          <label>${texts.user} <input name="username" dir="ltr" autocapitalize="none" /></label>
          <label>${texts.password} <input name="password" dir="ltr" type="password" /></label>
          <button>${texts.send}</button>
        </form>`;
        return context.html(show(texts.title, form));
      })
      .post('/:code', async (context) => {
        const typing = this.#openTyping(context.req.param('code'));
        const form = await context.req.parseBody();
        const fields = ['text', 'host', 'username', 'password'].map((name) => [name, textOf(form[name])]);
        const typed = fields.filter(([, value]) => value?.trim());
        if (typed.length === 0) return context.redirect(context.req.path, 303);
        typing.input = Object.fromEntries(typed);
        const { show, texts } = pageFor(context);
        return context.html(show(texts.sent, html`<p>${texts.sentBody}</p>`));
      });
  }

  /** The television reads one input for each code, so a second one would be lost without a word. */
  #openTyping(code: string) {
    const typing = findCode(this.#typings, code);
    if (typing.input) throw new Refused(404, 'This code was used already');
    return typing;
  }
}

function addCode<Entry extends Code>(
  codes: Map<string, Entry>,
  entry: Entry,
  isUnused: (entry: Entry) => boolean,
) {
  for (const [code, { until }] of codes) if (until < Date.now()) codes.delete(code);
  const own = [...codes].filter(([, other]) => other.owner === entry.owner && isUnused(other));
  if (own.length >= MOST_CODES_EACH) codes.delete(own[0]![0]);
  if (codes.size >= MOST_CODES) codes.delete(codes.keys().next().value!);
  const letters = Array.from({ length: 8 }, () => LETTERS[randomInt(LETTERS.length)]).join('');
  const code = `${letters.slice(0, 4)}-${letters.slice(4)}`;
  codes.set(code, entry);
  return code;
}

function findCode<Entry extends Code>(codes: Map<string, Entry>, code: string) {
  const entry = codes.get(code);
  if (!entry || entry.until < Date.now()) throw new Refused(404, 'This code has expired');
  return entry;
}
