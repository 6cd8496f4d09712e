import type { Playlist } from '../playlists.ts';

const clamp = (score: number) => Math.min(10, Math.max(0, score));
const toTenths = (score: number) => Math.round(score * 10) / 10;

/** Scores a playlist out of 10 from its last checks and its size. */
export function scoreOf({ uptime = 100, incidentCount = 0, ...playlist }: Playlist) {
  const items = playlist.channelCount + playlist.movieCount + playlist.seriesCount;
  const scoreBreakdown = {
    uptimeScore: toTenths(uptime / 10),
    // One point is lost for every 300 ms, and for every incident of the last week.
    performanceScore: playlist.status === 'ONLINE' ? toTenths(clamp(10 - playlist.responseTime / 300)) : 0,
    reliabilityScore: clamp(10 - incidentCount),
    // 10,000 items earn the full score.
    contentScore: toTenths(clamp(2.5 * Math.log10(1 + items))),
  };
  const { uptimeScore, performanceScore, reliabilityScore, contentScore } = scoreBreakdown;
  const score = 0.35 * uptimeScore + 0.25 * performanceScore + 0.25 * reliabilityScore + 0.15 * contentScore;
  return { score: toTenths(score), scoreBreakdown };
}
