import type * as Api from '#api/index.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { type BackendAnswer, checkGone, checkSuccess, readEnvelope } from '#core/net/response_envelope.ts';
import { askWhole } from '#core/net/whole_answer.ts';
import { isObject, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { SubtitleCache } from './subtitle_cache.ts';
import { isSubtitleFile } from './subtitle_file.ts';
import {
  readSubtitleResults,
  type SubtitleContent,
  type SubtitleSearchResult,
  subtitleContentKey,
} from './subtitle_results.ts';

export class SubtitleAccountRequiredError extends Failure {
  constructor() {
    super('denied', 'no subtitle account is linked');
  }
}
export class SubtitleCredentialsRejectedError extends Failure {
  constructor() {
    super('denied', 'the subtitle account was refused');
  }
}
export class SubtitleQuotaExceededError extends Failure {
  constructor(readonly resetTimeUtc: string | null) {
    super('denied', 'the daily subtitle quota is used up');
  }
}

export interface SubtitlesAccountStatus {
  readonly configured: boolean;
  readonly username: string | null;
}
export const NOT_LINKED: SubtitlesAccountStatus = { configured: false, username: null };

export interface SubtitleQuery extends Omit<SubtitleContent, 'title'> {
  readonly query?: string | undefined;
  /** Empty for all languages. */
  readonly languages: readonly string[];
  readonly fps?: number | null | undefined;
}

const READ = { timeoutMs: 15_000 };
const SLOW = { timeoutMs: 45_000 };
const REMEMBERED_SEARCHES = 50;

export const isPlausibleFps = (fps: number) => fps >= 10 && fps <= 120;

/** Finds and downloads subtitle files through the backend, which also holds the viewer's subtitle account. */
export class OnlineSubtitlesService {
  readonly #cache: SubtitleCache;
  readonly #searches = new Map<string, SubtitleSearchResult[]>();

  constructor(
    private readonly http: BackendClient,
    private readonly platform: Pick<Platform, 'http' | 'files'>,
  ) {
    this.#cache = new SubtitleCache(platform.files);
  }

  async search({ tmdbId, season, episode, query, languages, fps }: SubtitleQuery) {
    const path = pathTo('/subtitles/search', {
      tmdbId: tmdbId ?? null,
      season: season || null,
      episode: episode || null,
      query: query ?? null,
      languages: languages.join(','),
      fps: fps && isPlausibleFps(fps) ? fps.toFixed(3) : null,
    });
    const key = path.toLowerCase();
    let results = this.#searches.get(key);
    if (!results) {
      const rows = dataOf(await this.http.get(path, READ))?.results;
      if (!Array.isArray(rows)) throw new Failure('format', 'subtitles search: malformed response');
      results = readSubtitleResults(rows);
    }
    this.#searches.delete(key);
    if (results.length > 0) this.#searches.set(key, results);
    dropOldest(this.#searches, REMEMBERED_SEARCHES);
    return results;
  }

  /** Searches by TMDB id, and by title if that finds nothing. */
  async searchForContent({ tmdbId, title, ...episode }: SubtitleContent, filter: SubtitleQuery) {
    const byId = tmdbId ? await this.search({ ...episode, ...filter, tmdbId }) : [];
    if (byId.length > 0 || !title.trim()) return { results: byId, isByName: false };
    return { results: await this.search({ ...episode, ...filter, query: title.trim() }), isByName: true };
  }

  /** Returns the local path. A file that is already stored costs no request. */
  async download(result: SubtitleSearchResult, content: SubtitleContent) {
    const key = this.#keyOf(content);
    const stored = await this.#cache.reuse(result, key);
    if (stored) return stored;
    const response = await this.http.post('/subtitles/download', { fileId: result.fileId }, SLOW);
    if (response.status === 409) throw new SubtitleAccountRequiredError();
    if (response.status === 422) throw new SubtitleCredentialsRejectedError();
    const { code, resetTimeUtc } = readEnvelope(response);
    if (response.status === 429 && code === 'SUBTITLES_QUOTA_EXCEEDED')
      throw new SubtitleQuotaExceededError(textOf(resetTimeUtc));
    const address = textOf(dataOf(response)?.link);
    if (!address) throw new Failure('format', 'subtitles download: no link in response');
    const file = await askWhole(this.platform.http, { address }, SLOW);
    if (file.status !== 200 || file.bytes.length === 0)
      throw new Failure('unavailable', `subtitle file fetch HTTP ${file.status}`);
    if (!isSubtitleFile(file.bytes)) throw new Failure('format', 'the subtitle file cannot be read');
    return this.#cache.store(result, key, file.bytes);
  }

  /** The files already downloaded for this content, newest first. Never fails. */
  async cachedForContent(content: SubtitleContent) {
    const key = this.#keyOf(content);
    return key ? this.#cache.list(key) : [];
  }

  /** Deletes all files. Called at sign-out. */
  async forgetFiles() {
    this.#searches.clear();
    await this.#cache.clear();
  }

  /** What one profile has chosen is not offered to another. */
  #keyOf(content: SubtitleContent) {
    const key = subtitleContentKey(content);
    return key && `${this.http.currentProfileId} ${key}`;
  }

  /** Never fails: an unreachable backend reads as "not linked". */
  async accountStatus() {
    const data = await this.http.get('/subtitles/account', READ).then(dataOf).catch(ignoreExpectedFailure);
    return data ? readStatus(data) : NOT_LINKED;
  }

  /** The password goes to the backend and is never stored on the device. */
  async saveAccount(username: string, password: string): Promise<SubtitlesAccountStatus> {
    const options = { ...SLOW, isSigned: true };
    const response = await this.http.post('/subtitles/account', { username, password }, options);
    if (response.status === 422) throw new SubtitleCredentialsRejectedError();
    const data = dataOf(response);
    return data ? readStatus(data) : { configured: true, username: null };
  }

  async deleteAccount() {
    checkGone(await this.http.delete('/subtitles/account', undefined, READ));
  }
}

function dataOf<Data>(response: BackendAnswer<Data>): Api.Unread<Data> | null {
  checkSuccess(response);
  const { data } = readEnvelope(response);
  return isObject(data) ? data : null;
}

const readStatus = (data: Api.Unread<Api.SubtitleAccount>): SubtitlesAccountStatus => ({
  configured: data.configured === true,
  username: textOf(data.username),
});
