import type * as Api from '#api/index.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { checkSuccess } from '#core/net/response_envelope.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, objectsOf, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { Turns } from '#core/turns.ts';
import type { Preferences } from '#platform/platform.ts';
import { BUILT_IN_COUNTRIES } from './built_in_countries.ts';

export interface CountryItem {
  /** Two upper-case letters. */
  readonly code: string;
  readonly name: string;
  readonly flagUrl: string | null;
}

export interface TvCountryOptions {
  http: Pick<BackendClient, 'get' | 'put'>;
  preferences: Preferences;
  isSignedIn: () => boolean;
  /** Base address of the built-in countries' flags, such as "fr.png". */
  flagsUrl: string;
}

export const DEFAULT_TV_COUNTRY = 'FR';
const COUNTRY_PATH = '/preferences/tv-country';
const COUNTRY_KEY = 'user_tv_country';
/** Set while the backend has not received the stored country. */
const UNSENT_KEY = 'user_tv_country_unsent';
const LIST_KEY = 'countries_cache_v3';
const LIST_LANGUAGE_KEY = 'countries_cache_language';
const ANSWER_MS = 6000;
const log = createLog('TvCountry');

/** Loads and saves the account's country and the list of countries, with a cached copy on the device. */
export class TvCountryService {
  /** Serialises requests, so that a read or a write never overtakes an earlier write. */
  readonly #turns = new Turns();

  constructor(private readonly options: TvCountryOptions) {}

  get storedTvCountry() {
    return this.options.preferences.getText(COUNTRY_KEY) ?? DEFAULT_TV_COUNTRY;
  }

  /**
   * Falls back to the last known country when the backend is unreachable. Never throws;
   * stores nothing once aborted.
   */
  async fetchTvCountry(signal: AbortSignal) {
    const { http, preferences } = this.options;
    const body = await this.#inTurn(signal, async () => {
      // Otherwise the backend's older country would undo the viewer's choice.
      if (preferences.getFlag(UNSENT_KEY)) await this.#send(this.storedTvCountry);
      const answer = await http.get(COUNTRY_PATH, { timeoutMs: ANSWER_MS, signal });
      checkSuccess(answer);
      return answer.json();
    });
    if (signal.aborted || !isObject(body)) return this.storedTvCountry;
    const { tvCountryCode }: Api.Unread<Api.TvCountry> = body;
    const code = textOf(tvCountryCode) || DEFAULT_TV_COUNTRY;
    void preferences.set(COUNTRY_KEY, code).catch(ignoreExpectedFailure);
    return code;
  }

  /**
   * Throws only if the device cannot store the country. It applies locally even if the backend refuses it.
   */
  async saveTvCountry(countryCode: string, signal: AbortSignal) {
    const { preferences, isSignedIn } = this.options;
    // Korvello may end before the request's turn comes. A guest's choice must not replace the country of an account.
    if (isSignedIn()) void preferences.set(UNSENT_KEY, true).catch(ignoreExpectedFailure);
    const stored = preferences.set(COUNTRY_KEY, countryCode);
    const sent = this.#inTurn(signal, async () => {
      await stored;
      if (!signal.aborted) await this.#send(countryCode);
    });
    await Promise.all([stored, sent]);
  }

  /** Called at sign-out, so that the choice is not sent as the next user's. */
  forgetUnsentCountry() {
    void this.options.preferences.remove(UNSENT_KEY).catch(ignoreExpectedFailure);
  }

  /** Never throws and never returns an empty list. The names are in the application's language. */
  async fetchCountries(language: string): Promise<readonly CountryItem[]> {
    const { http, preferences, flagsUrl } = this.options;
    const stored = readCountries(parseJson(preferences.getText(LIST_KEY)));
    if (stored.length > 0 && preferences.getText(LIST_LANGUAGE_KEY) === language) return stored;
    const countries = await orNull(async () => {
      const answer = await http.get('/preferences/countries', {
        withoutToken: true,
        timeoutMs: ANSWER_MS,
      });
      checkSuccess(answer);
      return readCountries(answer.json());
    });
    if (countries?.length) {
      void preferences.set(LIST_KEY, JSON.stringify(countries)).catch(ignoreExpectedFailure);
      void preferences.set(LIST_LANGUAGE_KEY, language).catch(ignoreExpectedFailure);
      return countries;
    }
    if (stored.length > 0) return stored;
    return Object.entries(BUILT_IN_COUNTRIES).map(([code, name]) => ({
      code,
      name,
      flagUrl: `${flagsUrl}/${code.toLowerCase()}.png`,
    }));
  }

  async #send(countryCode: string) {
    const { http, preferences } = this.options;
    void preferences.set(UNSENT_KEY, true).catch(ignoreExpectedFailure);
    checkSuccess(await http.put(COUNTRY_PATH, { countryCode }, { timeoutMs: ANSWER_MS }));
    await preferences.remove(UNSENT_KEY);
  }

  /**
   * Queues a request. One that is still queued at sign-out is dropped, so that it is
   * not sent as the next user.
   */
  #inTurn<Result>(signal: AbortSignal, call: () => Promise<Result>) {
    return this.#turns.take(COUNTRY_PATH, async () =>
      signal.aborted || !this.options.isSignedIn() ? null : orNull(call),
    );
  }
}

const readCountries = (list: unknown): CountryItem[] =>
  objectsOf(list).flatMap((row: Api.Unread<Api.Country>) => {
    const code = textOf(row.code);
    return code ? [{ code, name: textOf(row.name) || code, flagUrl: textOf(row.flagUrl) }] : [];
  });

const orNull = <Result>(call: () => Promise<Result>) =>
  call().catch((error) => {
    log('without the backend:', toFailure(error).message);
    return null;
  });
