import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { SocketCalls } from '#platform/contract.ts';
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
        async socketOpen(id, { address, headers }) {
          try {
            const socket = new WebSocket(address, { headers, handshakeTimeout: HANDSHAKE_MS });
            sockets.set(id, socket);
            // Paused so that the page learns of the opening before the first message.
            socket.once('open', () => socket.pause());
            await once(socket, 'open');
            setImmediate(() => socket.resume());
            socket.on('message', (data: Buffer, isBinary) =>
              page.socketEvent(id, { kind: 'message', data: isBinary ? data : data.toString() }),
            );
            socket.on('close', (code) => {
              sockets.delete(id);
              if (!gone.aborted) page.socketEvent(id, { kind: 'closed', code });
            });
            // Later errors are reported by 'close'.
            socket.on('error', () => {});
          } catch (error) {
            sockets.delete(id);
            throw toFailure(error);
          }
        },
        socketSend: (id, data) => sockets.get(id)?.send(data),
        socketClose: (id) => sockets.get(id)?.close(1000),
      };
    },
  };
}
