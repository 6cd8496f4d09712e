/** The names of the three kinds are brands: they read the same everywhere. */
export const TYPE_NAMES = { xtream: 'Xtream', m3u: 'M3U', macPortal: 'MAC' } as const;

/** The label of the address field for each playlist type. */
export const ADDRESS_LABELS = {
  xtream: 'addPlaylist.server',
  m3u: 'addPlaylist.m3uUrl',
  macPortal: 'addPlaylist.portalUrl',
} as const;
