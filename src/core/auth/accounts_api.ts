import { AuthClient, type Session } from '@supabase/supabase-js';
import { Failure } from '#platform/contract.ts';
import type { Http, SecureStore } from '#platform/platform.ts';
import { askWhole, type WholeAnswer } from '../net/whole_answer.ts';

export type { Session };
export interface AccountsProject {
  readonly supabaseUrl: string;
  readonly supabaseAnonKey: string;
}
/** Where the library finds the session, and leaves new ones. */
export interface SessionKeeper {
  current(): Session | null;
  keep(session: Session): Promise<void>;
}

const VERIFIER_KEY = 'supabase.auth.token-code-verifier';
const PROBE_MS = 3000;
const REFRESH_MS = 30_000;
const SIGN_OUT_MS = 10_000;

/** The hosted accounts, as they are spoken to over the network. */
export class AccountsApi {
  /** Signs up and in, and changes users. New sessions reach the keeper before its calls resolve. */
  readonly client: InstanceType<typeof AuthClient>;
  readonly #http: Pick<Http, 'request'>;
  readonly #address: string;
  readonly #key: string;

  constructor(
    http: Pick<Http, 'request'>,
    { supabaseUrl, supabaseAnonKey }: AccountsProject,
    secrets: SecureStore,
    keeper: SessionKeeper,
  ) {
    this.#http = http;
    this.#address = `${supabaseUrl}/auth/v1`;
    this.#key = supabaseAnonKey;
    // It would tell other pages of its sessions under this name.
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
        // Without an end the library never renews it: it would ask again and again while the accounts are away.
        getItem: (key) => {
          if (key !== name) return secrets.read(VERIFIER_KEY);
          const session = keeper.current();
          return session && JSON.stringify({ ...session, expires_at: 0 });
        },
        setItem: (key, text) =>
          key === name ? keeper.keep(JSON.parse(text)) : secrets.write(VERIFIER_KEY, text),
        // Whether a session has ended is for the keeper to say.
        removeItem: async (key) => {
          if (key === `${name}-code-verifier`) await secrets.delete(VERIFIER_KEY);
        },
      },
    });
  }

  /** One attempt; a refresh token serves once. */
  refresh(refreshToken: string) {
    const body = JSON.stringify({ refresh_token: refreshToken });
    return this.#ask('POST', '/token?grant_type=refresh_token', REFRESH_MS, { body });
  }

  /** Whether they are in order, as far as they can tell. */
  isHealthy() {
    return this.#ask('GET', '/health', PROBE_MS).then(
      ({ status }) => status >= 200 && status < 300,
      () => false,
    );
  }

  /** Only this device: a television paired with the account stays signed in. */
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
