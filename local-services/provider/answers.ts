/*
 * Builds HTTP responses whose bodies are generated while they are read, for long lists and for
 * files with byte ranges. Both pass an async generator to one stream wrapper, which asks for a
 * piece only when the reader wants one. The generators pause between pieces so that other requests
 * get their turn.
 */
import { setImmediate as breathe } from 'node:timers/promises';
import type { Context } from 'hono';

const PIECE_CHARACTERS = 65_536;

/** Streams a long list as it is generated, so that it takes no memory. */
export const streamText = (lines: Iterable<string>, type: string) =>
  new Response(toStream(piecesOf(lines)), { headers: { 'Content-Type': type } });

export const streamList = (rows: Iterable<unknown>) => streamText(listText(rows), 'application/json');

export function* listText(rows: Iterable<unknown>) {
  // Also remembers whether a row has come: the rows 1 and 2 give `[1`, `,2` and `]`, while no rows
  // give `[]`.
  let between = '[';
  for (const row of rows) {
    yield between + JSON.stringify(row);
    between = ',';
  }
  yield between === '[' ? '[]' : ']';
}

async function* piecesOf(lines: Iterable<string>) {
  let piece = '';
  for (const line of lines) {
    piece += line;
    if (piece.length < PIECE_CHARACTERS) continue;
    yield Buffer.from(piece);
    piece = '';
    // Lets other requests run in between.
    await breathe();
  }
  yield Buffer.from(piece);
}

/** Stops the generator when the reader cancels. */
function toStream(pieces: AsyncGenerator<Uint8Array>) {
  return new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        const { done, value } = await pieces.next();
        if (done) controller.close();
        else controller.enqueue(value);
      },
      async cancel() {
        await pieces.return(undefined);
      },
    },
    { highWaterMark: 0 },
  );
}

export interface Readable {
  bytes: number;
  /** `to` is exclusive. */
  read(from: number, to: number): Iterable<Uint8Array>;
}

/** Sends a file, or the requested range of it. */
export function sendFile(context: Context, file: Readable, type: string) {
  // A header of another form, such as one with several ranges, gets the whole file with status
  // 200.
  const wanted = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('Range') ?? '');
  const isPart = wanted !== null && (wanted[1] || wanted[2]);
  const last = file.bytes - 1;
  // The groups are text, so a start of "0" counts as given. For 2000 bytes, `bytes=-500` has no
  // start and means the last 500, from 1500.
  const from = isPart ? (wanted[1] ? Number(wanted[1]) : Math.max(0, file.bytes - Number(wanted[2]))) : 0;
  // Inclusive, as in the header, and cut to the last byte; hence `to + 1` for `read` and for the
  // length.
  const to = isPart && wanted[1] && wanted[2] ? Math.min(Number(wanted[2]), last) : last;
  const headers = { 'Accept-Ranges': 'bytes', 'Content-Type': type };
  // For 2000 bytes, `bytes=2000-` ends up here, as its start lies past the last byte, 1999.
  if (from > to) {
    return new Response(null, {
      status: 416,
      headers: { ...headers, 'Content-Range': `bytes */${file.bytes}` },
    });
  }
  async function* pieces() {
    for (const piece of file.read(from, to + 1)) {
      yield piece;
      await breathe();
    }
  }
  const body = context.req.method === 'HEAD' ? null : toStream(pieces());
  return new Response(body, {
    status: isPart ? 206 : 200,
    headers: {
      ...headers,
      'Content-Length': String(to + 1 - from),
      ...(isPart && { 'Content-Range': `bytes ${from}-${to}/${file.bytes}` }),
    },
  });
}
