import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { SocketCalls, SocketRequest } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { toFailure } from '../requests/request_failures.ts';

const HANDSHAKE_MS = 20_000;

/** WebSockets to other servers. They close with the page that opened them. */
export function createSockets(): Ability<SocketCalls> {
  return {
    connect({ page, gone }) {
      const sockets = new Map<number, WebSocket>();
      gone.addEventListener('abort', () => {
        for (const socket of sockets.values()) socket.terminate();
      });
      return {
        async socketOpen(id, question) {
          try {
            const socket = dial(question);
            sockets.set(id, socket);
            // Paused so that the page learns of the opening before the first message.
            socket.once('open', () => socket.pause());
            await once(socket, 'open');
            setImmediate(() => socket.resume());
            socket.on('message', (data: Buffer, isBinary) =>
              page.socketEvent(id, { kind: 'message', data: isBinary ? data : data.toString() }),
            );
            socket.on('close', (code, reason) => {
              sockets.delete(id);
              if (!gone.aborted) page.socketEvent(id, { kind: 'closed', code, reason: reason.toString() });
            });
            // Later errors are reported by 'close'.
            socket.on('error', () => {});
            return socket.protocol;
          } catch (error) {
            sockets.delete(id);
            throw toFailure(error);
          }
        },
        socketSend: (id, data) => sockets.get(id)?.send(data),
        socketClose(id, code, reason) {
          // Only these close codes may be sent. Any other that the page forwards becomes a normal close.
          const isAllowed = code === 1000 || (code !== undefined && code >= 3000 && code < 5000);
          sockets.get(id)?.close(isAllowed ? code : 1000, reason);
        },
      };
    },
  };
}

function dial({ address, protocols = [], headers = [] }: SocketRequest) {
  const grouped = new Map<string, { name: string; values: string[] }>();
  for (const [name, value] of headers) {
    const group = grouped.get(name.toLowerCase()) ?? { name, values: [] };
    group.values.push(value);
    grouped.set(name.toLowerCase(), group);
  }
  return new WebSocket(address, protocols, {
    headers: Object.fromEntries(
      [...grouped.values()].map(({ name, values }) => [name, values.length > 1 ? values : values[0]]),
    ),
    handshakeTimeout: HANDSHAKE_MS,
  });
}
