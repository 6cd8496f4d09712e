/**
 * The members of `after` that differ from `before`. An editor sends only these, because another device may
 * have changed the rest of the record since it was read.
 */
export const changesOf = <Record extends object>(
  before: { readonly [Name in keyof Record]?: unknown },
  after: Record,
) =>
  Object.fromEntries(
    Object.entries(after).filter(([name, value]) => value !== before[name as keyof Record]),
  ) as Partial<Record>;
