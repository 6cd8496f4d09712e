import { RealtimeClient, type RealtimeClientOptions } from '@supabase/supabase-js';
import type { Http, OpenSocket } from '#platform/platform.ts';
import { ignoreExpectedFailure } from '../services/failure.ts';

const [CONNECTING, OPEN, CLOSED] = [0, 1, 3];
const ABNORMAL_CLOSE = 1006;

export interface RealtimeSocketOptions {
  http: Pick<Http, 'openSocket'>;
  accountsUrl: string;
  apiKey: string;
  accessToken: () => string | null;
}

/**
 * Creates the hosted service's client on a socket of the host, because the page opens no connections itself.
 */
export function createRealtimeClient({ http, accountsUrl, apiKey, accessToken }: RealtimeSocketOptions) {
  /** The part of the WebSocket interface that the client uses. */
  class HostSocket {
    readyState = CONNECTING;
    onopen?: () => void;
    onmessage?: (event: { data: unknown }) => void;
    onclose?: (event: { code: number }) => void;
    #socket?: OpenSocket;

    constructor(address: string) {
      void this.#open(address);
    }

    send(data: string) {
      this.#socket?.send(data);
    }

    close() {
      this.#socket?.close();
      this.#onClosed(1000);
    }

    async #open(address: string) {
      const socket = await http
        .openSocket({ address }, (event) => {
          if (event.kind === 'closed') this.#onClosed(event.code);
          else if (typeof event.data === 'string') this.onmessage?.({ data: event.data });
        })
        .catch(ignoreExpectedFailure);
      if (!socket) return this.#onClosed(ABNORMAL_CLOSE);
      if (this.readyState === CLOSED) return socket.close();
      this.#socket = socket;
      this.readyState = OPEN;
      this.onopen?.();
    }

    #onClosed(code: number) {
      if (this.readyState === CLOSED) return;
      this.readyState = CLOSED;
      this.onclose?.({ code });
    }
  }

  return new RealtimeClient(`${accountsUrl.replace(/^http/, 'ws').replace(/\/+$/, '')}/realtime/v1`, {
    params: { apikey: apiKey },
    accessToken: async () => accessToken(),
    transport: HostSocket as unknown as NonNullable<RealtimeClientOptions['transport']>,
  });
}
