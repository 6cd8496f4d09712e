/*
 * Matches the trend list of the home feed against the live channels of the playlist and shows the
 * hits as cards with their viewer counts. The search runs in an effect whenever the trends or the
 * channels change, and a newer run cancels the one before it. Its result is stored with the
 * channel list it was made from, so a render with another list shows no cards until the new search
 * ends. A tap plays the channel and hands over the shown channels as the list to zap through.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TimeSlices } from '#core/time_slices.ts';
import { useCatalogue } from '#features/catalogue';
import type { ChannelTrend } from '#features/metadata';
import { useDiscoveryLayout } from '#features/posters';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelSearchKeys } from '#text/channels/sent_key.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { useHome } from '../../home_services.ts';
import styles from './live_rails.module.css';
import { Shelf, ShelfCard } from './shelf.tsx';
import { usePlayChannel } from './use_play_channel.ts';

const LEAST_ENTRIES = 3;
const SIZES = {
  phone: { width: 160, height: 92, gap: 10 },
  desktop: { width: 190, height: 92, gap: 14 },
  tv: { width: 210, height: 104, gap: 24 },
};

type Entry = { readonly channel: LiveChannel; readonly viewers: number };

/** The channels of the playlist that most viewers are watching now. */
export function LiveTrendingRail() {
  const { t } = useTranslation();
  const play = usePlayChannel();
  const entries = useTrendingChannels();
  const channels = entries.map(({ channel }) => channel);
  return (
    <Shelf
      title={t('explorerScreen.liveTrending')}
      items={entries.length < LEAST_ENTRIES ? [] : entries}
      keyOf={({ channel }) => `${channel.streamId}`}
      size={SIZES[useDiscoveryLayout()]}
    >
      {({ channel, viewers }, _, focusNode) => (
        <ShelfCard className={styles.trend} focusNode={focusNode} onTap={() => void play(channel, channels)}>
          <p>
            <AppIcon glyph="trending" size="1.25em" />
            {t('explorerScreen.liveTrendingViewers', { viewers })}
          </p>
          <h3 dir="auto">{channelDisplayName(channel)}</h3>
        </ShelfCard>
      )}
    </Shelf>
  );
}

function useTrendingChannels() {
  const trends = useNotifier(useHome().homeFeed, ({ liveTrending }) => liveTrending);
  const { liveTv } = useCatalogue();
  const channels = useNotifier(liveTv, (live) => live.visibleChannels());
  // They can come after the channels, and tell which of these are for adults.
  useNotifier(liveTv, (live) => live.categories);
  const [found, setFound] = useState<{ among: typeof channels; entries: readonly Entry[] } | null>(null);
  useEffect(() => {
    if (!trends || trends.length < LEAST_ENTRIES) return setFound(null);
    // Every run has its own controller, and the cleanup aborts it, so a slow search cannot
    // overwrite the result of a later one.
    const search = new AbortController();
    void findChannels(trends, channels, search.signal).then(
      (entries) => search.signal.aborted || setFound({ among: channels, entries }),
    );
    return () => search.abort();
  }, [trends, channels]);
  // Adults' channels are filtered here and not in the search, so categories that arrive late take
  // effect without searching again.
  return found?.among === channels ? found.entries.filter(({ channel }) => !liveTv.isForAdults(channel)) : [];
}

/** The first channel with a key wins. A long list is searched in slices, so the page keeps responding. */
async function findChannels(
  trends: readonly ChannelTrend[],
  channels: readonly LiveChannel[],
  signal: AbortSignal,
) {
  // Empty keys are left out. The set shrinks with each hit, which lets the loop stop before the
  // end of a long playlist.
  const missing = new Set(trends.flatMap(({ key }) => key || []));
  const byKey = new Map<string, LiveChannel>();
  const slices = new TimeSlices();
  for (const [position, channel] of channels.entries()) {
    // With 450 channels this waits at positions 0, 200 and 400.
    if (position % 200 === 0) await slices.rest();
    if (signal.aborted || missing.size === 0) break;
    for (const key of channelSearchKeys(channel)) if (missing.delete(key)) byKey.set(key, channel);
  }
  // Going back over the trends keeps their order, whatever the order of the playlist. Trends
  // without a channel drop out.
  return trends.flatMap(({ key, viewers }): Entry[] => {
    const channel = byKey.get(key);
    return channel ? [{ channel, viewers }] : [];
  });
}
