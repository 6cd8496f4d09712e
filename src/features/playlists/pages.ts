import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const MaintenancePage = lazyPage(
  async () => (await import('./screens/touch/maintenance_page.tsx')).MaintenancePage,
);
export const PlaylistSetupScreen = lazyPage(
  async () => (await import('./screens/touch/playlist_setup_screen.tsx')).PlaylistSetupScreen,
);
export const TvPlaylistsSection = lazyPage(
  async () => (await import('./screens/tv/tv_playlists_section.tsx')).TvPlaylistsSection,
);
export const showPlaylistSelector = lazyOpener(
  async () => (await import('./screens/touch/playlist_selector.tsx')).showPlaylistSelector,
);
export const showFeatureSupportSheet = lazyOpener(
  async () => (await import('./screens/touch/feature_support_sheet.tsx')).showFeatureSupportSheet,
);
export const AddPlaylistScreen = lazyPage(
  async () => (await import('./screens/touch/add_playlist_screen.tsx')).AddPlaylistScreen,
);
export const TvAddPlaylistStep = lazyPage(
  async () => (await import('./screens/tv/tv_add_playlist_step.tsx')).TvAddPlaylistStep,
);
