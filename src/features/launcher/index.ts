export type { EpisodeRequest, FilmRequest, LaunchRequest, TitleRequest } from './launch_request.ts';
export { Launcher } from './launcher.ts';
export { type LauncherServices, useLauncher } from './launcher_services.ts';
export { showVersionsDialog } from './pages.ts';
export { PendingAutoplay } from './pending_autoplay.ts';
export {
  firstEpisode,
  firstSeason,
  seasonsWithEpisodes,
} from './rules/episode_lists.ts';
export type { VersionRow } from './screens/versions_dialog.tsx';
export type { SeasonPickerEntry, SeriesVersions } from './versions/series_versions.ts';
export { VersionChoices } from './versions/version_choices.ts';
export { VersionLabels } from './versions/version_labels.ts';
