export { type ClientHealth, ClientHealthReports } from './services/client_health_reports.ts';
export { PlaylistHealthRefresher } from './services/playlist_health_refresher.ts';
