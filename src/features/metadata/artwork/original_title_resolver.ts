import { ChangeNotifier } from '#core/change_notifier.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, textOf, yearOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import type { Preferences } from '#platform/platform.ts';
import { contentKey, tmdbKind } from '../records/title_kind.ts';
import { type TmdbApi, TmdbHttpError } from '../tmdb/tmdb_api.ts';
import { originalTitleOf, releaseDateOf, titleOf } from '../tmdb/tmdb_records.ts';
import type { ArtworkUrls } from './artwork_urls.ts';

const TITLES_KEY = 'original_title_resolver_v1';
const ART_KEY = 'original_title_art_v1';
const NOTIFY_MS = 100;
const SAVE_MS = 2000;
/** After a lookup that got no response, the title may be looked up again this much later. */
const RETRY_MS = 30_000;

interface OriginalTitleResolverOptions {
  /** Not shared with the TMDB client, whose requests must not queue behind hundreds of these. */
  api: Pick<TmdbApi, 'get' | 'hasFilmData' | 'dispose'>;
  preferences: Pick<Preferences, 'getText' | 'set'>;
  artworkUrls: ArtworkUrls;
  isLowTier: boolean;
}

/** Learns the original title, backdrop and year of titles, and keeps them across restarts. */
export class OriginalTitleResolver extends ChangeNotifier {
  readonly #titles = new Map<string, string>();
  /** Backdrop path and year. */
  readonly #art = new Map<string, { b: string | null; y: string | null }>();
  /** Keys that are being looked up, or to which TMDB has responded in this run. */
  readonly #requested = new Set<string>();
  /** When the last lookup of a key failed. */
  readonly #failedAt = new Map<string, number>();
  #notifyTimer: ReturnType<typeof setTimeout> | undefined;
  #isNotificationPending = false;
  #saveTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: OriginalTitleResolverOptions) {
    super();
    const stored = (key: string) => {
      const json = parseJson(options.preferences.getText(key));
      return Object.entries(isObject(json) ? json : {});
    };
    for (const [key, art] of stored(ART_KEY))
      if (isObject(art)) this.#art.set(key, { b: textOf(art.b), y: textOf(art.y) });
    for (const [key, title] of stored(TITLES_KEY))
      if (typeof title === 'string' && title) this.#titles.set(key, title);
  }

  originalTitleFor(tmdbId: number, kind: TitleKind) {
    return this.#titles.get(contentKey(kind, tmdbId)) ?? null;
  }

  resolverArtYear(tmdbId: number, kind: TitleKind) {
    return yearOf(this.#art.get(contentKey(kind, tmdbId))?.y);
  }

  resolverBackdropUrl(tmdbId: number, kind: TitleKind) {
    const { artworkUrls, isLowTier } = this.options;
    return artworkUrls.tmdb(this.#art.get(contentKey(kind, tmdbId))?.b, isLowTier ? 'w780' : 'w1280');
  }

  /** Whether a tile can stop waiting: the artwork is known, its lookup has failed, or there is none. */
  isResolverSettled(tmdbId: number, kind: TitleKind) {
    const key = contentKey(kind, tmdbId);
    return this.#art.has(key) || this.#failedAt.has(key) || !this.options.api.hasFilmData;
  }

  /** Entries without a TMDB id or kind are skipped. */
  enqueueTitles(titles: Iterable<{ readonly tmdbId: number | null; readonly kind: TitleKind | null }>) {
    for (const { tmdbId, kind } of titles) if (tmdbId && kind) this.enqueueTitle(tmdbId, kind);
  }

  enqueueTitle(tmdbId: number, kind: TitleKind) {
    const key = contentKey(kind, tmdbId);
    if (tmdbId < 1 || !this.options.api.hasFilmData) return;
    if (this.#requested.has(key) || (this.#titles.has(key) && this.#art.has(key))) return;
    if (Date.now() - (this.#failedAt.get(key) ?? Number.NEGATIVE_INFINITY) < RETRY_MS) return;
    this.#requested.add(key);
    void this.#lookUp(key, `/${tmdbKind(kind)}/${tmdbId}`);
  }

  override dispose() {
    clearTimeout(this.#notifyTimer);
    clearTimeout(this.#saveTimer);
    this.options.api.dispose();
    super.dispose();
  }

  async #lookUp(key: string, path: string) {
    try {
      const details = await this.options.api.get(path, { language: 'en-US' });
      if (this.isDisposed) return;
      this.#art.set(key, { b: textOf(details.backdrop_path), y: textOf(yearOf(releaseDateOf(details))) });
      const title = originalTitleOf(details) ?? titleOf(details);
      if (title) this.#titles.set(key, title);
      clearTimeout(this.#saveTimer);
      this.#saveTimer = setTimeout(() => this.#save(), SAVE_MS);
    } catch (error) {
      ignoreExpectedFailure(error);
      this.#failedAt.set(key, Date.now());
      // Only a response is final. A device that started offline tries again.
      if (!(error instanceof TmdbHttpError)) this.#requested.delete(key);
    }
    this.#notifyThrottled();
  }

  #notifyThrottled() {
    if (this.isDisposed) return;
    this.#isNotificationPending = this.#notifyTimer !== undefined;
    if (this.#isNotificationPending) return;
    this.#notifyTimer = setTimeout(() => {
      this.#notifyTimer = undefined;
      if (this.#isNotificationPending) this.#notifyThrottled();
    }, NOTIFY_MS);
    this.notifyListeners();
  }

  #save() {
    const write = (key: string, map: Map<string, unknown>) =>
      this.options.preferences.set(key, JSON.stringify(Object.fromEntries(map)));
    void Promise.all([write(TITLES_KEY, this.#titles), write(ART_KEY, this.#art)]).catch(
      ignoreExpectedFailure,
    );
  }
}
