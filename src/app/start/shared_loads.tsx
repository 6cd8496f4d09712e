import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useServices } from '../services.ts';

/** Repeats failed loads of data that any page may show. It is outside the pages, because a covered page repeats nothing. */
export function SharedLoads() {
  const { startRetry, favourites, bookmarks, watchProgress, hiddenCategories } = useServices();
  useAskAgain(startRetry);
  useAskAgain(favourites);
  useAskAgain(bookmarks);
  useAskAgain(watchProgress);
  useAskAgain(hiddenCategories);
  return null;
}
