/*
 * Compares calls through the door, the WebSocket link to the host, with a bare WebSocket echo in a
 * separate process. Both sides are warmed up first, then small calls and a write of 10 MB are
 * timed. The door opens only after a cookie has been fetched from the host and the global
 * WebSocket replaced by one that sends it.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { WebSocket } from 'ws';
import { openDoor } from '#platform/open_door.ts';
import { PageEvents } from '#platform/page_events.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { report, timed } from './report.ts';

const TIMES = 2000;
const WARM_UP_TIMES = 500;
const BIG_BYTES = 10_000_000;

const host = await HostProcess.start();
const opened = await fetch(host.address);
/**
 * Keeps just the name and value; attributes such as the path do not belong in a request header.
 */
const cookie = opened.headers.getSetCookie()[0]!.split(';')[0]!;
/**
 * The standard WebSocket constructor takes no cookie header, while the one from ws does.
 */
class Connection extends WebSocket {
  constructor(address: string) {
    super(address, { headers: { cookie } });
  }
}
Object.assign(globalThis, { WebSocket: Connection });
const door = await openDoor(new PageEvents(), `${host.origin.replace('http', 'ws')}/door`);

const echo = fork(new URL('./echo.ts', import.meta.url));
const [port] = await once(echo, 'message');
/**
 * This is the class imported from ws, not the replaced global, so the echo connection carries no
 * cookie.
 */
const socket = new WebSocket(`ws://127.0.0.1:${port}`);
await once(socket, 'open');
/**
 * Takes the next message as the answer, so calls must not overlap on this socket.
 */
const sendBack = async (message: string | Uint8Array) => {
  socket.send(message);
  await once(socket, 'message');
};

const call = () => door.host.takeLinks();
const bare = () => sendBack('{"m":"takeLinks","a":[],"t":"q","i":"V1StGXR8_Z5jdHi6B-myT"}');
// The results of these runs are dropped; they only let the engine optimise both paths before the
// measuring.
await timed(WARM_UP_TIMES, call);
await timed(WARM_UP_TIMES, bare);
report({
  what: 'Call through the door',
  value: await timed(TIMES, call),
  unit: 'ms',
  yardstick: { what: 'bare WebSocket echo', value: await timed(TIMES, bare) },
});

const big = new Uint8Array(BIG_BYTES);
const write = () => door.host.fileWrite('temporary/big', big);
report({
  what: 'Writing a file of 10 MB through the door',
  value: await timed(9, write),
  unit: 'ms',
  yardstick: { what: 'bare WebSocket echo of 10 MB', value: await timed(9, () => sendBack(big)) },
});

socket.terminate();
echo.kill();
door.close();
await host.dispose();
