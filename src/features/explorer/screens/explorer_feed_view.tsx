import { openAllCollections, openCollection } from '#features/collections';
import type { ExplorerFeed } from '#features/metadata';
import { usePlaylists } from '#features/playlists';
import { CollectionCarousel } from '#features/posters';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useExplorer } from '../explorer_services.ts';
import { ContinueWatchingRail } from './continue_watching/continue_watching_rail.tsx';
import { DemoChannelsBanner } from './demo_channels_banner.tsx';
import styles from './explorer_screen.module.css';
import { ActorsFilmsRow, ForYouRail } from './recommendation_rails.tsx';

/** The sections of a loaded feed, in their order. A section without content renders nothing. */
export function ExplorerFeedView({
  feed,
  isActive,
  onAddSource,
}: {
  feed: ExplorerFeed;
  isActive: boolean;
  onAddSource: () => void;
}) {
  const screen = useScreen();
  const { explorerFeed } = useExplorer();
  const hasPlaylist = useNotifier(usePlaylists().playlists, ({ playlists }) => playlists.length > 0);
  const actorRails = useNotifier(explorerFeed, (provider) => provider.favoriteActorRails);
  return (
    <div className={styles.feed} data-active={isActive || undefined}>
      <div className={styles.column}>
        {/* SLOT LiveEventHero, else <div className={styles.hero}><ExplorerHero/></div> */}
        {/* SLOT TonightCard */}
        {!hasPlaylist && <DemoChannelsBanner onAddSource={onAddSource} />}
        <ContinueWatchingRail />
        <ForYouRail items={feed.forYou.items} />
        {/* SLOT QuickLikeRail (when explorerFeed.lacksRecommendations), FeaturedCarousel, LiveTrendingRail, RecentlyAddedRail, TrendingRail, BecauseYouWatchedRail */}
        {feed.lists.length > 0 && <hr className={styles.divider} />}
        <CollectionCarousel
          collections={feed.lists}
          openCollection={(list) => void openCollection(screen, list)}
          seeAll={() => void openAllCollections(screen, feed.lists)}
        />
        {/* SLOT ActorSpotlightRail */}
        {actorRails && <ActorsFilmsRow actors={actorRails.actors} />}
        {/* SLOT LiveNowRail, BookmarksRail */}
      </div>
    </div>
  );
}
