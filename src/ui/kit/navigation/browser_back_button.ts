import type { AppNavigator } from './navigator.ts';

/**
 * Back of the browser (and of an Android phone) does what the Back key does. The history gets one entry for each open
 * page; entries added later, without a touch of the viewer, would be skipped by browsers.
 */
export function connectBrowserBackButton(navigator: AppNavigator) {
  const entryNow = () => (history.state as { page?: number } | null)?.page ?? 0;
  // After a reload the entries are still there, the pages are not.
  let entry = entryNow();
  let highest = entry;
  let isMoving = false;

  const move = (steps: number) => {
    isMoving = true;
    history.go(steps);
  };
  const follow = () => {
    if (isMoving) return;
    // A home page that deals with Back needs an entry to leave.
    const wanted = navigator.routes.length - 1 + (navigator.isHomeIntercepted ? 1 : 0);
    if (wanted < entry) move(wanted - entry);
    else if (wanted > entry && highest > entry) move(Math.min(wanted, highest) - entry);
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
    if (!isOwn && isBack) navigator.back();
    follow();
  };

  addEventListener('popstate', arrive);
  const stopFollowing = navigator.subscribe(follow);
  follow();
  return () => {
    removeEventListener('popstate', arrive);
    stopFollowing();
  };
}
