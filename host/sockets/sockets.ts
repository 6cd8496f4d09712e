import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { SocketCalls } from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { toFailure } from '../requests/request_failures.ts';

/** WebSockets to other servers, one page's closed with the page. */
export function createSockets(): Ability<SocketCalls> {
  return {
    connect({ page, gone }) {
      const sockets = new Map<number, WebSocket>();
      gone.addEventListener('abort', () => {
        for (const socket of sockets.values()) socket.terminate();
      });
      return {
        async socketOpen(id, { address, protocols = [], headers = [] }) {
          const socket = new WebSocket(address, protocols, { headers: Object.fromEntries(headers) });
          sockets.set(id, socket);
          socket.on('message', (data: Buffer, isBinary) =>
            page.socketEvent(id, { kind: 'message', data: isBinary ? data : data.toString() }),
          );
          socket.on('close', (code, reason) => {
            if (sockets.delete(id)) page.socketEvent(id, { kind: 'closed', code, reason: reason.toString() });
          });
          try {
            await once(socket, 'open');
            // What breaks later is told by 'close'.
            socket.on('error', () => {});
            return socket.protocol;
          } catch (error) {
            sockets.delete(id);
            throw toFailure(error);
          }
        },
        socketSend: (id, data) => sockets.get(id)?.send(data),
        socketClose: (id, code, reason) => sockets.get(id)?.close(code, reason),
      };
    },
  };
}
