import { portalRefusal } from '#text/row_values.ts';
import { recordOf, textOf } from '../../unknown.ts';
import { askJson } from './ask.ts';
import { REFUSED, type Source, type SourceAddress, type SourceState, UNREACHABLE } from './source.ts';

const TIMEOUT_MS = 12_000;
const PATHS = ['/portal.php', '/server/load.php', '/stalker_portal/server/load.php'];
const SET_TOP_BOX =
  'Mozilla/5.0 (QtEmbedded; U; Linux; C) AppleWebKit/533.3 (KHTML, like Gecko) MAG200 stbapp ver: 2 rev: 250 Safari/533.3';

export class MacPortal implements Source {
  readonly #address: string;
  readonly #headers: Record<string, string>;
  readonly #signal: AbortSignal | undefined;
  #endpoint: string | null = null;

  constructor({ url, macAddress = '' }: Omit<SourceAddress, 'type'>, signal?: AbortSignal) {
    this.#address = url;
    this.#signal = signal;
    this.#headers = {
      'User-Agent': SET_TOP_BOX,
      'X-User-Agent': 'Model: MAG250; Link: WiFi',
      Cookie: `mac=${encodeURIComponent(macAddress)}; stb_lang=en; timezone=UTC`,
    };
  }

  async check(): Promise<SourceState> {
    if (!(await this.#open())) return UNREACHABLE;
    // A portal that refuses the box may also answer with a line of text.
    const profile = await this.#ask('type=stb&action=get_profile&stb_type=MAG250');
    if (profile !== undefined && portalRefusal(recordOf(profile)) === null) return { status: 'ONLINE' };
    return REFUSED;
  }

  async count() {
    if (!(await this.#open())) return {};
    const count = async (type: string, group: string) => {
      const page = recordOf(await this.#ask(`type=${type}&action=get_ordered_list&${group}=*&p=1`));
      const count = Number(page.total_items);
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

  /** Tries the usual endpoints and uses the first that issues a token. */
  async #open() {
    const root = this.#address.replace(/\/c(\/index\.html)?\/?$/, '').replace(/\/+$/, '');
    const places = PATHS.map((path) => root + path);
    for (const place of root.endsWith('.php') ? [root] : places) {
      this.#endpoint = place;
      const token = textOf(recordOf(await this.#ask('type=stb&action=handshake&token=')).token);
      if (!token) continue;
      this.#headers.Authorization = `Bearer ${token}`;
      return true;
    }
    return false;
  }

  async #ask(query: string) {
    const address = `${this.#endpoint}?${query}&JsHttpRequest=1-xml`;
    const options = { timeoutMs: TIMEOUT_MS, headers: this.#headers, signal: this.#signal };
    return recordOf(await askJson(address, options)).js;
  }
}
