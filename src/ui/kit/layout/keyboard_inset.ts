import { useSyncExternalStore } from 'react';

/**
 * How much of the page the keyboard on the screen covers. Most browsers shrink the
 * page instead: then it is 0.
 */
export function useKeyboardInset() {
  return useSyncExternalStore(follow, () => {
    const view = globalThis.visualViewport;
    return view && view.scale === 1 ? Math.max(0, Math.round(innerHeight - view.height - view.offsetTop)) : 0;
  });
}

function follow(listener: () => void) {
  const view = globalThis.visualViewport;
  view?.addEventListener('resize', listener);
  view?.addEventListener('scroll', listener);
  return () => {
    view?.removeEventListener('resize', listener);
    view?.removeEventListener('scroll', listener);
  };
}
