const STATUSES = ['online', 'offline', 'warning', 'pending', 'maintenance', 'validating'] as const;
export type PlaylistStatus = (typeof STATUSES)[number];
const TYPES = { m3u: 'm3u', xtream: 'xtream', mac_portal: 'macPortal' } as const;
export type PlaylistType = (typeof TYPES)[keyof typeof TYPES];

/** One source of television that the user has added. */
export interface Playlist {
  readonly id: string;
  readonly name: string;
  readonly type: PlaylistType | null;
  readonly status: PlaylistStatus;
}

export function readPlaylist(value: unknown): Playlist | null {
  const row = (value ?? {}) as Record<string, unknown>;
  if (row.id === undefined || row.id === null) return null;
  const type = String(row.type).toLowerCase() as keyof typeof TYPES;
  return {
    id: String(row.id),
    name: typeof row.name === 'string' ? row.name : '',
    type: TYPES[type] ?? null,
    status: readPlaylistStatus(row.status) ?? 'offline',
  };
}

export function readPlaylistStatus(value: unknown): PlaylistStatus | undefined {
  const word = String(value).toLowerCase();
  return STATUSES.find((status) => status === word);
}
