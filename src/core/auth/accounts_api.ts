import { AuthClient, type Session } from '@supabase/supabase-js';
import { Failure } from '#platform/contract.ts';
import type { Http, Secrets } from '#platform/platform.ts';
import { askWhole, type WholeAnswer } from '../net/whole_answer.ts';

export type { Session };
export interface AccountsProject {
  readonly supabaseUrl: string;
  readonly supabaseAnonKey: string;
}
/** Where the auth library reads the session and stores new ones. */
export interface SessionKeeper {
  current(): Session | null;
  keep(session: Session): Promise<void>;
}

const VERIFIER_KEY = 'supabase.auth.token-code-verifier';
const PROBE_MS = 3000;
const REFRESH_MS = 30_000;
const SIGN_OUT_MS = 10_000;

/** The network client of the accounts service. */
export class AccountsApi {
  /** Signs up and in, and changes users. New sessions reach the keeper before its calls resolve. */
  readonly client: InstanceType<typeof AuthClient>;
  readonly #http: Pick<Http, 'request'>;
  readonly #address: string;
  readonly #key: string;

  constructor(
    http: Pick<Http, 'request'>,
    { supabaseUrl, supabaseAnonKey }: AccountsProject,
    secrets: Secrets,
    keeper: SessionKeeper,
  ) {
    this.#http = http;
    this.#address = `${supabaseUrl}/auth/v1`;
    this.#key = supabaseAnonKey;
    // The library broadcasts its sessions to other tabs under this name, so it must be unique.
    const name = crypto.randomUUID();
    this.client = new AuthClient({
      url: this.#address,
      headers: { apikey: this.#key, Authorization: `Bearer ${this.#key}` },
      fetch: (address, options) => this.#fetch(String(address), options),
      flowType: 'pkce',
      storageKey: name,
      persistSession: true,
      skipAutoInitialize: true,
      autoRefreshToken: false,
      detectSessionInUrl: false,
      storage: {
        // The expiry is hidden so that the library never renews the token itself; it would retry
        // endlessly during an outage.
        getItem: (key) => {
          if (key !== name) return secrets.read(VERIFIER_KEY);
          const session = keeper.current();
          return session && JSON.stringify({ ...session, expires_at: 0 });
        },
        setItem: (key, text) =>
          key === name ? keeper.keep(JSON.parse(text)) : secrets.write(VERIFIER_KEY, text),
        // Only the keeper decides that a session has ended.
        removeItem: async (key) => {
          if (key === `${name}-code-verifier`) await secrets.delete(VERIFIER_KEY);
        },
      },
    });
  }

  /** Makes a single attempt, because a refresh token works only once. */
  refresh(refreshToken: string) {
    const body = JSON.stringify({ refresh_token: refreshToken });
    return this.#ask('POST', '/token?grant_type=refresh_token', REFRESH_MS, { body });
  }

  /** Whether the service reports itself healthy. */
  isHealthy() {
    return this.#ask('GET', '/health', PROBE_MS).then(
      ({ status }) => status >= 200 && status < 300,
      () => false,
    );
  }

  /** Signs out this device only; a paired television stays signed in. */
  signOut(token: string) {
    const headers: [string, string][] = [['Authorization', `Bearer ${token}`]];
    return this.#ask('POST', '/logout?scope=local', SIGN_OUT_MS, { headers });
  }

  dispose() {
    void this.client.dispose();
  }

  #ask(
    method: 'GET' | 'POST',
    path: string,
    timeoutMs: number,
    { headers = [], body = null }: { headers?: [string, string][]; body?: string | null } = {},
  ): Promise<WholeAnswer> {
    const all: [string, string][] = [
      ['apikey', this.#key],
      ['Content-Type', 'application/json'],
      ['X-Supabase-Api-Version', '2024-01-01'],
      ...headers,
    ];
    return askWhole(this.#http, { address: this.#address + path, method, headers: all, body }, { timeoutMs });
  }

  async #fetch(address: string, { method, headers, body }: RequestInit = {}) {
    const question = {
      address,
      method: (method ?? 'GET') as 'GET' | 'POST' | 'PUT' | 'DELETE',
      headers: [...new Headers(headers)] as [string, string][],
      body: (body ?? null) as string | null,
    };
    try {
      const answer = await askWhole(this.#http, question, { timeoutMs: REFRESH_MS });
      const isBare = answer.status === 204 || answer.status === 304;
      return new Response(isBare ? null : answer.text, { status: answer.status, headers: answer.headers });
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      // The library writes thrown errors to the console; this status means the same to it.
      return new Response(JSON.stringify({ message: error.message }), { status: 503 });
    }
  }
}
