import { ChangeNotifier } from '#core/change_notifier.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkSuccess, isFinalRefusal } from '#core/net/response_envelope.ts';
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
const LONGEST_PAUSE_MS = 30 * MINUTE_MS;
const REQUEST_MS = 45_000;
/** How many requests the screens wait for. */
const MOST_AWAITED = 2;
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
  /** The language and the playlist of the last request. */
  #key: string | null = null;
  #failures = 0;

  constructor(
    kind: TitleKind,
    private readonly parts: CataloguePlatformsParts,
  ) {
    super();
    this.#type = tmdbKind(kind);
    this.#catalogue = new Resource({
      scope: () => ({ language: parts.language(), playlistId: parts.playlistId() }),
      maxAgeMs: FRESH_MS,
      fetch: async (scope, signal) => {
        try {
          return await this.#fetch(scope, signal);
        } catch (error) {
          if (!signal.aborted) this.#failures = isFinalRefusal(error) ? MOST_AWAITED : this.#failures + 1;
          throw error;
        }
      },
      askAgain: { longestMs: LONGEST_PAUSE_MS },
      // `#fetch` stores the body as it was received.
      stored: { read: (scope) => this.#readFile(scope), write: async () => {} },
    });
    this.#catalogue.subscribe(() => this.notifyListeners());
  }

  get catalogue() {
    return this.#catalogue.value ?? null;
  }

  /**
   * True until the first request has been answered or finally refused, or has failed twice. Later
   * retries may never bring anything.
   */
  get isAwaited() {
    const { kind } = this.#catalogue.state;
    return (kind === 'loading' || kind === 'failed') && this.#failures < MOST_AWAITED;
  }

  /** Makes no request while the copy is fresh, or soon after a failure. */
  async ensureCatalogueLoaded() {
    const key = `${this.parts.language()} ${this.parts.playlistId()}`;
    if (this.#key !== key) this.reset();
    this.#key = key;
    await this.#catalogue.load();
  }

  /** Lets a failed request repeat itself until the returned function is called. */
  watch() {
    return this.#catalogue.watch();
  }

  /** Stops the request and the retries. The file stays. */
  reset() {
    this.#failures = 0;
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
    const answer = await http.get(path, { headers, timeoutMs: REQUEST_MS, signal });
    checkSuccess(answer);
    const catalogue = await work.run('decodePlatformCatalogue', answer.bytes, signal);
    if (!catalogue) throw new Failure('format');
    await files
      .write(this.#fileOf(scope), answer.bytes)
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
