import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { objectsOf, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

export interface DemoChannel {
  readonly id: string;
  readonly name: string;
  readonly category: string;
  readonly url: string;
}

/** The channels that the backend offers for trying the player. Empty after any failure. */
export async function loadDemoChannels(
  http: Pick<BackendClient, 'get'>,
  signal: AbortSignal,
): Promise<DemoChannel[]> {
  const data = await http
    .get('/player/demo/channels', { timeoutMs: 5000, signal })
    .then(readMembers)
    .catch(ignoreExpectedFailure);
  return objectsOf(data?.channels).flatMap(({ id, name, category, url }: Api.Unread<Api.DemoChannel>) =>
    typeof id === 'string' && typeof name === 'string' && typeof url === 'string'
      ? [{ id, name, url, category: textOf(category) ?? '' }]
      : [],
  );
}
