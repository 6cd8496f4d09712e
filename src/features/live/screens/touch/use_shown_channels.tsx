import { MINUTE_MS } from '#core/days.ts';
import { ChannelListSkeleton } from '#kit/skeletons/skeletons.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNow } from '#kit/use_now.ts';
import { useLive } from '../../live_services.ts';
import { LiveLoadFailed } from './live_notices.tsx';

/** The channels of the selected category, or the notice to show while they are missing. */
export function useShownChannels() {
  const { liveTv, liveView } = useLive();
  const channels = useNotifier(liveTv, (live) => live.channelsForSelectedCategory());
  const categoryId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  // The favourites and the channels watched last are found some time after the list has arrived.
  const isLoading = useNotifier(
    liveTv,
    (live) => live.isAwaitingItems || live.favouriteKnowledge === 'loading',
  );
  // An empty list after a failure would say that the provider has no channels.
  const hasFailed = useNotifier(liveTv, (live) => live.error !== null && live.channels.length === 0);
  const isGuide = useNotifier(liveView, (view) => view.viewMode === 'epgGrid');
  const now = useNow(MINUTE_MS / 2);
  const notice =
    channels.length === 0 && isLoading ? (
      <ChannelListSkeleton count={isGuide ? 6 : 8} />
    ) : hasFailed ? (
      <LiveLoadFailed />
    ) : null;
  return { channels, categoryId, now, notice };
}
