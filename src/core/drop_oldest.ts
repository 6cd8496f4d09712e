/** Leaves only the newest entries: those that were set last. */
export function dropOldest<Key>(entries: Map<Key, unknown>, most: number) {
  for (const oldest of entries.keys()) {
    if (entries.size <= most) return;
    entries.delete(oldest);
  }
}
