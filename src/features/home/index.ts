export type { HomeServices } from './home_services.ts';
export { DemoChannelsBanner, HomeScreen, preloadHomePictures, TvHomeScreen } from './pages.ts';
export { ClientMatchReporter } from './services/client_matches.ts';
export { HomeSnapshot } from './services/home_snapshot.ts';
export { lastAnnouncedEpisode, NewEpisodeWatcher } from './services/new_episode_watcher.ts';
export { HomeFeedStore } from './stores/home_feed_store.ts';
