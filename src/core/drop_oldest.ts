/** Keeps only the `most` entries that were inserted last. */
export function dropOldest<Key>(entries: Map<Key, unknown>, most: number) {
  for (const oldest of entries.keys()) {
    if (entries.size <= most) return;
    entries.delete(oldest);
  }
}
