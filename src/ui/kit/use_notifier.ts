import { useSyncExternalStore } from 'react';
import type { ChangeNotifier } from '#core/change_notifier.ts';

/**
 * What the screen shows of a provider; it redraws only when that changed.
 * The selector returns something the provider keeps, never a fresh list or object.
 */
export function useNotifier<Provider extends ChangeNotifier, Shown>(
  provider: Provider,
  select: (provider: Provider) => Shown,
): Shown {
  return useSyncExternalStore(provider.subscribe, () => select(provider));
}
