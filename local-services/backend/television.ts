import { randomInt } from 'node:crypto';
import { Hono } from 'hono';
import { html } from 'hono/html';
import { page } from '../accounts/pages.ts';
import { textOf } from '../unknown.ts';
import { answer, originOf, Refused, type SignedIn } from './calls.ts';
import type { BackendParts } from './index.ts';

const CODE_SECONDS = 300;
const INPUT_MS = 15 * 60_000;
const MOST_CODES = 200;
/** Omits characters that look alike on a television across the room. */
const LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

interface Pairing {
  until: number;
  state: 'waiting' | 'validated' | 'used';
  accountId: string;
}
interface Typing {
  until: number;
  accountId: string;
  input: Record<string, string> | null;
}

/** Short-lived codes with which a phone signs a television in or types for it. */
export class TelevisionCodes {
  readonly #pairings = new Map<string, Pairing>();
  readonly #typings = new Map<string, Typing>();
  readonly #accounts: BackendParts['accounts'];

  constructor({ accounts }: Pick<BackendParts, 'accounts'>) {
    this.#accounts = accounts;
  }

  /** What the television asks before anybody is signed in there. */
  publicRoutes() {
    return new Hono()
      .post('/tv/pair', (context) => {
        const until = Date.now() + CODE_SECONDS * 1000;
        const code = addCode(this.#pairings, { until, state: 'waiting', accountId: '' });
        return answer(context, {
          code,
          qrData: `korvello://pair?code=${code}`,
          expiresIn: CODE_SECONDS,
        });
      })
      .get('/tv/pair/:code/status', async (context) => {
        const pairing = findCode(this.#pairings, context.req.param('code'));
        const remainingSeconds = Math.round((pairing.until - Date.now()) / 1000);
        if (pairing.state === 'waiting') return answer(context, { status: 'waiting', remainingSeconds });
        // Everybody in the room can read the code, so its tokens are handed out once.
        if (pairing.state === 'used') return answer(context, { status: 'expired' });
        pairing.state = 'used';
        const session = await this.#accounts.startSession(pairing.accountId);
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
    return new Hono<SignedIn>()
      .post('/tv/pair/:code/validate', (context) => {
        const pairing = findCode(this.#pairings, context.req.param('code'));
        if (pairing.state !== 'waiting') throw new Refused(409, 'This code was used already');
        pairing.state = 'validated';
        pairing.accountId = context.var.household.accountId;
        return answer(context);
      })
      .post('/tv/input', (context) => {
        const { accountId } = context.var.household;
        const code = addCode(this.#typings, { until: Date.now() + INPUT_MS, accountId, input: null });
        return answer(context, { code, url: `${originOf(context)}/type/${code}` }, 201);
      })
      .get('/tv/input/:code', (context) => {
        const typing = findCode(this.#typings, context.req.param('code'));
        if (typing.accountId !== context.var.household.accountId) throw new Refused(404, 'No such code');
        return answer(
          context,
          typing.input ? { status: 'ready', input: typing.input } : { status: 'waiting' },
        );
      });
  }

  /** The pages on which the phone types, under "/type". */
  pages() {
    return new Hono()
      .onError((error, context) => {
        if (!(error instanceof Refused)) throw error;
        return context.html(page('Gone', html`<p>The television shows a new code.</p>`), 404);
      })
      .get('/:code', (context) => {
        this.#openTyping(context.req.param('code'));
        const form = html`<form method="post">
          <label>Playlist address <input name="text" autofocus /></label>
          <p>or</p>
          <label>Server <input name="host" /></label>
          <label>User name <input name="username" autocapitalize="none" /></label>
          <label>Password <input name="password" type="password" /></label>
          <button>Send to the television</button>
        </form>`;
        return context.html(page('Add a playlist', form));
      })
      .post('/:code', async (context) => {
        const typing = this.#openTyping(context.req.param('code'));
        const form = await context.req.parseBody();
        const fields = ['text', 'host', 'username', 'password'].map((name) => [name, textOf(form[name])]);
        typing.input = Object.fromEntries(fields.filter(([, value]) => value?.trim()));
        return context.html(page('Sent', html`<p>The television goes on from here.</p>`));
      });
  }

  /** The television reads one input for each code, so a second one would be lost without a word. */
  #openTyping(code: string) {
    const typing = findCode(this.#typings, code);
    if (typing.input) throw new Refused(404, 'This code was used already');
    return typing;
  }
}

function addCode<Entry extends { until: number }>(codes: Map<string, Entry>, entry: Entry) {
  for (const [code, { until }] of codes) if (until < Date.now()) codes.delete(code);
  if (codes.size >= MOST_CODES) throw new Refused(429, 'Too many codes', { code: 'RATE_LIMITED' });
  const letters = Array.from({ length: 8 }, () => LETTERS[randomInt(LETTERS.length)]).join('');
  const code = `${letters.slice(0, 4)}-${letters.slice(4)}`;
  codes.set(code, entry);
  return code;
}

function findCode<Entry extends { until: number }>(codes: Map<string, Entry>, code: string) {
  const entry = codes.get(code);
  if (!entry || entry.until < Date.now()) throw new Refused(404, 'This code has expired');
  return entry;
}
