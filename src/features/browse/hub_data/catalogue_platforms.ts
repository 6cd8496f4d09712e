import { ChangeNotifier } from '#core/change_notifier.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { Resource } from '#core/resource.ts';
import { toFailure } from '#core/services/failure.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import type { PlatformCatalogue } from '#provider/catalogue/platform_catalogue.ts';
import type { ProviderWork } from '#provider/provider_work.ts';

const FRESH_MS = 20 * HOUR_MS;
const USABLE_MS = 14 * DAY_MS;
const LONGEST_RETRY_MS = 30 * MINUTE_MS;
const REQUEST_MS = 45_000;
const log = createLog('CataloguePlatforms');

export interface CataloguePlatformsParts {
  http: Pick<BackendClient, 'get'>;
  files: Pick<Files, 'read' | 'write' | 'facts'>;
  work: Pick<ProviderWork, 'run'>;
  language: () => string;
}

/** The platform catalogue of films or of series in one language, kept in a file between runs. */
export class CataloguePlatforms extends ChangeNotifier {
  readonly #catalogue: Resource<PlatformCatalogue>;
  #retry: { key: string; failures: number; timer: ReturnType<typeof setTimeout> | null } | null = null;

  constructor(
    private readonly type: 'movie' | 'tv',
    private readonly parts: CataloguePlatformsParts,
  ) {
    super();
    this.#catalogue = new Resource({
      scope: () => this.#key,
      maxAgeMs: FRESH_MS,
      fetch: (key, signal) => this.#fetch(key, signal),
      // `#fetch` stores the body as it was received.
      stored: { read: (key) => this.#readFile(key), write: async () => {} },
    });
    this.#catalogue.subscribe(() => this.notifyListeners());
  }

  get catalogue() {
    return this.#catalogue.value ?? null;
  }

  /** True while the first request runs. The retries of a failed one count as no sign that anything will come. */
  get isAwaited() {
    return this.#catalogue.state.kind === 'loading' && this.#retry?.failures === 0;
  }

  /** Makes no request while the copy is fresh or a retry is scheduled. Failures are retried after 2 to 30 minutes. */
  async ensureCatalogueLoaded() {
    const key = this.#key;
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
      Math.min(2 ** retry.failures * MINUTE_MS, LONGEST_RETRY_MS),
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

  get #key() {
    return `${this.type}_${this.parts.language()}`;
  }

  async #fetch(key: string, signal: AbortSignal) {
    const { http, files, work } = this.parts;
    const path = pathTo('/catalog/platforms', { type: this.type });
    const headers = { 'Accept-Language': key.slice(this.type.length + 1) };
    const { status, bytes } = await http.get(path, { headers, timeoutMs: REQUEST_MS, signal });
    const catalogue = status === 200 ? await work.run('decodePlatformCatalogue', bytes, signal) : null;
    if (!catalogue) {
      log(`HTTP ${status} without a catalogue`);
      throw new Failure('unavailable');
    }
    await files
      .write(platformCatalogueFile(key), bytes)
      .catch((error) => log('not stored:', toFailure(error).code));
    return catalogue;
  }

  async #readFile(key: string) {
    const { files, work } = this.parts;
    const path = platformCatalogueFile(key);
    const facts = await files.facts(path);
    const ageMs = facts ? Math.max(0, Date.now() - facts.modifiedAt) : Number.POSITIVE_INFINITY;
    if (ageMs > USABLE_MS) return null;
    const value = await work.run('decodePlatformCatalogue', await files.read(path));
    return value && { value, ageMs };
  }
}

const platformCatalogueFile = (key: string): FilePath => `cache/catalog_platforms_${key}.json`;
