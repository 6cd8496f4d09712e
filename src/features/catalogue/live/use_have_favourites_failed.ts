import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveTvStore } from './live_tv_store.ts';

/** Whether the favourite channels could not be loaded. While the page is in front they are asked for again. */
export function useHaveFavouritesFailed(liveTv: LiveTvStore) {
  useAskAgain(liveTv.favouriteLoads);
  return useNotifier(liveTv, (live) => live.favouriteKnowledge === 'failed');
}
