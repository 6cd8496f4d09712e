import type { Failure } from '#platform/contract.ts';
import { AskAgain, type AskAgainOptions } from './ask_again.ts';
import { ChangeNotifier } from './change_notifier.ts';
import { isYoungerThan } from './days.ts';
import { Latest, type PendingRequest } from './latest.ts';
import { ignoreExpectedFailure, toFailure } from './services/failure.ts';

export type ResourceState<Value> =
  | { readonly kind: 'idle' }
  | { readonly kind: 'loading' }
  /** `failure` is set when the last refresh failed and an older value is still shown. */
  | {
      readonly kind: 'ready';
      readonly value: Value;
      readonly isRefreshing: boolean;
      readonly failure: Failure | null;
    }
  | { readonly kind: 'failed'; readonly failure: Failure };

/** Keeps a resource's value on the device between runs. `storedInCache` builds the usual one. */
export interface StoredCopy<Value, Scope> {
  read(scope: Scope): Promise<{ value: Value; ageMs: number } | null>;
  write(scope: Scope, value: Value): Promise<unknown>;
}

export interface ResourceOptions<Value, Scope> {
  /**
   * Whom the data belongs to right now: an id, or a plain record of ids. Null means
   * that there is nothing to load.
   */
  scope: () => Scope | null;
  fetch: (scope: Scope, signal: AbortSignal) => Promise<Value>;
  /**
   * `load()` sends no request while the value is younger than this. By default a fetched value never expires.
   */
  maxAgeMs?: number;
  stored?: StoredCopy<Value, Scope>;
  /**
   * False for a response that lacks a part which may come later. It is shown, but not stored, and is requested again as
   * after a failure.
   */
  isWhole?: (value: Value) => boolean;
  /**
   * Repeats a failed load while a page in front watches (`useAskAgain`), after pauses that double. Until one succeeds,
   * the failure stays on screen, and `load()` sends nothing during a pause. Only `refresh()` begins visibly anew.
   */
  askAgain?: Omit<AskAgainOptions, 'ask'>;
}

const IDLE = { kind: 'idle' } as const;

/**
 * One piece of loaded data that belongs to a playlist, profile, account or language. It shows the
 * stored copy first, shares a running request, and never shows or stores a response under another scope
 * than it was requested for.
 */
export class Resource<Value, Scope = string> extends ChangeNotifier {
  #state: ResourceState<Value> = IDLE;
  #scopeKey: string | null = null;
  /** Null while the value has to be fetched whatever its age. */
  #fetchedAt: number | null = null;
  #running: Promise<void> | null = null;
  /** Local changes that the response of the running request may not contain yet. */
  #changes: ((value: Value) => Value)[] = [];
  readonly #requests = new Latest();
  readonly #again: AskAgain | null;

  constructor(private readonly options: ResourceOptions<Value, Scope>) {
    super();
    this.#again = options.askAgain ? new AskAgain({ ...options.askAgain, ask: () => this.load() }) : null;
  }

  /** Idle as soon as the scope has changed, even before anyone calls `reset()` or `load()`. */
  get state(): ResourceState<Value> {
    return this.#isInScope() ? this.#state : IDLE;
  }
  get value(): Value | undefined {
    const { state } = this;
    return state.kind === 'ready' ? state.value : undefined;
  }
  get isLoading() {
    const { state } = this;
    return state.kind === 'loading' || (state.kind === 'ready' && state.isRefreshing);
  }
  /** True while the value is young enough for `load()` to send no request. */
  get isFresh() {
    const { maxAgeMs = Number.POSITIVE_INFINITY } = this.options;
    return this.#isInScope() && this.#fetchedAt !== null && isYoungerThan(maxAgeMs, this.#fetchedAt);
  }

  /**
   * Fetches unless the value is fresh or a request is running. Never rejects: a failure ends up in `state`.
   */
  load(): Promise<void> {
    if (!this.#isInScope()) this.reset();
    const needsNone = this.isFresh || this.#again?.isPausing;
    return this.#running ?? (needsNone ? Promise.resolve() : this.#start({ force: false }));
  }

  /** Lets a failed load repeat itself until the returned function is called. `useAskAgain` does so for a page in front. */
  watch() {
    return this.#again?.watch() ?? (() => {});
  }

  /** Fetches now, replacing a running request. The present value stays visible meanwhile. */
  refresh(): Promise<void> {
    if (!this.#isInScope()) this.reset();
    return this.#start({ force: true });
  }

  /** Makes the next `load()` fetch. */
  invalidate() {
    this.#fetchedAt = null;
  }

  /**
   * Changes the value and its stored copy, for example after a successful save. The change is applied again
   * to the response of a running request, so applying it twice must be harmless.
   */
  update(change: (value: Value) => Value) {
    const scope = this.options.scope();
    if (scope === null || !this.#isInScope()) return;
    if (this.#running !== null) this.#changes.push(change);
    if (this.#state.kind !== 'ready') return;
    const value = change(this.#state.value);
    this.#store(scope, value);
    this.#show({ ...this.#state, value });
  }

  /** Cancels the running request and forgets the value. The stored copy stays. */
  reset() {
    this.#requests.cancel();
    this.#again?.reset();
    this.#running = this.#fetchedAt = this.#scopeKey = null;
    this.#changes = [];
    if (this.#state !== IDLE) this.#show(IDLE);
  }

  override dispose() {
    this.#requests.cancel();
    this.#again?.reset();
    super.dispose();
  }

  #start({ force }: { force: boolean }) {
    const scope = this.options.scope();
    if (scope === null || this.isDisposed) return Promise.resolve();
    this.#scopeKey = JSON.stringify(scope);
    const request = this.#requests.next();
    // A caller whose request was replaced waits for the one that replaced it.
    const running: Promise<void> = this.#run(scope, request, force).then(async () => {
      if (this.#running !== running) await this.#running;
    });
    this.#running = running;
    const state = this.#state;
    const keepsFailure = state.kind === 'failed' && this.#again !== null && !force;
    if (state.kind === 'ready') this.#show({ ...state, isRefreshing: true });
    else if (!keepsFailure) this.#show({ kind: 'loading' });
    return running;
  }

  async #run(scope: Scope, request: PendingRequest, force: boolean) {
    const { stored, fetch } = this.options;
    if (stored && this.#state.kind !== 'ready') {
      const copy = await stored.read(scope).catch(ignoreExpectedFailure);
      if (!this.#isWanted(request)) return;
      if (copy) {
        this.#fetchedAt = Date.now() - copy.ageMs;
        const ready = { kind: 'ready', value: this.#withChanges(copy.value), failure: null } as const;
        if (!force && this.isFresh) return this.#finish({ ...ready, isRefreshing: false });
        this.#show({ ...ready, isRefreshing: true });
      }
    }
    // The wrapper turns a `fetch` that throws synchronously into a rejection.
    const result = await (async () => ({ value: await fetch(scope, request.signal) }))().catch((error) =>
      request.isCurrent ? { failure: toFailure(error) } : null,
    );
    if (!result || !this.#isWanted(request)) return;
    if ('value' in result) {
      const value = this.#withChanges(result.value);
      const isWhole = this.#isWhole(value);
      this.#fetchedAt = isWhole ? Date.now() : null;
      this.#store(scope, value);
      if (isWhole) this.#again?.reset();
      else this.#again?.failed();
      this.#finish({ kind: 'ready', value, isRefreshing: false, failure: null });
    } else if (this.#state.kind === 'ready') {
      this.#fetchedAt = null;
      this.#again?.failed(result.failure);
      this.#finish({ ...this.#state, isRefreshing: false, failure: result.failure });
    } else {
      this.#again?.failed(result.failure);
      this.#finish({ kind: 'failed', failure: result.failure });
    }
  }

  #isWanted(request: PendingRequest) {
    if (request.isCurrent && !this.#isInScope()) this.reset();
    return request.isCurrent;
  }

  #isInScope() {
    return this.#scopeKey === JSON.stringify(this.options.scope());
  }

  #withChanges(value: Value) {
    return this.#changes.reduce((changed, change) => change(changed), value);
  }

  #isWhole(value: Value) {
    return this.options.isWhole?.(value) ?? true;
  }

  #store(scope: Scope, value: Value) {
    if (!this.#isWhole(value)) return;
    void this.options.stored?.write(scope, value).catch(ignoreExpectedFailure);
  }

  #finish(state: ResourceState<Value>) {
    this.#running = null;
    this.#changes = [];
    this.#show(state);
  }

  #show(state: ResourceState<Value>) {
    this.#state = state;
    this.notifyListeners();
  }
}
