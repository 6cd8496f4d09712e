import { setImmediate as breathe } from 'node:timers/promises';
import { HttpRequests } from '#host/requests/requests.ts';
import { listPlayers } from '#host/requests/shared_lists.ts';
import { readStart } from '#text/answer_start.ts';
import { decodeText } from '#text/decode_text.ts';
import { KnownPlayers, providerUserAgents } from '#text/provider_agents.ts';
import { readProviderRows } from '#text/provider_answer.ts';
import type { Row } from '#text/row_values.ts';
import { MINUTE_MS } from '../../durations.ts';

/** Slow lists flow for minutes. This ends only those that never would: whoever falls silent is given up much sooner. */
export const LIST_MS = 30 * MINUTE_MS;
/** Some servers send answers without an end. */
const MOST_BYTES = 300 * 2 ** 20;

/**
 * The viewer's device asks in the same way, so that a provider that breaks the rules of
 * HTTP answers both or neither.
 */
const requests = new HttpRequests();

export interface AskOptions {
  /** Covers the whole response. */
  timeoutMs: number;
  headers?: Record<string, string>;
  /** The list that names this guide. For guides, status 404 and a blank answer mean what they say. */
  guideOf?: string;
  /** Ends the request when nobody waits for it any more. */
  signal?: AbortSignal | undefined;
}
type Body = AsyncIterable<Uint8Array>;
const isGood = (status: number) => status >= 200 && status < 300;

/**
 * Sends a request, and returns the response whatever its status. Rejects without one.
 * `cancel` ends the connection.
 */
export async function request(address: string, { timeoutMs, headers, signal }: AskOptions) {
  const end = new AbortController();
  setTimeout(() => end.abort(), timeoutMs).unref();
  const question = { address, headers: Object.entries({ 'User-Agent': providerUserAgents[0], ...headers }) };
  const response = await requests.ask(question, signal ? AbortSignal.any([signal, end.signal]) : end.signal);
  return { ...response, cancel: () => end.abort() };
}

/** The status is that of the last response, and missing when none arrived. Without a usable one, `body` is null. */
export async function askWithStatus(
  address: string,
  options: AskOptions,
): Promise<{
  status?: number;
  contentType?: string | undefined;
  /** How many bytes the server has announced, if it has. */
  length?: number;
  body: Body | null;
}> {
  try {
    const response = await askPlaying(address, options);
    const { status, body } = response;
    const length = Number(headerOf(response, 'content-length'));
    return { status, contentType: contentTypeOf(response), length, body: isGood(status) ? body : null };
  } catch {
    // No such host, refused, too late: all the same to the caller.
    return { body: null };
  }
}

/** As which player each provider tells of an account. */
const players = new KnownPlayers();

function askPlaying(address: string, options: AskOptions) {
  const askAs = async (userAgent: string) => {
    const headers = { 'User-Agent': userAgent, ...options.headers };
    const response = await request(address, { ...options, headers });
    if (!isGood(response.status)) response.cancel();
    return response;
  };
  const ownAgent = options.headers?.['User-Agent'];
  if (ownAgent) return askAs(ownAgent);
  const askFromStart = async (userAgent: string) => {
    const response = await askAs(userAgent);
    if (!isGood(response.status)) return { ...response, isPage: false };
    const { isPage, body } = await readStart(response.body);
    return { ...response, isPage, body };
  };
  const { guideOf = '' } = options;
  const known = listPlayers.nameFor(guideOf) ? listPlayers : players;
  return known.ask(address, askFromStart, { isList: !guideOf, sameAs: guideOf || undefined });
}

type Headed = Pick<Awaited<ReturnType<typeof request>>, 'headers'>;
export const headerOf = ({ headers }: Headed, wanted: string) =>
  headers.find(([name]) => name.toLowerCase() === wanted)?.[1];
const contentTypeOf = (response: Headed) => headerOf(response, 'content-type');

/** Returns a whole answer for one of the readers in `#text/provider_answer.ts`. Rejects when none arrives. */
export async function askWhole(address: string, options: AskOptions) {
  const response = await askPlaying(address, options);
  const pieces: Uint8Array[] = [];
  if (isGood(response.status)) for await (const piece of limited(response.body)) pieces.push(piece);
  return {
    status: response.status,
    address: response.address,
    contentType: contentTypeOf(response),
    bytes: new Uint8Array(Buffer.concat(pieces)),
  };
}

/** The provider wants to be left alone for a while. */
export class Overasked extends Error {}
const TOO_MANY_REQUESTS = 429;

/**
 * Returns undefined unless JSON arrived. It may still be a refusal. With `isOneOfMany` it throws `Overasked`
 * when the provider is asked too much.
 */
export async function askJson(
  address: string,
  { isOneOfMany = false, ...options }: AskOptions & { isOneOfMany?: boolean },
): Promise<unknown> {
  const answer = await askWhole(address, options).catch(() => null);
  if (isOneOfMany && answer?.status === TOO_MANY_REQUESTS)
    throw new Overasked('The provider is asked too much');
  try {
    return answer && isGood(answer.status)
      ? JSON.parse(decodeText(answer.bytes, answer.contentType))
      : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Yields the rows of a JSON list of any length while it arrives. Throws when it does
 * not arrive whole, or is none.
 */
export async function* askRows(address: string, options: AskOptions): AsyncGenerator<Row[], void> {
  const response = await askPlaying(address, options);
  const { status, body } = response;
  for await (const rows of readProviderRows({
    status,
    contentType: contentTypeOf(response),
    body: limited(body),
  })) {
    yield rows;
    // A fast provider would leave no time for other requests.
    await breathe();
  }
}

async function* limited(body: Body) {
  let bytes = 0;
  for await (const piece of body) {
    bytes += piece.length;
    if (bytes > MOST_BYTES) throw new Error('The answer has no end');
    yield piece;
  }
}

/** Decodes a body of any length as it arrives. */
export async function* textOf(body: Body, encoding = 'utf-8') {
  const decoder = new TextDecoder(encoding);
  for await (const piece of body) yield decoder.decode(piece, { stream: true });
  yield decoder.decode();
}
