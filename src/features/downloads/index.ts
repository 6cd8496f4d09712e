export { type DownloadServices, useDownloads } from './download_services.ts';
export { OfflinePage, openDownloadsScreen } from './pages.ts';
export { offlineLaunch } from './play_download.ts';
export {
  episodeOf,
  listedNameOf,
  versionIdOf,
  wantedEpisode,
  wantedFilm,
  wantedProgress,
} from './rules/wanted_download.ts';
export { BrowserFailurePanel } from './screens/browser_failure.tsx';
export { DownloadButton } from './screens/download_button.tsx';
export { DownloadedBadge } from './screens/downloaded_badge.tsx';
export { StorageBar } from './screens/storage_bar.tsx';
export type {
  AddressFault,
  DownloadEntry,
  DownloadRequest,
  OfflinePlaybackTarget,
  PresentPlace,
} from './services/download_entry.ts';
export { DownloadStore } from './services/download_store.ts';
