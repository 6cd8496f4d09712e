import { ChangeNotifier } from '#core/change_notifier.ts';
import { isYoungerThan } from '#core/days.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import type { Files, Preferences } from '#platform/platform.ts';
import { contentKey, type TmdbTitle, tmdbKind } from '../records/title_kind.ts';
import { type TmdbApi, TmdbHttpError } from '../tmdb/tmdb_api.ts';
import { originalTitleOf, titleOf } from '../tmdb/tmdb_records.ts';
import { lastsDays, SavedMap } from './saved_map.ts';

/** Where earlier versions kept the names. */
const EARLIER_TITLES = 'original_title_resolver_v1';
const MOST_SAVED = 4000;
const NOTIFY_MS = 100;
const SAVE_MS = 2000;
/** After a lookup that got no response, the title may be looked up again this much later. */
const RETRY_MS = 30_000;

interface OriginalTitleResolverOptions {
  /** Not shared with the TMDB client, whose requests must not queue behind hundreds of these. */
  api: Pick<TmdbApi, 'get' | 'hasFilmData' | 'dispose'>;
  files: Pick<Files, 'read' | 'write'>;
  preferences?: Pick<Preferences, 'getText' | 'remove'>;
  /** Receives the TMDB path of the wide picture, which the same answer names. */
  onBackdrop?: (title: TmdbTitle, path: string) => void;
}

/** Learns the original names of titles, and keeps them across restarts. */
export class OriginalTitleResolver extends ChangeNotifier {
  /** Empty if TMDB names none. */
  readonly #titles: SavedMap<string>;
  /** What has been replaced in this run. Heroes that are on the screen keep their names. */
  readonly #former = new Map<string, string>();
  /** Keys that are being looked up, or to which TMDB has responded in this run. */
  readonly #requested = new Set<string>();
  /** When the last lookup of a key failed. */
  readonly #failedAt = new Map<string, number>();
  #notifyTimer: ReturnType<typeof setTimeout> | undefined;
  #isNotificationPending = false;
  #loading: Promise<void> | null = null;

  constructor(private readonly options: OriginalTitleResolverOptions) {
    super();
    this.#titles = new SavedMap({
      files: options.files,
      path: 'cache/tmdb_original_names.json',
      mostEntries: MOST_SAVED,
      saveDelayMs: SAVE_MS,
      read: (json) => (typeof json === 'string' ? json : null),
      lastsDays: (title) => lastsDays(title !== ''),
    });
  }

  /** Reads what earlier runs have found out. */
  load() {
    this.#loading ??= this.#readSaved();
    return this.#loading;
  }

  originalTitleFor(tmdbId: number, kind: TitleKind) {
    const key = contentKey(kind, tmdbId);
    return (this.#former.get(key) ?? this.#titles.get(key)) || null;
  }

  /** Whether a hero can stop waiting: the name is known, its lookup has failed, or there is none. */
  isResolverSettled(tmdbId: number, kind: TitleKind) {
    const key = contentKey(kind, tmdbId);
    return this.#titles.get(key) !== undefined || this.#failedAt.has(key) || !this.options.api.hasFilmData;
  }

  /** Entries without a TMDB id or kind are skipped. */
  enqueueTitles(titles: Iterable<{ readonly tmdbId: number | null; readonly kind: TitleKind | null }>) {
    for (const { tmdbId, kind } of titles) if (tmdbId && kind) this.enqueueTitle(tmdbId, kind);
  }

  enqueueTitle(tmdbId: number, kind: TitleKind) {
    const key = contentKey(kind, tmdbId);
    if (tmdbId < 1) return;
    void this.load();
    if (!this.options.api.hasFilmData) return;
    if (this.#requested.has(key)) return;
    if (isYoungerThan(RETRY_MS, this.#failedAt.get(key) ?? 0)) return;
    this.#requested.add(key);
    void this.#lookUp(key, { kind, tmdbId });
  }

  override dispose() {
    clearTimeout(this.#notifyTimer);
    this.#titles.dispose();
    this.options.api.dispose();
    super.dispose();
  }

  async #readSaved() {
    await this.#titles.load();
    const { preferences } = this.options;
    const earlier = parseJson(preferences?.getText(EARLIER_TITLES));
    if (isObject(earlier)) {
      this.#titles.takeOver(
        Object.entries(earlier).flatMap(([key, title]) => (textOf(title) ? [[key, textOf(title)!]] : [])),
      );
      void preferences?.remove(EARLIER_TITLES).catch(ignoreExpectedFailure);
    }
    this.#notifyThrottled();
  }

  async #lookUp(key: string, title: TmdbTitle) {
    await this.load();
    const known = this.#titles.get(key);
    if (known !== undefined && !this.#titles.isOld(key)) return;
    try {
      const path = `/${tmdbKind(title.kind)}/${title.tmdbId}`;
      const details = await this.options.api.get(path, { language: 'en-US' });
      if (this.isDisposed) return;
      if (known) this.#former.set(key, known);
      this.#titles.set(key, originalTitleOf(details) ?? titleOf(details) ?? '');
      const backdrop = textOf(details.backdrop_path);
      if (backdrop) this.options.onBackdrop?.(title, backdrop);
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
}
