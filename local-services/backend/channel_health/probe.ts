import { request } from '../provider_clients/ask.ts';
import type { Channel } from './channel_list.ts';
import { analyseStream } from './stream_analysis.ts';

export type Status = 'up' | 'slow' | 'down' | 'unknown';
export interface Probe {
  status: Status;
  responseTime: number;
  statusCode?: number | undefined;
  contentType?: string | undefined;
  error?: string | undefined;
}

type Stream = Pick<Channel, 'address' | 'headers'>;

const SLOW_MS = 2000;
const TIMEOUT_MS = 6000;
const ANALYSED_BYTES = 400_000;
/** A master playlist, a media playlist, then a segment. */
const MOST_HLS_STEPS = 2;

/** Requests the stream and grades it by how soon its first bytes arrive. */
export const probeStream = async (stream: Stream, signal: AbortSignal) =>
  (await readStart(stream, 1, signal)).probe;

/** Also reads the beginning of the stream, through its HLS playlists if it has any. */
export async function probeDeeply(stream: Stream, signal: AbortSignal) {
  const first = await readStart(stream, ANALYSED_BYTES, signal);
  let last = first;
  for (let step = 0; step < MOST_HLS_STEPS && last.bytes.toString('latin1', 0, 7) === '#EXTM3U'; step++) {
    const next = /^[^#\s].*/m.exec(last.bytes.toString())?.[0];
    if (!next || !URL.canParse(next, last.address)) break;
    last = await readStart({ ...stream, address: new URL(next, last.address).href }, ANALYSED_BYTES, signal);
  }
  // A playlist whose segments fail does not play.
  const probe = last.probe.status === 'down' ? last.probe : first.probe;
  return { probe, streamAnalysis: analyseStream(last.bytes) };
}

async function readStart(
  { address, headers }: Stream,
  wantedBytes: number,
  signal: AbortSignal,
): Promise<{ probe: Probe; bytes: Buffer; address: string }> {
  const chunks: Uint8Array[] = [];
  const result = (probe: Probe, finalAddress = address) => ({
    probe,
    bytes: Buffer.concat(chunks),
    address: finalAddress,
  });
  if (!/^https?:/i.test(address))
    return result({ status: 'unknown', responseTime: 0, error: 'Not an HTTP stream' });

  const startedAt = performance.now();
  const elapsedMs = () => Math.max(1, Math.round(performance.now() - startedAt));
  const response = await request(address, {
    timeoutMs: TIMEOUT_MS,
    signal,
    ...(headers && { headers }),
  }).catch(() => null);
  if (!response)
    return result({
      status: 'down',
      responseTime: 0,
      error: elapsedMs() >= TIMEOUT_MS ? 'Timeout' : 'No connection',
    });

  const isOk = response.status >= 200 && response.status < 300;
  const head = {
    statusCode: response.status,
    contentType: response.headers.find(([name]) => name.toLowerCase() === 'content-type')?.[1],
  };
  let responseTime = elapsedMs();
  try {
    let length = 0;
    for await (const chunk of response.body) {
      if (length === 0) responseTime = elapsedMs();
      chunks.push(chunk);
      length += chunk.length;
      if (length >= wantedBytes || !isOk) break;
    }
  } catch {
    // The stream broke off or the time is up; it is graded by what has arrived.
  }
  // Being told to slow down says nothing about the channel.
  if (response.status === 429) return result({ ...head, status: 'unknown', responseTime, error: 'HTTP 429' });
  const isStream = chunks.length > 0 && !head.contentType?.startsWith('text/html');
  if (!isOk || !isStream)
    return result({
      ...head,
      status: 'down',
      responseTime,
      error: isOk ? 'No stream' : `HTTP ${response.status}`,
    });
  return result({ ...head, status: responseTime < SLOW_MS ? 'up' : 'slow', responseTime }, response.address);
}
