import type { Glyph } from '#kit/theme/app_icon.tsx';
import type { PlaylistType } from './playlist.ts';

export const LOGIN_FIELDS = ['username', 'password', 'macAddress'] as const;
export type LoginField = (typeof LOGIN_FIELDS)[number];

interface PlaylistKind {
  /** A brand, like `fullName`: it reads the same in every language. */
  readonly name: string;
  readonly fullName: string;
  readonly icon: Glyph;
  readonly colour: string;
  /** What it is called on a television, where nothing else explains it. */
  readonly plainName:
    | 'postRegistration.tvTypeM3u'
    | 'postRegistration.tvTypeXtream'
    | 'postRegistration.tvTypeMac';
  readonly hint: 'addPlaylist.typeHintXtream' | 'addPlaylist.typeHintM3u' | 'addPlaylist.typeHintMac';
  /** Shown below the choice to viewers who add their first playlist. */
  readonly advice: 'postRegistration.macPortalLimited' | 'addPlaylist.xtreamRecommendedTip';
  /** Stands above the address and the login. Null if there is only an address. */
  readonly sectionTitle: 'addPlaylist.authentication' | 'postRegistration.tvTypeMac' | null;
  readonly addressLabel: 'addPlaylist.server' | 'addPlaylist.m3uUrl' | 'addPlaylist.portalUrl';
  readonly exampleLink: string;
  /** For fields that are too narrow for the whole example. */
  readonly shortExample?: string;
  /** What the viewer fills in besides the address. */
  readonly login: readonly LoginField[];
  readonly hasLibraryDetails: boolean;
  /** Which features it lacks, for now or for good. Their screens obey this. */
  readonly lacks: { readonly [Feature in 'channelHealth' | 'contentSpeed']?: 'comingSoon' | 'notSupported' };
}

/** The kinds of playlists, in the order in which forms offer them. */
export const PLAYLIST_KINDS: Readonly<Record<PlaylistType, PlaylistKind>> = {
  m3u: {
    name: 'M3U',
    fullName: 'M3U',
    icon: 'openOutside',
    colour: '#60a5fa',
    plainName: 'postRegistration.tvTypeM3u',
    hint: 'addPlaylist.typeHintM3u',
    advice: 'addPlaylist.xtreamRecommendedTip',
    sectionTitle: null,
    addressLabel: 'addPlaylist.m3uUrl',
    exampleLink: 'http://server.example:8080/get.php?username=…&password=…&type=m3u_plus',
    shortExample: 'http://server.example/get.php?…',
    login: [],
    hasLibraryDetails: false,
    lacks: { contentSpeed: 'notSupported' },
  },
  xtream: {
    name: 'Xtream',
    fullName: 'Xtream Codes',
    icon: 'person',
    colour: '#22c55e',
    plainName: 'postRegistration.tvTypeXtream',
    hint: 'addPlaylist.typeHintXtream',
    advice: 'addPlaylist.xtreamRecommendedTip',
    sectionTitle: 'addPlaylist.authentication',
    addressLabel: 'addPlaylist.server',
    exampleLink: 'http://server.example:8080',
    login: ['username', 'password'],
    hasLibraryDetails: true,
    lacks: {},
  },
  macPortal: {
    name: 'MAC',
    fullName: 'MAC Portal',
    icon: 'server',
    colour: '#f59e0b',
    plainName: 'postRegistration.tvTypeMac',
    hint: 'addPlaylist.typeHintMac',
    advice: 'postRegistration.macPortalLimited',
    sectionTitle: 'postRegistration.tvTypeMac',
    addressLabel: 'addPlaylist.portalUrl',
    exampleLink: 'http://portal.example/c/',
    login: ['macAddress'],
    hasLibraryDetails: true,
    lacks: { channelHealth: 'notSupported', contentSpeed: 'comingSoon' },
  },
};

export const PLAYLIST_TYPES = Object.keys(PLAYLIST_KINDS) as PlaylistType[];
