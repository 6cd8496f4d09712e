import { askWhole } from '#core/net/whole_answer.ts';
import { isObject, type Row } from '#core/read_values.ts';
import { Slots } from '#core/slots.ts';
import { Failure } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';

const MOST_REQUESTS = 4;

/** TMDB responded, but not with a JSON object. The status is 0 when only the body was wrong. */
export class TmdbHttpError extends Failure {
  constructor(readonly status: number) {
    super(status === 0 ? 'format' : 'unavailable', `TMDB HTTP ${status}`);
  }
}

/** Nobody was asked, because the database describes nothing that the viewer watches. */
export class NoFilmData extends TmdbHttpError {
  constructor() {
    super(404);
  }
}

export interface TmdbApiOptions {
  http: Pick<Http, 'request'>;
  tmdbUrl: string;
  tmdbKey: string;
  timeoutMs?: number;
  /** Whether the database describes the titles of the playlist in use. Without an address there is none. */
  hasFilmData?: () => boolean;
}

/** Sends TMDB requests, four at a time. */
export class TmdbApi {
  readonly #slots = new Slots(MOST_REQUESTS);
  readonly #disposed = new AbortController();

  constructor(private readonly options: TmdbApiOptions) {}

  /** If not, `get` finds nothing, which says nothing about the title and must not be remembered. */
  get hasFilmData() {
    return this.options.tmdbUrl !== '' && (this.options.hasFilmData?.() ?? true);
  }

  /** Throws a `TmdbHttpError`, or another `Failure` when there was no response. */
  async get(path: string, query: Record<string, string>, timeoutMs = this.options.timeoutMs ?? 5000) {
    const { http, tmdbUrl, tmdbKey } = this.options;
    if (!this.hasFilmData) throw new NoFilmData();
    const { signal } = this.#disposed;
    const address = `${tmdbUrl}/3${path}?${new URLSearchParams({ api_key: tmdbKey, ...query })}`;
    return this.#slots.run(async (): Promise<Row> => {
      if (signal.aborted) throw new Failure('unavailable');
      const response = await askWhole(
        http,
        { address, headers: [['Accept', 'application/json']] },
        { timeoutMs, signal },
      );
      if (response.status < 200 || response.status > 299) throw new TmdbHttpError(response.status);
      const body = response.json();
      if (!isObject(body)) throw new TmdbHttpError(0);
      return body;
    });
  }

  dispose() {
    this.#disposed.abort(new Failure('unavailable'));
  }
}
