import { useSyncExternalStore } from 'react';
import type { ChangeNotifier } from '#core/change_notifier.ts';

/**
 * Selects a value from a provider and re-renders only when it changes. The selector must return something the provider
 * keeps, never a fresh list or object.
 */
export function useNotifier<Provider extends ChangeNotifier, Shown>(
  provider: Provider,
  select: (provider: Provider) => Shown,
): Shown {
  return useSyncExternalStore(provider.subscribe, () => select(provider));
}
