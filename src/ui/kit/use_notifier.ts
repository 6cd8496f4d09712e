import { useSyncExternalStore } from 'react';
import type { ChangeNotifier } from '#core/change_notifier.ts';

/**
 * Selects a value from a store and re-renders only when it changes. The selector must return something the
 * store keeps, never a fresh list or object.
 */
export function useNotifier<Store extends ChangeNotifier, Shown>(
  store: Store,
  select: (store: Store) => Shown,
): Shown {
  return useSyncExternalStore(store.subscribe, () => select(store));
}
