import type { DeviceRecord } from '#core/device_facts.ts';
import { type Offer, Offers } from '#core/services/offers.ts';
import { mayHaveTitles, type Playlist } from '../services/playlist.ts';
import type { ActiveProvider } from './active_provider.ts';
import type { PlaylistStore } from './playlist_store.ts';

/** The films or the series of the active playlist, as far as this device knows them. */
interface TitleList {
  readonly activePlaylistId: string | null;
  readonly items: readonly unknown[];
  /** Whether it is known to be empty. */
  readonly hasNone: boolean;
  subscribe(listener: () => void): () => void;
}

interface PlaylistOffersParts {
  playlists: Pick<PlaylistStore, 'activePlaylist' | 'hasFilmData' | 'isLoading' | 'subscribe'>;
  activeProvider: Pick<ActiveProvider, 'client' | 'subscribe'>;
  lists: readonly TitleList[];
  device: Pick<DeviceRecord, 'isTvDevice' | 'hasOwnAccounts'>;
}

/** What the active playlist, its provider, the device and the accounts allow. */
export class PlaylistOffers extends Offers {
  readonly #stopListening: (() => void)[];

  constructor(private readonly parts: PlaylistOffersParts) {
    super();
    const { playlists, activeProvider, lists } = parts;
    const update = () => {
      // Until the playlists are known, everything stays in its place.
      if (playlists.activePlaylist || !playlists.isLoading) this.replace(this.#answer());
    };
    this.replace(this.#answer());
    this.#stopListening = [playlists, activeProvider, ...lists].map((source) => source.subscribe(update));
  }

  override dispose() {
    for (const stop of this.#stopListening) stop();
    super.dispose();
  }

  #answer() {
    const { playlists, activeProvider, device } = this.parts;
    const { activePlaylist, hasFilmData } = playlists;
    const { client } = activeProvider;
    const offered = backendOffers(activePlaylist ?? allFlags(hasFilmData));
    if (!activePlaylist || this.#hasTitles(activePlaylist)) offered.add('titles');
    // Without a client the backend gives the addresses.
    if (client ? client.timeshiftUrl : activePlaylist || hasFilmData) offered.add('replay');
    if (!device.isTvDevice) offered.add('pushes');
    if (!device.isTvDevice && !client?.linksExpire) offered.add('downloads');
    if (!device.hasOwnAccounts) offered.add('pairing').add('sync');
    return offered;
  }

  /** The device's own lists know it best. Until they are loaded, the numbers that the backend has counted decide. */
  #hasTitles(playlist: Playlist) {
    const lists = this.parts.lists.filter(({ activePlaylistId }) => activePlaylistId === playlist.id);
    if (lists.some(({ items }) => items.length > 0)) return true;
    // Servers also send empty lists to an account that has run out, but then they send no channels either.
    const hasOthers = playlist.type === 'm3u' || playlist.channelCount > 0;
    if (lists.length > 0 && lists.every(({ hasNone }) => hasNone) && hasOthers) return false;
    return mayHaveTitles(playlist);
  }
}

type Flags = Pick<Playlist, 'hasFilmData' | 'hasMatchSchedule' | 'hasOnlineSubtitles' | 'hasIntroSegments'>;

/** Without a playlist, a backend that describes any playlist promises all that it can do. */
const allFlags = (isSet: boolean): Flags => ({
  hasFilmData: isSet,
  hasMatchSchedule: isSet,
  hasOnlineSubtitles: isSet,
  hasIntroSegments: isSet,
});

/** What the backend can do for a playlist, also before it is the active one. */
export function backendOffers(playlist: Flags) {
  const offered = new Set<Offer>();
  if (playlist.hasFilmData) offered.add('filmData').add('agenda');
  if (playlist.hasMatchSchedule) offered.add('matches').add('agenda');
  if (playlist.hasOnlineSubtitles) offered.add('onlineSubtitles');
  if (playlist.hasIntroSegments) offered.add('skipIntro');
  return offered;
}
