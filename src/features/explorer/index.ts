export type { ExplorerServices } from './explorer_services.ts';
export { DemoChannelsBanner, ExplorerScreen, preloadHomePictures, TvHomeScreen } from './pages.ts';
export { ClientMatchReporter } from './services/client_matches.ts';
export { ExplorerSnapshot } from './services/explorer_snapshot.ts';
export { NewEpisodeWatcher } from './services/new_episode_watcher.ts';
export { HomeFeedStore } from './stores/home_feed_store.ts';
