import { text } from 'node:stream/consumers';
import { streamLogin } from '#text/stream_login.ts';
import type { HttpRequests } from '../requests/requests.ts';

const ANSWER_MS = 10_000;
const ANSWER_BYTES = 2 ** 18;
/** An account may go on telling of a viewer that it does not have. */
const DOUBTED_AFTER_SECONDS = 1800;

/** Where a server tells of the account with which a film is read, or null. */
export function accountAddress(film: string) {
  const login = streamLogin(film);
  if (!login) return null;
  const { url, username, password } = login;
  return `${url}/player_api.php?${new URLSearchParams({ username, password })}`;
}

export interface AccountLimitOptions {
  /** Of the account, not of the film. */
  address: string | null;
  userAgent: string;
  requests: HttpRequests;
  /** Accounts that have told of viewers whom they do not have. */
  wrong: Set<string>;
  secondMs: number;
}

/** Whether other devices hold all connections of an account. The question itself takes none. */
export class AccountLimit {
  #fullSince: number | null = null;

  constructor(private readonly options: AccountLimitOptions) {}

  /** Silence and everything else that tells of no limit count as free. So does a limit that is reached for too long. */
  async isReached(signal: AbortSignal) {
    const { address, wrong, secondMs } = this.options;
    if (!address || wrong.has(address)) return false;
    const isTold = await this.#ask(address, signal).catch(() => false);
    if (!isTold) this.#fullSince = null;
    else this.#fullSince ??= performance.now();
    return isTold && !this.#isDoubted(secondMs);
  }

  /** Somebody does watch, or the provider has refused or ended a stream: the account may have been right. */
  confirm() {
    this.#fullSince = null;
  }

  /** A download has run although the limit was reached. */
  disprove() {
    const { address, wrong, secondMs } = this.options;
    if (address && this.#isDoubted(secondMs)) wrong.add(address);
  }

  #isDoubted(secondMs: number) {
    return (
      this.#fullSince !== null && performance.now() - this.#fullSince >= DOUBTED_AFTER_SECONDS * secondMs
    );
  }

  async #ask(address: string, signal: AbortSignal) {
    const { requests, userAgent } = this.options;
    const headers: [string, string][] = [['User-Agent', userAgent]];
    const limits = { headMs: ANSWER_MS, bodyMs: ANSWER_MS, maxBytes: ANSWER_BYTES };
    const { body } = await requests.ask({ address, headers, ...limits }, signal);
    const { active_cons: active, max_connections: most } = JSON.parse(await text(body)).user_info;
    return Number(most) > 0 && Number(active) >= Number(most);
  }
}
