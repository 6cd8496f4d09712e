import { Failure, type HttpHead, type HttpRequest } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';
import { joinBytes } from '../join_bytes.ts';

export interface AskOptions {
  /** For everything, redirects and the whole body included. */
  timeoutMs?: number | undefined;
  signal?: AbortSignal | undefined;
}

/** Asks and reads the body to its end, or to `maxBytes`. For long lists read the streamed body instead. */
export async function askWhole(
  http: Pick<Http, 'request'>,
  question: HttpRequest,
  { timeoutMs, signal }: AskOptions = {},
): Promise<WholeAnswer> {
  const late = new AbortController();
  const timer =
    timeoutMs === undefined ? undefined : setTimeout(() => late.abort(new Failure('timeout')), timeoutMs);
  // Whoever is ready to wait this long waits as long for each part of it.
  const limits = timeoutMs === undefined ? {} : { headMs: timeoutMs, bodyMs: timeoutMs };
  try {
    const { body, ...head } = await http.request(
      { ...limits, ...question },
      signal ? AbortSignal.any([signal, late.signal]) : late.signal,
    );
    return new WholeAnswer(head, await readWhole(body));
  } catch (error) {
    throw late.signal.aborted ? late.signal.reason : error;
  } finally {
    clearTimeout(timer);
  }
}

/** An answer with its whole body. */
export class WholeAnswer {
  readonly status: number;
  /** After redirects. */
  readonly address: string;
  readonly headers: HttpHead['headers'];

  constructor(
    head: HttpHead,
    readonly bytes: Uint8Array,
  ) {
    this.status = head.status;
    this.address = head.address;
    this.headers = head.headers;
  }

  header(name: string) {
    return headerOf(this.headers, name);
  }

  get text() {
    return decodeText(this.bytes, this.header('content-type'));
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

/** The first of that name, whatever its spelling. */
export const headerOf = (headers: HttpHead['headers'], wanted: string) =>
  headers.find(([name]) => name.toLowerCase() === wanted.toLowerCase())?.[1];

/** Servers that name no charset mean UTF-8, or the Windows one of old programs when the bytes are none. */
export function decodeText(bytes: Uint8Array, contentType = '') {
  const charset = /charset\s*=\s*["']?([\w.:-]+)/i.exec(contentType)?.[1];
  for (const label of charset ? [charset, 'utf-8'] : ['utf-8'])
    try {
      // As a stream, because a body may end in the middle of a character.
      return new TextDecoder(label, { fatal: true }).decode(bytes, { stream: true });
    } catch {
      // Unknown name or wrong bytes: the next one may fit, the last one always does.
    }
  return new TextDecoder('windows-1252').decode(bytes);
}

async function readWhole(body: ReadableStream<Uint8Array>) {
  const pieces: Uint8Array[] = [];
  const reader = body.getReader();
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) pieces.push(piece.value);
  return joinBytes(pieces);
}
