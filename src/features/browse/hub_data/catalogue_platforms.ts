import { ChangeNotifier } from '#core/change_notifier.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { Resource } from '#core/resource.ts';
import { toFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { tmdbKind } from '#features/metadata';
import { Failure, type FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import type { PlatformCatalogue } from '#provider/catalogue/platform_catalogue.ts';
import type { ProviderWork } from '#provider/provider_work.ts';

const FRESH_MS = 20 * HOUR_MS;
const USABLE_MS = 14 * DAY_MS;
const FIRST_RETRY_MS = 3000;
const LONGEST_RETRY_MS = 30 * MINUTE_MS;
const REQUEST_MS = 45_000;
const FILES = 'cache/catalog_platforms_';
const log = createLog('CataloguePlatforms');

export interface CataloguePlatformsParts {
  http: Pick<BackendClient, 'get'>;
  files: Pick<Files, 'read' | 'write' | 'facts' | 'list' | 'delete'>;
  work: Pick<ProviderWork, 'run'>;
  language: () => string;
  /** What the backend answers depends on whose titles the film data describes. */
  playlistId: () => string;
}

interface Scope {
  readonly language: string;
  readonly playlistId: string;
}

/** The platform catalogue of films or of series in one language, kept in a file between runs. */
export class CataloguePlatforms extends ChangeNotifier {
  readonly #type: ReturnType<typeof tmdbKind>;
  readonly #catalogue: Resource<PlatformCatalogue, Scope>;
  #retry: { key: string; failures: number; timer: ReturnType<typeof setTimeout> | null } | null = null;

  constructor(
    kind: TitleKind,
    private readonly parts: CataloguePlatformsParts,
  ) {
    super();
    this.#type = tmdbKind(kind);
    this.#catalogue = new Resource({
      scope: () => ({ language: parts.language(), playlistId: parts.playlistId() }),
      maxAgeMs: FRESH_MS,
      fetch: (scope, signal) => this.#fetch(scope, signal),
      // `#fetch` stores the body as it was received.
      stored: { read: (scope) => this.#readFile(scope), write: async () => {} },
    });
    this.#catalogue.subscribe(() => this.notifyListeners());
  }

  get catalogue() {
    return this.#catalogue.value ?? null;
  }

  /**
   * True until the first request has been answered, or has failed twice. Later
   * retries may never bring anything.
   */
  get isAwaited() {
    const { kind } = this.#catalogue.state;
    const failures = this.#retry?.failures;
    return (
      (kind === 'loading' && failures === 0) || ((kind === 'loading' || kind === 'failed') && failures === 1)
    );
  }

  /**
   * Makes no request while the copy is fresh or a retry is scheduled. One failure says little and is retried
   * after seconds, further ones after 2 to 30 minutes.
   */
  async ensureCatalogueLoaded() {
    const key = `${this.parts.language()} ${this.parts.playlistId()}`;
    if (this.#retry?.key !== key) this.reset();
    this.#retry ??= { key, failures: 0, timer: null };
    const retry = this.#retry;
    if (retry.timer !== null || this.#catalogue.isLoading) return;
    await this.#catalogue.load();
    const { state } = this.#catalogue;
    if (retry !== this.#retry) return;
    retry.failures = 'failure' in state && state.failure ? retry.failures + 1 : 0;
    if (retry.failures === 0) return;
    retry.timer = setTimeout(
      () => {
        retry.timer = null;
        void this.ensureCatalogueLoaded();
      },
      retry.failures === 1
        ? FIRST_RETRY_MS
        : Math.min(2 ** (retry.failures - 1) * MINUTE_MS, LONGEST_RETRY_MS),
    );
  }

  /** Stops the request and the retries. The file stays. */
  reset() {
    clearTimeout(this.#retry?.timer ?? undefined);
    this.#retry = null;
    this.#catalogue.reset();
  }

  override dispose() {
    this.reset();
    super.dispose();
  }

  async #fetch(scope: Scope, signal: AbortSignal) {
    const { http, files, work } = this.parts;
    const path = pathTo('/catalog/platforms', { type: this.#type });
    const headers = { 'Accept-Language': scope.language };
    const { status, bytes } = await http.get(path, { headers, timeoutMs: REQUEST_MS, signal });
    const catalogue = status === 200 ? await work.run('decodePlatformCatalogue', bytes, signal) : null;
    if (!catalogue) {
      log(`HTTP ${status} without a catalogue`);
      throw new Failure('unavailable');
    }
    await files
      .write(this.#fileOf(scope), bytes)
      .then(() => this.#deleteUnusable())
      .catch((error) => log('not stored:', toFailure(error).code));
    return catalogue;
  }

  async #readFile(scope: Scope) {
    const { files, work } = this.parts;
    const path = this.#fileOf(scope);
    const facts = await files.facts(path);
    const ageMs = Date.now() - (facts?.modifiedAt ?? 0);
    if (ageMs > USABLE_MS) return null;
    const value = await work.run('decodePlatformCatalogue', await files.read(path));
    return value && { value, ageMs: ageMs < 0 ? Number.POSITIVE_INFINITY : ageMs };
  }

  #fileOf({ language, playlistId }: Scope): FilePath {
    return `${FILES}${this.#type}_${language}_${playlistId.replace(/[^\w-]/g, '_')}.json`;
  }

  /** Nobody else deletes the files of former playlists and languages. */
  async #deleteUnusable() {
    const { files } = this.parts;
    for (const { path, modifiedAt } of await files.list('cache/'))
      if (path.startsWith(FILES) && Date.now() - modifiedAt > USABLE_MS) await files.delete(path);
  }
}
