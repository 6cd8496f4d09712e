import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

const HOUR = 3600;

/**
 * A provider with channels "Home 1", "Home 2"…, assigned to the categories in turn.
 * It records guide requests.
 */
export class GuideProvider {
  /** The channels whose programmes were requested, in order. */
  requestedChannels: number[] = [];
  /** Programme responses are delayed until this resolves. */
  gate: Promise<unknown> = Promise.resolve();
  /** When true, the login still works but every other request fails. */
  isDown = false;
  readonly #server = createServer(async ({ url = '' }, response) => {
    const query = new URL(url, this.address).searchParams;
    const action = query.get('action');
    const answer = await this.#answer(action, Number(query.get('stream_id')));
    response.writeHead(this.isDown && action ? 503 : 200, { 'content-type': 'application/json' });
    response.end(JSON.stringify(answer));
  });

  private constructor(
    readonly name: string,
    readonly channels: number,
    readonly categories: readonly string[],
  ) {}

  static async start(name: string, channels: number, categories = ['Sport', 'News']) {
    const provider = new GuideProvider(name, channels, categories);
    await once(provider.#server.listen(0, '127.0.0.1'), 'listening');
    return provider;
  }

  get address() {
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`;
  }

  /** The body of a request that adds this provider as a playlist. */
  get playlist() {
    return { name: this.name, type: 'XTREAM', url: this.address, username: 'ada', password: 'ada' };
  }

  close() {
    this.#server.closeAllConnections();
    this.#server.close();
  }

  async #answer(action: string | null, channel: number) {
    switch (action) {
      case null:
        return {
          user_info: { auth: 1, status: 'Active', username: 'ada', password: 'ada', max_connections: '2' },
          server_info: { timezone: 'UTC', server_protocol: 'http' },
        };
      case 'get_live_categories':
        return this.categories.map((name, i) => ({ category_id: `${i + 1}`, category_name: name }));
      case 'get_live_streams':
        return Array.from({ length: this.channels }, (_, i) => ({
          num: i + 1,
          name: `${this.name} ${i + 1}`,
          stream_type: 'live',
          stream_id: i + 1,
          category_id: `${(i % this.categories.length) + 1}`,
          epg_channel_id: `${i + 1}`,
        }));
      case 'get_short_epg':
        this.requestedChannels.push(channel);
        await this.gate;
        return { epg_listings: this.#programmes(channel) };
      default:
        return [];
    }
  }

  /** Returns one programme that began half an hour ago, and the next one. */
  #programmes(channel: number) {
    const now = Math.floor(Date.now() / 1000);
    return ['show', 'film'].map((kind, i) => ({
      title: btoa(`${this.name} ${kind} of channel ${channel}`),
      description: '',
      start_timestamp: now + (i - 0.5) * HOUR,
      stop_timestamp: now + (i + 0.5) * HOUR,
    }));
  }
}
