import { ChangeNotifier } from '#core/change_notifier.ts';
import { listFailureKey } from '#core/net/failure_messages.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { Failure } from '#platform/contract.ts';

const SHOWN_DONE_MS = 4000;

/** Reloads all lists of the active playlist on request. It continues after the panel has closed. */
export class CatalogueRefresh extends ChangeNotifier {
  #state: 'idle' | 'refreshing' | 'done' = 'idle';
  #running: Promise<boolean> | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #failure: Failure | null = null;

  constructor(
    private readonly reloadLists: () => Promise<Failure | null>,
    private readonly clearOtherCopies: () => Promise<unknown>,
  ) {
    super();
  }

  get state() {
    return this.#state;
  }

  get isRefreshingAll() {
    return this.#state === 'refreshing';
  }

  /** The text that says why the last refresh has failed. */
  get failureKey() {
    return listFailureKey(this.#failure);
  }

  /** Resolves with whether every list was loaded. A call during a refresh joins that one. */
  refreshCatalogueNow() {
    this.#running ??= this.#refreshAll();
    return this.#running;
  }

  /** Clears the cache, but only once the new lists are there: the provider may be away. */
  async renewCache() {
    const isDone = await this.refreshCatalogueNow();
    if (isDone) await this.clearOtherCopies().catch(ignoreExpectedFailure);
    return isDone;
  }

  async #refreshAll() {
    this.#show('refreshing');
    this.#failure = await this.reloadLists().catch(toFailure);
    const isDone = !this.#failure;
    this.#running = null;
    this.#show(isDone ? 'done' : 'idle');
    if (isDone) this.#timer = setTimeout(() => this.#show('idle'), SHOWN_DONE_MS);
    return isDone;
  }

  override dispose() {
    clearTimeout(this.#timer);
    super.dispose();
  }

  #show(state: 'idle' | 'refreshing' | 'done') {
    clearTimeout(this.#timer);
    this.#state = state;
    this.notifyListeners();
  }
}
