import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { checkSuccess, readEnvelope } from '#core/net/response_envelope.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';

export type PushAlert = 'pushPlaylistAlerts' | 'pushContentAlerts' | 'pushMatchAlerts';
export type PushPreferences = Readonly<Record<PushAlert | 'notificationsEnabled', boolean>>;

const PATH = '/push/preferences';
const TIMEOUT_MS = 10_000;
const LANGUAGE_TIMEOUT_MS = 5000;
const DEFAULTS: PushPreferences = {
  notificationsEnabled: true,
  pushPlaylistAlerts: true,
  pushContentAlerts: true,
  pushMatchAlerts: true,
};

type Response = Awaited<ReturnType<BackendClient['get']>>;

/** Which alerts the backend sends to this account, and in which language. No operation rejects. */
export class PushPreferencesApi {
  constructor(
    private readonly http: Pick<BackendClient, 'get' | 'put'>,
    private readonly isSignedIn: () => boolean,
  ) {}

  /** Returns the defaults, everything on, when the backend cannot be read. */
  async getPreferences(): Promise<PushPreferences> {
    return (await this.#read(() => this.http.get(PATH, { timeoutMs: TIMEOUT_MS }))) ?? DEFAULTS;
  }

  /** Returns what the backend has stored, or undefined when the change failed. */
  updatePreferences(changes: Partial<Record<PushAlert, boolean>>) {
    return this.#read(() => this.http.put(PATH, changes, { timeoutMs: TIMEOUT_MS }));
  }

  /** A failure is not retried: the next change of language sends it again. */
  async syncLanguageToBackend(language: string) {
    if (!this.isSignedIn()) return;
    await this.http.put(PATH, { language }, { timeoutMs: LANGUAGE_TIMEOUT_MS }).catch(ignoreExpectedFailure);
  }

  async #read(send: () => Promise<Response>) {
    if (!this.isSignedIn()) return undefined;
    try {
      return readPreferences(await send());
    } catch (error) {
      ignoreExpectedFailure(error);
      return undefined;
    }
  }
}

function readPreferences(response: Response): PushPreferences {
  checkSuccess(response);
  const body = readEnvelope(response);
  const data = body.data ?? body;
  if (body.success === false || typeof data !== 'object' || Object.keys(body).length === 0)
    throw new Failure('format');
  const flag = (name: keyof PushPreferences) => {
    const value = (data as Api.Unread<Api.PushPreferences>)[name] ?? true;
    if (typeof value !== 'boolean') throw new Failure('format');
    return value;
  };
  return {
    notificationsEnabled: flag('notificationsEnabled'),
    pushPlaylistAlerts: flag('pushPlaylistAlerts'),
    pushContentAlerts: flag('pushContentAlerts'),
    pushMatchAlerts: flag('pushMatchAlerts'),
  };
}
