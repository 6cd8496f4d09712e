import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { parseJson } from '#core/parse_json.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';

export type FlagMap = Readonly<Record<string, boolean>>;

const CACHE_KEY = 'feature_flags_cache';
const ANSWER_MS = 5000;
const log = createLog('FeatureFlags');

/** Feature flags that the backend sets for this user. */
export class FeatureFlags {
  constructor(
    private readonly http: Pick<BackendClient, 'get'>,
    private readonly preferences: Preferences,
    private readonly isSignedIn: () => boolean,
  ) {}

  /** Falls back to the last known flags when the backend is unreachable. Never throws. */
  async fetchFeatureFlags(): Promise<FlagMap> {
    if (!this.isSignedIn()) return this.#readCache();
    try {
      const { flags } = readMembers(await this.http.get('/feature-flags', { timeoutMs: ANSWER_MS }));
      if (!flags || typeof flags !== 'object') return this.#readCache();
      const read = readFlags(flags);
      void this.preferences.set(CACHE_KEY, JSON.stringify(read)).catch(ignoreExpectedFailure);
      return read;
    } catch (error) {
      log('using cache:', toFailure(error).message);
      return this.#readCache();
    }
  }

  #readCache() {
    return readFlags(parseJson(this.preferences.getText(CACHE_KEY)));
  }
}

const readFlags = (flags: unknown): FlagMap =>
  Object.fromEntries(Object.entries(flags ?? {}).map(([name, value]) => [name, value === true]));
