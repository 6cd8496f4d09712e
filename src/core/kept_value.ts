/**
 * A value that is made again only when one of its inputs has changed. Inputs are compared by identity, so lists
 * count as the same until they are replaced. Callers get the same value until then, which makes it usable as a
 * selector.
 */
export class KeptValue<Value> {
  #kept: { readonly inputs: readonly unknown[]; readonly value: Value } | null = null;

  get(inputs: readonly unknown[], make: () => Value): Value {
    const kept = this.#kept;
    const isCurrent =
      kept?.inputs.length === inputs.length && inputs.every((input, at) => Object.is(input, kept.inputs[at]));
    if (isCurrent) return kept.value;
    const value = make();
    this.#kept = { inputs, value };
    return value;
  }

  /** The next call makes the value again. */
  drop() {
    this.#kept = null;
  }
}
