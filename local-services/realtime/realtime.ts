/*
 * Accepts WebSocket connections on an HTTP server and routes row changes and broadcasts to the
 * channels of the account concerned. An upgrade that passes the checks goes to `#serve`, which
 * handles joins, leaves, new tokens, heartbeats and broadcasts for that socket. Joining adds a
 * channel to the set shared by all sockets, from which `publish` and `#passOn` pick their
 * recipients. A device therefore receives only after it has joined, and nothing is kept for one
 * that joins later.
 */
import { randomUUID } from 'node:crypto';
import { type IncomingMessage, type Server, STATUS_CODES } from 'node:http';
import type { Duplex } from 'node:stream';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import type { Accounts } from '../accounts/accounts.ts';
import { listOf, recordOf, textOf } from '../unknown.ts';
import type { Weather } from '../weather.ts';
import { readBroadcast, writeBroadcast } from './broadcasts.ts';

const PATH = '/realtime/v1/websocket';
const LARGEST_MESSAGE_BYTES = 1_000_000;

type AcceptSocket = (request: IncomingMessage, socket: Duplex, head: Buffer) => void;

export interface RowChange {
  table: string;
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  /** Only this account's devices receive the change. */
  accountId: string;
  record?: object;
  oldRecord?: object;
}
interface Wish {
  id: number;
  event: string;
  schema: string;
  table: string;
  filter?: string;
}
interface Channel {
  socket: WebSocket;
  topic: string;
  joinRef: unknown;
  /**
   * Authenticated anew for each delivery, so a replacement counts from the next one.
   */
  token: string | undefined;
  wishes: Wish[];
  receivesOwnMessages: boolean;
}

/** Sends row changes and broadcasts to connected devices, using the hosted service's protocol. */
export class Realtime {
  readonly #accounts: Accounts;
  readonly #channels = new Set<Channel>();
  /**
   * Has no port of its own: `attach` hands it the upgrades that passed. It closes a connection
   * whose message exceeds the limit.
   */
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE_BYTES });

  constructor(accounts: Accounts) {
    this.#accounts = accounts;
  }

  /** `others` take the sockets at other paths, after the same checks of host and weather. */
  attach(server: Server, key: string, weather: Weather, others: ReadonlyMap<string, AcceptSocket>) {
    server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
      // A device may hang up before it is answered.
      socket.on('error', () => socket.destroy());
      const address = `http://${request.headers.host}${request.url}`;
      if (!URL.canParse(address)) return refuse(socket, 400);
      const { hostname, pathname, searchParams } = new URL(address);
      const storm = weather.strike('GET', request.url ?? '/');
      const isLocal = hostname === '127.0.0.1' || hostname === 'localhost';
      // Leaves the device without any answer, the socket still open.
      if (storm?.silent) return;
      if (storm) return refuse(socket, storm.status ?? 503);
      const other = others.get(pathname);
      // Under a foreign host name these paths fall through to the refusals below.
      if (other && isLocal) return other(request, socket, head);
      if (pathname !== PATH) return refuse(socket, 404);
      if (!isLocal || searchParams.get('apikey') !== key) return refuse(socket, 403);
      this.#server.handleUpgrade(request, socket, head, (opened) => this.#serve(opened));
    });
  }

  publish({ table, type, accountId, record, oldRecord }: RowChange) {
    // The account's id comes last and so replaces a `user_id` in the record. Deleting `{ id: 2 }`
    // has no `record`, so the row is built from the old one, and a filter on `user_id` can still
    // match.
    const row = { ...recordOf(record ?? oldRecord), user_id: accountId };
    const data = {
      schema: 'public',
      table,
      type,
      commit_timestamp: new Date().toISOString(),
      columns: Object.keys(row).map((name) => ({ name, type: 'text' })),
      record: record ? row : {},
      old_record: oldRecord ? { ...recordOf(oldRecord), user_id: accountId } : {},
      errors: null,
    };
    for (const channel of this.#channelsOf(accountId)) {
      // A channel with several matching wishes gets one message that lists all their ids.
      const ids = channel.wishes.filter((wish) => matches(wish, data, row)).map((wish) => wish.id);
      if (ids.length > 0) send(channel, null, 'postgres_changes', { ids, data });
    }
  }

  close() {
    // Ends connections without a closing handshake; their `close` events then empty the channel
    // set.
    for (const socket of this.#server.clients) socket.terminate();
  }

  #serve(socket: WebSocket) {
    // This socket's channels by topic. Each is also in `#channels`, so `leave` has to remove it
    // from both.
    const channels = new Map<string, Channel>();
    const leave = (topic: string) => {
      const channel = channels.get(topic);
      if (channel) this.#channels.delete(channel);
      channels.delete(topic);
    };
    socket.on('message', (bytes: RawData, isBinary) => {
      // The casts hold because `ws` delivers a `Buffer` unless `binaryType` is changed.
      const message = isBinary ? readBroadcast(bytes as Buffer) : readMessage(bytes as Buffer);
      if (!message) return socket.close(1003, 'Unknown message');
      const { joinRef, ref, topic, event, payload } = message;
      const reply = (response: object, status = 'ok') =>
        socket.send(JSON.stringify([joinRef, ref, topic, 'phx_reply', { status, response }]));
      const channel = channels.get(topic);
      if (event === 'heartbeat') reply({});
      else if (event === 'phx_join') {
        // Joining a topic again replaces the earlier channel, which would otherwise receive
        // everything twice. If the new join is refused, the topic stays left.
        leave(topic);
        const joined = readJoin(socket, topic, joinRef, payload);
        if (joined.wishes.some((wish) => wish.filter && !FILTER.test(wish.filter)))
          return reply({ reason: 'Only filters of the form column=eq.value are known' }, 'error');
        channels.set(topic, joined);
        this.#channels.add(joined);
        // Returns the wishes with their new ids, the same ones that `publish` later names.
        reply({ postgres_changes: joined.wishes });
      } else if (event === 'phx_leave') {
        leave(topic);
        reply({});
      } else if (event === 'access_token' && channel) channel.token = textOf(recordOf(payload).access_token);
      else if (event === 'broadcast' && channel) {
        this.#passOn(channel, payload);
        // A sender that gave no `ref` expects no answer; in binary messages that is an empty
        // string.
        if (ref) reply({});
      }
    });
    socket.on('close', () => {
      for (const topic of [...channels.keys()]) leave(topic);
    });
    // The close event follows, and a device that lost its connection opens another.
    socket.on('error', () => {});
  }

  /** Forwards a broadcast to the account's other devices. */
  #passOn(from: Channel, payload: Record<string, unknown>) {
    // The sender's token decides the account, so without a valid one the message goes nowhere.
    const accountId = this.#accounts.authenticate(from.token)?.account.id;
    if (!accountId) return;
    for (const channel of this.#channelsOf(accountId)) {
      if (channel.topic !== from.topic || (channel === from && !from.receivesOwnMessages)) continue;
      // Raw bytes stay binary. A payload that was parsed from JSON goes out as text, even if it
      // came in a binary message.
      if (Buffer.isBuffer(payload.payload)) channel.socket.send(writeBroadcast(from.topic, payload));
      else send(channel, null, 'broadcast', { type: 'broadcast', ...payload });
    }
  }

  #channelsOf(accountId: string) {
    // A channel whose token does not authenticate yields undefined here and matches no account.
    return [...this.#channels].filter(
      (channel) => this.#accounts.authenticate(channel.token)?.account.id === accountId,
    );
  }
}

const FILTER = /^(\w+)=eq\.(.*)$/;

function matches(wish: Wish, data: { schema: string; table: string; type: string }, row: object) {
  const isAsked = (asked: string, value: string) => asked === '*' || asked === value;
  if (!isAsked(wish.schema, data.schema) || !isAsked(wish.table, data.table)) return false;
  if (!isAsked(wish.event, data.type)) return false;
  // Without a filter both names are undefined and the row passes. `id=eq.2` gives `id` and `2`,
  // and the row's value is compared as text, so the number 2 matches.
  const [, column, value] = FILTER.exec(wish.filter ?? '') ?? [];
  return !column || String(recordOf(row)[column]) === value;
}

function send(channel: Channel, ref: string | null, event: string, payload: object) {
  // Repeats the `joinRef` of the join, by which the client can tell this channel from an earlier
  // one on the same topic.
  channel.socket.send(JSON.stringify([channel.joinRef, ref, channel.topic, event, payload]));
}

function readMessage(bytes: Buffer) {
  try {
    const [joinRef, ref, topic, event, payload] = listOf(JSON.parse(bytes.toString()));
    if (typeof topic !== 'string' || typeof event !== 'string') return null;
    return { joinRef, ref, topic, event, payload: recordOf(payload) };
  } catch {
    return null; // not JSON: the caller hangs up
  }
}

function readJoin(
  socket: WebSocket,
  topic: string,
  joinRef: unknown,
  payload: Record<string, unknown>,
): Channel {
  const config = recordOf(payload.config);
  const wishes = listOf(config.postgres_changes).map((entry): Wish => {
    const { event, schema, table, filter } = recordOf(entry);
    // Seven hex digits give at most 268,435,455, which fits a signed 32-bit integer.
    return {
      id: Number.parseInt(randomUUID().slice(0, 7), 16),
      event: textOf(event) ?? '*',
      schema: textOf(schema) ?? 'public',
      table: textOf(table) ?? '*',
      ...(typeof filter === 'string' && { filter }),
    };
  });
  const receivesOwnMessages = recordOf(config.broadcast).self === true;
  return { socket, topic, joinRef, token: textOf(payload.access_token), wishes, receivesOwnMessages };
}

function refuse(socket: Duplex, status: number) {
  // After an upgrade request Node hands over the bare socket, so the response has to be spelled
  // out, blank line included.
  socket.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\n\r\n`);
}
