/** A step from one value of an object to the next. */
class Branch {
  place: number | null = null;
  readonly #next = new Map<unknown, Branch>();

  to(value: unknown) {
    let next = this.#next.get(value);
    if (!next) {
      next = new Branch();
      this.#next.set(value, next);
    }
    return next;
  }
}

/** Finds objects that differ only in some fields. JSON as a key would take five times as long. */
export class KnownPatterns {
  readonly #root = new Branch();
  #count = 0;

  /** Of a list in an ignored field, the length counts. */
  constructor(private readonly ignored: ReadonlySet<string>) {}

  /** The place of the object's pattern in the order in which they were first seen. */
  find(object: object) {
    let branch = this.#root;
    for (const key in object) {
      const value = (object as Record<string, unknown>)[key];
      const isIgnored = this.ignored.has(key);
      if (isIgnored && !Array.isArray(value)) continue;
      branch = branch.to(key).to(Array.isArray(value) ? value.length : value);
      if (Array.isArray(value) && !isIgnored) for (const element of value) branch = branch.to(element);
    }
    const isNew = branch.place === null;
    branch.place ??= this.#count++;
    return { place: branch.place, isNew };
  }
}
