import type { PlaylistType } from './playlist.ts';

type LoginField = 'username' | 'password' | 'macAddress';
interface PlaylistKind {
  /** A brand: it reads the same in every language. */
  readonly name: string;
  readonly addressLabel: 'addPlaylist.server' | 'addPlaylist.m3uUrl' | 'addPlaylist.portalUrl';
  readonly hint: 'addPlaylist.typeHintXtream' | 'addPlaylist.typeHintM3u' | 'addPlaylist.typeHintMac';
  readonly exampleLink: string;
  /** What the viewer fills in besides the address. */
  readonly login: readonly LoginField[];
  readonly hasChannelHealth: boolean;
  readonly hasLibraryDetails: boolean;
  /** Whether the backend can tell how quickly new films arrive. */
  readonly hasContentSpeed: boolean;
}

/** The kinds of playlists: their names, what a form asks for, and what the monitoring can say of them. */
export const PLAYLIST_KINDS: Readonly<Record<PlaylistType, PlaylistKind>> = {
  xtream: {
    name: 'Xtream',
    addressLabel: 'addPlaylist.server',
    hint: 'addPlaylist.typeHintXtream',
    exampleLink: 'http://server.example:8080',
    login: ['username', 'password'],
    hasChannelHealth: true,
    hasLibraryDetails: true,
    hasContentSpeed: true,
  },
  m3u: {
    name: 'M3U',
    addressLabel: 'addPlaylist.m3uUrl',
    hint: 'addPlaylist.typeHintM3u',
    exampleLink: 'http://server.example:8080/get.php?username=…&password=…&type=m3u_plus',
    login: [],
    hasChannelHealth: true,
    hasLibraryDetails: false,
    hasContentSpeed: false,
  },
  macPortal: {
    name: 'MAC',
    addressLabel: 'addPlaylist.portalUrl',
    hint: 'addPlaylist.typeHintMac',
    exampleLink: 'http://portal.example/c/',
    login: ['macAddress'],
    hasChannelHealth: false,
    hasLibraryDetails: true,
    hasContentSpeed: false,
  },
};
