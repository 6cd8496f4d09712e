import { type Playlist, type PlaylistStatus, readPlaylist, storedPlaylist } from '#features/playlists';
import { Failure } from '#platform/contract.ts';
import { readAvailabilityStats, readDowntimeRecord, readPlaylistHealth, readRankingInfo } from './health.ts';
import { list, optional, record } from './readers.ts';
import { readActiveDevice, readNetworkMetrics, readServerInfo } from './server.ts';

/** A block is null when its request failed, so that screens can tell a failure from a real zero. */
const readBlocks = record({
  ranking: optional(readRankingInfo),
  downtimes: optional(list(readDowntimeRecord)),
  activeDevices: optional(list(readActiveDevice)),
  networkMetrics: optional(readNetworkMetrics),
  serverInfo: optional(readServerInfo),
  health: optional(readPlaylistHealth),
  availabilityStats: optional(readAvailabilityStats),
});

/** A playlist with everything that is known about its provider. It never contains the login. */
export type DetailedPlaylist = Playlist & ReturnType<typeof readBlocks>;

export function monitoringDetailsFromJson(json: unknown): DetailedPlaylist {
  return { ...readPlaylistWithoutLogin(json), ...readBlocks(json) };
}

export const monitoringDetailsToJson = (details: DetailedPlaylist) => storedPlaylist(details);

export function readPlaylistWithoutLogin(json: unknown): Playlist {
  const playlist = readPlaylist(json);
  if (!playlist) throw new Failure('format');
  return {
    ...playlist,
    // The address of an M3U list contains the login too.
    url: '',
    username: null,
    macAddress: null,
    xtreamHost: null,
    xtreamUsername: null,
    xtreamPassword: null,
    liveUrlFormat: null,
  };
}

export const withStatus = (details: DetailedPlaylist, status: PlaylistStatus): DetailedPlaylist =>
  details.status === status ? details : { ...details, status };
