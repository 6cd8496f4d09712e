import type { AppNavigator } from './navigator.ts';

/** What browsers take for a user gesture. */
const GESTURES = ['mousedown', 'pointerup', 'touchend', 'keydown'];

/**
 * Makes the browser's (and Android's) back button act like the Back key. Each page gets a history
 * entry when it opens, because browsers skip entries that were added without a user gesture since
 * the last use of that button.
 */
export function connectBrowserBackButton(navigator: AppNavigator) {
  const entryNow = () => (history.state as { page?: number } | null)?.page ?? 0;
  // History entries survive a reload, but the pages do not.
  let entry = entryNow();
  let highest = entry;
  let isMoving = false;
  let hasGesture = false;

  const move = (steps: number) => {
    isMoving = true;
    history.go(steps);
  };
  const follow = () => {
    if (isMoving) return;
    // A home page that intercepts Back needs an extra entry.
    const wanted = navigator.routes.length - 1 + (navigator.isHomeIntercepted ? 1 : 0);
    if (wanted < entry) move(wanted - entry);
    // Without a gesture the entries of closed pages serve again. A new one is better: on the way to an old
    // one, the browser ignores its back button.
    else if (wanted > entry && highest > entry && !hasGesture) move(Math.min(wanted, highest) - entry);
    else
      while (entry < wanted) {
        entry++;
        highest = entry;
        history.pushState({ page: entry }, '');
      }
  };
  const arrive = () => {
    const isOwn = isMoving;
    const isBack = entryNow() < entry;
    entry = entryNow();
    isMoving = false;
    if (!isOwn) hasGesture = false;
    if (!isOwn && isBack) navigator.back();
    follow();
  };

  const noteGesture = () => {
    hasGesture = true;
  };
  for (const gesture of GESTURES) addEventListener(gesture, noteGesture, true);
  addEventListener('popstate', arrive);
  const stopFollowing = navigator.subscribe(follow);
  follow();
  return () => {
    for (const gesture of GESTURES) removeEventListener(gesture, noteGesture, true);
    removeEventListener('popstate', arrive);
    stopFollowing();
  };
}
