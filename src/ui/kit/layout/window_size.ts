import { useSyncExternalStore } from 'react';

const followers = new Set<() => void>();
/**
 * Kept while somebody follows it: React asks after each change of the page, and each
 * answer would lay the page out.
 */
let size: { width: number; height: number } | null = null;

/** Redraws when the window changes its size; in logical pixels. */
export function useWindowSize() {
  const width = useSyncExternalStore(followSize, () => readSize().width);
  const height = useSyncExternalStore(followSize, () => readSize().height);
  return { width, height };
}

function readSize() {
  const now = size ?? { width: innerWidth, height: innerHeight };
  if (followers.size > 0) size = now;
  return now;
}

function followSize(follower: () => void) {
  if (followers.size === 0) addEventListener('resize', forgetSize);
  followers.add(follower);
  return () => {
    followers.delete(follower);
    if (followers.size > 0) return;
    removeEventListener('resize', forgetSize);
    size = null;
  };
}

function forgetSize() {
  size = null;
  for (const tell of followers) tell();
}
