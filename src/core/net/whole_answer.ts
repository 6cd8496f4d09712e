import { Failure, type HttpHead, type HttpRequest } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';
import { decodeText } from '#text/decode_text.ts';
import { joinBytes } from '../join_bytes.ts';
import { piecesOf } from '../pieces_of.ts';

export interface AskOptions {
  /** Covers the whole request, including redirects and the body. */
  timeoutMs?: number | undefined;
  signal?: AbortSignal | undefined;
}

/** Some servers send answers without an end. */
const MOST_BYTES = 100 * 2 ** 20;

/** Sends a request and reads the whole body, or `maxBytes` of it. For long lists, stream the body instead. */
export async function askWhole(
  http: Pick<Http, 'request'>,
  question: HttpRequest,
  { timeoutMs, signal }: AskOptions = {},
): Promise<WholeAnswer> {
  const late = new AbortController();
  const timer =
    timeoutMs === undefined ? undefined : setTimeout(() => late.abort(new Failure('timeout')), timeoutMs);
  // A caller's timeout also replaces the host's default limits for the head and the body.
  const limits = timeoutMs === undefined ? {} : { headMs: timeoutMs, bodyMs: timeoutMs };
  try {
    const { body, ...head } = await http.request(
      { maxBytes: MOST_BYTES, ...limits, ...question },
      signal ? AbortSignal.any([signal, late.signal]) : late.signal,
    );
    return new WholeAnswer(head, await readWhole(body));
  } catch (error) {
    throw late.signal.aborted ? late.signal.reason : error;
  } finally {
    clearTimeout(timer);
  }
}

/** A response whose body has been read. */
export class WholeAnswer {
  readonly status: number;
  /** After redirects. */
  readonly address: string;
  readonly headers: HttpHead['headers'];
  readonly contentType: string | undefined;

  constructor(
    head: HttpHead,
    readonly bytes: Uint8Array,
  ) {
    this.status = head.status;
    this.address = head.address;
    this.headers = head.headers;
    this.contentType = this.header('content-type');
  }

  header(name: string) {
    return headerOf(this.headers, name);
  }

  get text() {
    return decodeText(this.bytes, this.contentType);
  }

  /** Fails with 'format' when the body holds no JSON. */
  json(): unknown {
    try {
      return JSON.parse(this.text);
    } catch {
      // The parser's own message would quote the body.
      throw new Failure('format');
    }
  }
}

/** Returns the first header of that name, ignoring case. */
export const headerOf = (headers: HttpHead['headers'], wanted: string) =>
  headers.find(([name]) => name.toLowerCase() === wanted.toLowerCase())?.[1];

async function readWhole(body: ReadableStream<Uint8Array>) {
  const pieces: Uint8Array[] = [];
  for await (const piece of piecesOf(body)) pieces.push(piece);
  return joinBytes(pieces);
}
