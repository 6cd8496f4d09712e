import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';

/** Sends every message back. A process of its own, like the host. */
const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
server.on('connection', (socket) =>
  socket.on('message', (data, isBinary) => socket.send(data, { binary: isBinary })),
);
server.on('listening', () => process.send?.((server.address() as AddressInfo).port));
