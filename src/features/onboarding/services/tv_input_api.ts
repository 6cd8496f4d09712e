import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { isObject, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import type { TvInputPayload } from '#features/playlists';

export interface TvInputSession {
  readonly code: string;
  /** The page on which the phone types. */
  readonly url: string;
}
export type TvInputPoll = { state: 'pending' | 'gone' } | { state: 'ready'; payload: TvInputPayload };

const REQUEST = { timeoutMs: 15_000 };

/** The backend calls with which a phone types for a television. Neither rejects. */
export class TvInputApi {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post'>) {}

  /** Returns null after any failure. */
  async createTvInputSession(): Promise<TvInputSession | null> {
    try {
      const response = await this.http.post('/tv/input', {}, REQUEST);
      if (response.status !== 201) return null;
      const data = readMembers(response);
      const [code, url] = [textOf(data.code), textOf(data.url)];
      return code && url ? { code, url } : null;
    } catch (error) {
      return orNull(error);
    }
  }

  /** A failure counts as pending, so that polling goes on. */
  async pollTvInput(code: string): Promise<TvInputPoll> {
    try {
      const response = await this.http.get(pathTo('/tv/input/:code', { code }), REQUEST);
      if (response.status === 404) return { state: 'gone' };
      const data = readMembers(response);
      if (data.status !== 'ready') return { state: 'pending' };
      if (!isObject(data.input)) return { state: 'gone' };
      const { text, host, username, password }: Api.Unread<Api.TypedInput> = data.input;
      return {
        state: 'ready',
        payload: {
          text: typed(text),
          host: typed(host),
          username: typed(username),
          password: typed(password),
        },
      };
    } catch (error) {
      return ignoreExpectedFailure(error) ?? { state: 'pending' };
    }
  }
}

/** Not trimmed, because a password may begin or end with a space. */
const typed = (value: unknown) => (typeof value === 'string' && value.trim() ? value : undefined);
