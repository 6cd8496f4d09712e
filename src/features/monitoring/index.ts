export { PlaylistHealthRefresher } from './services/playlist_health_refresher.ts';
