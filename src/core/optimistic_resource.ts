import { Resource, type ResourceOptions } from './resource.ts';
import { ignoreExpectedFailure } from './services/failure.ts';
import { Turns } from './turns.ts';

type Change<Value> = (value: Value) => Value;

/** A local change that is shown although the backend has not confirmed it yet. */
export interface PendingChange<Value> {
  /** False once it was confirmed or reverted, and after a reset or a change of scope. */
  readonly isOpen: boolean;
  /** Makes the change part of the value, followed by `also`. */
  confirm(also?: Change<Value>): void;
  /** Takes the change back, and says that it was refused if it is still open. */
  revert(): void;
}

interface Edit<Value> {
  readonly scopeKey: string;
  readonly change: Change<Value>;
  /** Confirmed before anything was loaded, so it stays in view until a response contains it. */
  readonly isConfirmed: boolean;
}

interface OptimisticOptions<Value, Scope> extends ResourceOptions<Value, Scope> {
  /** Stands for the value until one is loaded, and returns the same object each time. */
  placeholder: () => Value;
  /** Tells the viewer, who may have left the screen, that a change did not hold. */
  onRefused: () => void;
}

interface EditOptions {
  /** For a change that the viewer has not asked for, or that is a part of another. */
  isSilent?: boolean;
}

/**
 * A resource with optimistic changes. They are kept apart from the loaded value and applied on top
 * of it, so a reload cannot undo them and a refusal restores exactly what was there. Applying a
 * change twice must be harmless.
 */
export class OptimisticResource<Value, Scope = string> extends Resource<Value, Scope> {
  readonly #scope: () => Scope | null;
  readonly #placeholder: () => Value;
  readonly #onRefused: () => void;
  readonly #turns = new Turns();
  #edits: readonly Edit<Value>[] = [];
  #memo?: { base: Value; edits: readonly Edit<Value>[]; scopeKey: string; shown: Value };

  constructor(options: OptimisticOptions<Value, Scope>) {
    super(options);
    this.#scope = options.scope;
    this.#placeholder = options.placeholder;
    this.#onRefused = options.onRefused;
  }

  /** The value with all pending changes. It is the same object until something changes. */
  get shown(): Value {
    const [base, edits, scopeKey] = [this.value ?? this.#placeholder(), this.#edits, this.#scopeKey];
    const memo = this.#memo;
    if (memo?.base === base && memo.edits === edits && memo.scopeKey === scopeKey) return memo.shown;
    const shown = edits.reduce(
      (value, edit) => (edit.scopeKey === scopeKey ? edit.change(value) : value),
      base,
    );
    this.#memo = { base, edits, scopeKey, shown };
    return shown;
  }

  /**
   * Shows `change` at once, and keeps it if `send` resolves. Requests with the same `key` are sent in order.
   * Resolves to false if the request failed or the scope changed meanwhile.
   */
  async edit(key: string, change: Change<Value>, send: () => Promise<unknown>) {
    const pending = this.begin(change);
    const isSent = await this.#turns.take(key, async () => {
      if (!pending.isOpen) return false;
      return (await send().then(() => true, ignoreExpectedFailure)) === true;
    });
    if (isSent && pending.isOpen) {
      pending.confirm();
      return true;
    }
    pending.revert();
    return false;
  }

  /** Shows `change` until the caller confirms or reverts it. */
  begin(change: Change<Value>, { isSilent = false }: EditOptions = {}): PendingChange<Value> {
    // The first load resets the resource, which must not drop this change.
    if (this.state.kind === 'idle') void this.load();
    const edit = { scopeKey: this.#scopeKey, change, isConfirmed: false };
    const isOpen = () => !this.isDisposed && this.#edits.includes(edit) && edit.scopeKey === this.#scopeKey;
    this.#setEdits([...this.#edits, edit]);
    return {
      get isOpen() {
        return isOpen();
      },
      confirm: (also = (value) => value) => {
        if (isOpen()) this.#confirm(edit, (value) => also(change(value)));
      },
      revert: () => {
        const isRefused = isOpen();
        this.#setEdits(this.#edits.filter((each) => each !== edit));
        if (isRefused && !isSilent) this.#onRefused();
      },
    };
  }

  override reset() {
    const hadEdits = this.#edits.length > 0;
    this.#edits = [];
    super.reset();
    if (hadEdits) this.notifyListeners();
  }

  protected override notifyListeners() {
    const { state } = this;
    const isFresh = state.kind === 'ready' && !state.isRefreshing && !state.failure;
    if (isFresh && this.#edits.some((edit) => edit.isConfirmed))
      this.#edits = this.#edits.filter((edit) => !edit.isConfirmed);
    super.notifyListeners();
  }

  get #scopeKey() {
    return JSON.stringify(this.#scope());
  }

  #confirm(edit: Edit<Value>, change: Change<Value>) {
    const kept = this.value === undefined ? [{ ...edit, change, isConfirmed: true }] : [];
    this.#edits = this.#edits.flatMap((each) => (each === edit ? kept : [each]));
    this.update(change);
    if (kept.length > 0) this.notifyListeners();
  }

  #setEdits(edits: readonly Edit<Value>[]) {
    this.#edits = edits;
    this.notifyListeners();
  }
}
