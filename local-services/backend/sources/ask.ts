import { HttpRequests } from '#host/requests/requests.ts';
import { askAsKnownPlayer, providerUserAgents } from '#text/provider_agents.ts';

/** Some servers send lists without an end. */
const MOST_BYTES = 300 * 2 ** 20;

/** The viewer's device asks in the same way, so that a provider that breaks the rules of HTTP answers both or neither. */
const requests = new HttpRequests();

export interface AskOptions {
  /** Covers the whole response. */
  timeoutMs: number;
  headers?: Record<string, string>;
  /** Ends the request when nobody waits for it any more. */
  signal?: AbortSignal | undefined;
}
type Body = AsyncIterable<Uint8Array>;
const isGood = (status: number) => status >= 200 && status < 300;

/** Sends a request, and returns the response whatever its status. Rejects without one. `cancel` ends the connection. */
export async function request(address: string, { timeoutMs, headers, signal }: AskOptions) {
  const end = new AbortController();
  setTimeout(() => end.abort(), timeoutMs).unref();
  const question = { address, headers: Object.entries({ 'User-Agent': providerUserAgents[0], ...headers }) };
  const response = await requests.ask(question, signal ? AbortSignal.any([signal, end.signal]) : end.signal);
  return { ...response, cancel: () => end.abort() };
}

/** Returns the body, or null when no usable response arrived in time. */
export const ask = async (address: string, options: AskOptions) =>
  (await askWithStatus(address, options)).body;

/** The same with the status of the last response, which is missing when none arrived. */
export async function askWithStatus(
  address: string,
  options: AskOptions,
): Promise<{ status?: number; body: Body | null }> {
  try {
    const { status, body } = await askAsKnownPlayer(async (userAgent) => {
      const headers = { 'User-Agent': userAgent, ...options.headers };
      const response = await request(address, { ...options, headers });
      if (!isGood(response.status)) response.cancel();
      return response;
    });
    return { status, body: isGood(status) ? body : null };
  } catch {
    // No such host, refused, too late: all the same to the caller.
    return { body: null };
  }
}

/** Returns undefined without a usable response, and null when it is no JSON. */
export async function askJson(address: string, options: AskOptions): Promise<unknown> {
  const body = await ask(address, options);
  if (!body) return undefined;
  const pieces: Uint8Array[] = [];
  let bytes = 0;
  try {
    for await (const piece of body) {
      bytes += piece.length;
      if (bytes > MOST_BYTES) return null;
      pieces.push(piece);
    }
    return JSON.parse(new TextDecoder().decode(Buffer.concat(pieces)));
  } catch {
    return null;
  }
}

/** Decodes a body of any length as it arrives. */
export async function* textOf(body: Body, encoding = 'utf-8') {
  const decoder = new TextDecoder(encoding);
  for await (const piece of body) yield decoder.decode(piece, { stream: true });
  yield decoder.decode();
}

/** The provider broke off its response. */
export class Interrupted extends Error {}

/**
 * Counts a word in a JSON list of any length without buffering it. Returns undefined for anything else, such as what some
 * servers say about an expired account. Throws `Interrupted` when the response does not arrive whole.
 */
export async function countInList(body: Body, word: string) {
  let [count, rest] = [0, ''];
  let start = '';
  try {
    for await (const piece of textOf(body, 'latin1')) {
      const text = rest + piece;
      if (start.length < 2) start = (start + piece.trimStart()).slice(0, 5);
      for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + word.length)) count++;
      // Keeps enough to find a word split across two chunks, but too little to count a whole one twice.
      rest = text.slice(1 - word.length);
    }
  } catch (cause) {
    throw new Interrupted('The provider broke off its response', { cause });
  }
  // Some lists have numbers for their rows, and some servers write an empty list as "false".
  return count > 0 || /^(\[|\{\}|false)/.test(start) ? count : undefined;
}
