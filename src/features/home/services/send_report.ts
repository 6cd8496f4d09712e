import type { BackendClient, PathFor, PostBody, PostPath } from '#core/net/backend_client.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

export type ReportHttp = Pick<BackendClient, 'post'>;

/**
 * Returns whether the backend accepted the report. It signals a rate limit in the
 * body of a successful response.
 */
export async function sendReport<Template extends PostPath>(
  http: ReportHttp,
  path: PathFor<Template>,
  body: PostBody<Template>,
) {
  const response = await http.post(path, body, { timeoutMs: 10_000 }).catch(ignoreExpectedFailure);
  return !!response && response.status < 300 && !response.text.includes('rate_limited');
}
