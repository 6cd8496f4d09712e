import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type * as Api from '#api/index.ts';

export const PUSH_PATH = '/push/socket';
const KEPT_MESSAGES = 10;

interface PushMessage {
  notification: { title: string; body: string };
  data: Api.PushedData;
}

/** Takes the place of a hosted push service: delivers a message to whoever has connected with its token. */
export class PushRelay {
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 1024 });
  readonly #tokens = new WeakMap<WebSocket, string>();
  /** By token, for devices that are not connected right now. */
  readonly #waiting = new Map<string, string[]>();

  /** The token comes in a header, which a web page cannot set on a socket. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
    if (!token) return void socket.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n');
    this.#server.handleUpgrade(request, socket, head, (opened) => {
      // The close event follows, and the device connects again.
      opened.on('error', () => {});
      this.#tokens.set(opened, token);
      for (const text of this.#waiting.get(token) ?? []) opened.send(text);
      this.#waiting.delete(token);
    });
  }

  send(token: string, message: PushMessage) {
    const text = JSON.stringify(message);
    const sockets = [...this.#server.clients].filter((socket) => this.#tokens.get(socket) === token);
    for (const socket of sockets) socket.send(text);
    if (sockets.length === 0)
      this.#waiting.set(token, [...(this.#waiting.get(token) ?? []), text].slice(-KEPT_MESSAGES));
  }

  close() {
    for (const socket of this.#server.clients) socket.terminate();
  }
}
