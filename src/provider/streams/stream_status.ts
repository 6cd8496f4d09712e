import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { HttpHead, StreamAccount } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';
import { providerUserAgents } from '#text/provider_agents.ts';
import type { StreamHeaderMap } from './stream_headers.ts';

const STEP_MS = 2500;

export interface StreamStatusOptions {
  /** By default those of a well-known player. */
  headers?: StreamHeaderMap | null;
  /** The servers of some channels refuse to send a part of them. */
  isLive?: boolean;
  /** Some servers answer 200 with nothing in it: that counts as 204. */
  checkBody?: boolean;
  /** The probe is left out while this account has no connection to spare. */
  account?: StreamAccount | undefined;
}

/** Returns the HTTP status of a stream, or null when the server does not respond. */
export async function probeStreamStatus(...args: Parameters<typeof probeStream>) {
  return (await probeStream(...args))?.status ?? null;
}

/** Like `probeStreamStatus`, together with whether it is a web page. */
export async function probeStream(
  http: Pick<Http, 'request'>,
  address: string,
  { headers: given, isLive = false, checkBody = false, account }: StreamStatusOptions = {},
) {
  const stop = new AbortController();
  try {
    const headers = Object.entries({
      ...(!isLive && { Range: 'bytes=0-1' }),
      'User-Agent': providerUserAgents[0],
      ...given,
    });
    const limits = { connectMs: STEP_MS, headMs: STEP_MS, bodyMs: STEP_MS };
    const response = await http.request({ address, headers, account, ...limits }, stop.signal);
    const { status, body } = response;
    const hasNoBody = checkBody && status >= 200 && status < 300 && (await isEmpty(body));
    const isWebPage = /^text\/html\b/i.test(headerOf(response, 'content-type'));
    return { status: hasNoBody ? 204 : status, isWebPage };
  } catch (error) {
    ignoreExpectedFailure(error);
    return null;
  } finally {
    stop.abort();
  }
}

/** A server that takes its time gets the benefit of the doubt. */
async function isEmpty(body: ReadableStream<Uint8Array>) {
  const reader = body.getReader();
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read())
      if (piece.value.length > 0) return false;
    return true;
  } catch (error) {
    if (toFailure(error).code === 'timeout') return false;
    throw error;
  }
}

const headerOf = ({ headers }: HttpHead, wanted: string) =>
  headers.find(([name]) => name.toLowerCase() === wanted)?.[1] ?? '';
