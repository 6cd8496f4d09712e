import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { CLIPS } from '#local-services/clips/index.ts';

const PIECE_BYTES = 65_536;
const GAP_BYTES = 2 ** 13;

/**
 * Serves a film of 19 seconds as difficult providers do: "/film.mp4", and "/late.mp4" with its index at the
 * end. `films` takes others. The fields can change while it plays.
 */
export class DifficultServer {
  /** Answers every new request with this status. */
  refusal: number | null = null;
  /** Leads every new request to another server. */
  leadsTo: string | null = null;
  /** Sends nothing any more, to nobody. */
  isSilent = false;
  /** How many requests have come. */
  requests = 0;
  hasRanges = true;
  /** Refuses a request while another one is open, and for this long after that has closed. */
  countsConnectionMs: number | null = null;
  /** The part of the film that the server has: 0.42 for one that was cut short when it was copied. */
  share = 1;
  /** By default most of the film has not arrived yet when a test seeks. */
  pieceMs = 40;
  readonly films = new Map([
    ['/film.mp4', spreadFilm(false)],
    ['/late.mp4', spreadFilm(true)],
  ]);
  readonly #server = createServer((request, response) => void this.#answer(request, response));
  #open = 0;
  #closedAt = Number.NEGATIVE_INFINITY;

  static async start() {
    const server = new DifficultServer();
    await once(server.#server.listen(0, '127.0.0.1'), 'listening');
    return server;
  }

  get origin() {
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`;
  }

  close() {
    this.#server.close();
    this.#server.closeAllConnections();
  }

  async #answer({ url = '', headers, socket }: IncomingMessage, response: ServerResponse) {
    this.requests++;
    if (this.isSilent) return;
    if (this.leadsTo) return response.writeHead(302, { location: this.leadsTo + url }).end();
    const whole = this.films.get(url)!;
    const film = whole.subarray(0, whole.length * this.share);
    const range = this.hasRanges ? /bytes=(\d+)-/.exec(headers.range ?? '')?.[1] : undefined;
    const status = this.#refusal ?? (range === undefined ? 200 : 206);
    if (status >= 400) return response.writeHead(status).end();
    this.#open++;
    socket.once('close', () => {
      this.#open--;
      this.#closedAt = performance.now();
    });
    const from = Number(range ?? 0);
    if (from >= film.length) return response.writeHead(416).end();
    response.writeHead(status, {
      connection: 'close',
      'content-length': film.length - from,
      ...(range !== undefined && { 'content-range': `bytes ${from}-${film.length - 1}/${film.length}` }),
    });
    for (let at = from; at < film.length && !response.destroyed; at += PIECE_BYTES) {
      if (this.isSilent) return;
      response.write(film.subarray(at, at + PIECE_BYTES));
      await wait(this.pieceMs);
    }
    response.end();
  }

  get #refusal() {
    if (this.refusal !== null || this.countsConnectionMs === null) return this.refusal;
    const isCounted = this.#open > 0 || performance.now() - this.#closedAt < this.countsConnectionMs;
    return isCounted ? 458 : null;
  }
}

/** Puts gaps between the pieces of a clip, so that a player has to seek in it as in a film of hours. */
function spreadFilm(isIndexLast: boolean) {
  const clip = readFileSync(CLIPS.sd);
  const indexAt = clip.indexOf('moov') - 4;
  const head = clip.subarray(0, indexAt);
  const index = Buffer.from(clip.subarray(indexAt, indexAt + clip.readUInt32BE(indexAt)));
  const places: number[] = [];
  for (let table = index.indexOf('stco'); table >= 0; table = index.indexOf('stco', table + 1))
    for (let entry = 0; entry < index.readUInt32BE(table + 8); entry++) places.push(table + 12 + entry * 4);
  places.sort((a, b) => index.readUInt32BE(a) - index.readUInt32BE(b));
  const starts = places.map((place) => index.readUInt32BE(place));
  const media = [Buffer.alloc(8, '\0\0\0\0mdat')];
  let at = head.length + (isIndexLast ? 0 : index.length) + 8;
  for (const [number, place] of places.entries()) {
    const piece = Buffer.concat([clip.subarray(starts[number], starts[number + 1]), Buffer.alloc(GAP_BYTES)]);
    index.writeUInt32BE(at, place);
    media.push(piece);
    at += piece.length;
  }
  const data = Buffer.concat(media);
  data.writeUInt32BE(data.length);
  return Buffer.concat(isIndexLast ? [head, data, index] : [head, index, data]);
}
