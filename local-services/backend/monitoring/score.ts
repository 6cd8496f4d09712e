import type { Playlist } from '../playlists.ts';

const clamp = (score: number) => Math.min(10, Math.max(0, score));
const toTenths = (score: number) => Math.round(score * 10) / 10;

/** Scores a playlist out of 10 from its last checks and its size. */
export function scoreOf({ uptime = 100, incidentCount = 0, ...playlist }: Playlist) {
  const items = playlist.channelCount + playlist.movieCount + playlist.seriesCount;
  // One point is lost for every 300 ms, and for every incident of the last week.
  const performance = playlist.status === 'ONLINE' ? clamp(10 - playlist.responseTime / 300) : 0;
  const reliability = clamp(10 - incidentCount);
  // 10,000 items earn the full score.
  const content = clamp(2.5 * Math.log10(1 + items));
  return toTenths(0.35 * (uptime / 10) + 0.25 * performance + 0.25 * reliability + 0.15 * content);
}
