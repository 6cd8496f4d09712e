/*
 * Asks a set-top box portal whether it accepts a MAC address and how many entries its lists have.
 * `check` and `count` both start with `#open`, which finds a working endpoint and stores it with
 * its token; the `#ask` calls after it rely on both. Failed requests come back as values and do
 * not throw.
 */
import { placesAfterMove, portalPlaces } from '#text/portal_places.ts';
import { type NoAnswer, readPortalAnswer } from '#text/provider_answer.ts';
import { portalRefusal, WANTS_LOGIN } from '#text/row_values.ts';
import { recordOf, textOf } from '../../unknown.ts';
import { askWhole } from './ask.ts';
import {
  NO_LIST,
  type ProviderAddress,
  type ProviderClient,
  type ProviderState,
  REFUSED,
  UNREACHABLE,
} from './provider_client.ts';

const TIMEOUT_MS = 12_000;
const UNUSABLE: NoAnswer = { kind: 'unusable' };
/**
 * Redirects can add places without end, so this bounds the search.
 */
const MOST_PLACES = 16;
const SET_TOP_BOX =
  'Mozilla/5.0 (QtEmbedded; U; Linux; C) AppleWebKit/533.3 (KHTML, like Gecko) MAG200 stbapp ver: 2 rev: 250 Safari/533.3';

export class MacPortal implements ProviderClient {
  readonly #address: string;
  readonly #headers: Record<string, string>;
  #endpoint: string | null = null;
  /** Whether the server has answered at all, if only with web pages. */
  #hasAnswered = false;
  /** The address of the latest answer, after redirects. */
  #answeredAt: string | null = null;

  /**
   * The colons of the address are escaped for the cookie: "00:1A" becomes "00%3A1A".
   */
  constructor({ url, macAddress = '' }: Omit<ProviderAddress, 'type'>) {
    this.#address = url;
    this.#headers = {
      'User-Agent': SET_TOP_BOX,
      'X-User-Agent': 'Model: MAG250; Link: WiFi',
      Cookie: `mac=${encodeURIComponent(macAddress)}; stb_lang=en; timezone=UTC`,
    };
  }

  async check(): Promise<ProviderState> {
    const failure = await this.#open();
    if (failure?.kind === 'refused') return REFUSED;
    if (failure) return this.#hasAnswered ? NO_LIST : UNREACHABLE;
    const profile = await this.#ask('type=stb&action=get_profile&stb_type=MAG250');
    if (profile.kind !== 'ok') return REFUSED;
    const refusal = portalRefusal(recordOf(profile.js));
    // A portal that wants a login as well still counts as online.
    return refusal === null || refusal === WANTS_LOGIN ? { status: 'ONLINE' } : REFUSED;
  }

  async count() {
    if (await this.#open()) return {};
    const count = async (type: string, group: string) => {
      const answer = await this.#ask(`type=${type}&action=get_ordered_list&${group}=*&p=1`);
      const page = recordOf(answer.kind === 'ok' && answer.js);
      const count = Number(page.total_items);
      // A total that is 0 or missing gives way to the number of rows on the first page, if there
      // are any. With neither, NaN remains and is dropped below.
      return count || !Array.isArray(page.data) ? count : page.data.length;
    };
    const [channelCount, movieCount, seriesCount] = await Promise.all([
      count('itv', 'genre'),
      count('vod', 'category'),
      count('series', 'category'),
    ]);
    const counts = { channelCount, movieCount, seriesCount };
    return Object.fromEntries(Object.entries(counts).filter(([, number]) => !Number.isNaN(number)));
  }

  /** Tries the usual endpoints and uses the first that issues a token. Returns why none does. */
  async #open(): Promise<NoAnswer | undefined> {
    let failure: NoAnswer = UNUSABLE;
    const waiting = portalPlaces(this.#address);
    const tried = new Set<string>();
    for (let place = waiting.shift(); place && tried.size < MOST_PLACES; place = waiting.shift()) {
      if (tried.has(place)) continue;
      tried.add(place);
      this.#endpoint = place;
      const answer = await this.#ask('type=stb&action=handshake&token=');
      // Has to come before the next `#ask`, which resets `#answeredAt`.
      const { places, isOtherHost } = placesAfterMove(place, this.#answeredAt ?? place);
      // Places learned from a redirect go ahead of the remaining guesses.
      waiting.unshift(...places);
      if (isOtherHost) continue;
      const token = answer.kind === 'ok' && textOf(recordOf(answer.js).token);
      // A refusal is kept even if later places send only web pages, so that `check` can report it.
      if (answer.kind === 'refused') failure = answer;
      if (!token) continue;
      this.#headers.Authorization = `Bearer ${token}`;
      return undefined;
    }
    return failure;
  }

  async #ask(query: string): Promise<ReturnType<typeof readPortalAnswer>> {
    const address = `${this.#endpoint}?${query}&JsHttpRequest=1-xml`;
    const options = { timeoutMs: TIMEOUT_MS, headers: this.#headers };
    // Otherwise a failed request would leave the previous address, and `#open` would see a move
    // that never happened.
    this.#answeredAt = null;
    try {
      const answer = await askWhole(address, options);
      this.#answeredAt = answer.address;
      // A 404 shows that a server is there, while a 503 or 429 does not. Once true, it stays so.
      this.#hasAnswered ||= answer.status < 500 && answer.status !== 429;
      return readPortalAnswer(answer);
    } catch {
      return UNUSABLE; // no answer at all is of as little use as a web page
    }
  }
}
