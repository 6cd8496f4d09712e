import { inflatedIfGzip } from '#core/net/inflated.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import {
  selectWantedChannels,
  type WantedChannelCandidate,
  type WantedChannelQuery,
} from '#text/channels/wanted_channels.ts';
import { KnownPlayers } from '#text/provider_agents.ts';
import { type XmltvFilter, type XmltvProgramme, XmltvTokenizer } from '#text/xmltv_tokenizer.ts';

/** The candidates arrive as pieces of JSON: copying 50,000 objects at once would block the page. */
export async function selectChannels({
  pieces,
  ...query
}: Omit<WantedChannelQuery, 'candidates'> & { pieces: readonly string[] }) {
  return selectWantedChannels({
    ...query,
    candidates: pieces.flatMap((piece): WantedChannelCandidate[] => JSON.parse(piece)),
  });
}

/** Progress is reported as it happens, so that a caller who stops the job keeps what was read. */
export type XmltvProgress = { status: number } | { bytes: number; programmes: XmltvProgramme[] };

const TIME_BUDGET_MS = 90_000;
const LEAST_READING_MS = 5000;
const REPORTED_EVERY_BYTES = 500_000;

/** Reads the guide as a stream, and returns why it stopped. */
export async function* downloadXmltv(
  { address, filter, byteCap }: { address: string; filter: XmltvFilter; byteCap: number },
  { http, signal }: JobTools,
): AsyncGenerator<XmltvProgress[], 'filled' | 'cap' | 'time' | 'end' | 'refused'> {
  const startedAt = Date.now();
  const askAs = async (userAgent: string) => {
    const headers: [string, string][] = [
      ['user-agent', userAgent],
      ['accept-encoding', 'gzip'],
    ];
    const attempt = await http.request(
      { address, headers, keepEncoding: true, headMs: 20_000, maxBytes: byteCap },
      signal,
    );
    if (attempt.status !== 200) await attempt.body.cancel();
    return { ...attempt, isPage: false };
  };
  const response = await new KnownPlayers().ask(address, askAs, { isList: false });
  yield [{ status: response.status }];
  if (response.status !== 200) return 'refused';

  const deadline = Math.max(startedAt + TIME_BUDGET_MS, Date.now() + LEAST_READING_MS);
  const tokenizer = new XmltvTokenizer(filter);
  let [bytes, reportedBytes] = [0, 0];
  const reader = (await inflatedIfGzip(response.body, (length) => (bytes += length))).getReader();
  try {
    while (!tokenizer.isFilled()) {
      if (Date.now() > deadline) return 'time';
      // A gzip stream that was cut off at the cap fails at its end.
      const chunk = await reader.read().catch((error) => (bytes >= byteCap ? null : Promise.reject(error)));
      if (!chunk || chunk.done) return bytes >= byteCap ? 'cap' : 'end';
      const programmes = tokenizer.feed(chunk.value);
      if (programmes.length === 0 && bytes - reportedBytes < REPORTED_EVERY_BYTES) continue;
      reportedBytes = bytes;
      yield [{ bytes, programmes }];
    }
    return 'filled';
  } finally {
    // A stream that has failed is closed already.
    await reader.cancel().catch(() => {});
  }
}
