import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useServices } from '../services.ts';

/**
 * Repeats failed loads of what every page may show. It is part of no page, because one that is covered by another asks
 * for nothing.
 */
export function SharedLoads() {
  const { loadsAgain, favourites, hiddenCategories } = useServices();
  useAskAgain(loadsAgain);
  useAskAgain(favourites);
  useAskAgain(hiddenCategories);
  return null;
}
