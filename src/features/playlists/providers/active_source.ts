import { ChangeNotifier } from '#core/change_notifier.ts';
import type { XtreamCredentials } from '#sources/xtream/xtream_credentials.ts';
import type { BootSnapshot } from '../services/boot_snapshot.ts';
import type { Playlist } from '../services/playlist.ts';
import { isSameSource, type PlaylistSource, sourceOf } from '../services/playlist_source.ts';

export interface ActiveSourceOptions {
  /** The provider clients: each takes what is its own and lets go of all else. */
  clients: readonly ((source: PlaylistSource | null) => void)[];
  /** Another playlist takes over: what was remembered of the streams of the last one is of no use. */
  onOtherPlaylist: () => void;
  snapshot: BootSnapshot;
  /** In which form the server sends its channels. Null when it does not tell now. */
  findLiveFormat: (playlistId: string, account: XtreamCredentials) => Promise<'m3u8' | 'ts' | null>;
}

/** The one source that the device reads from. Tells when it changed, after the clients have it. */
export class ActiveSource extends ChangeNotifier {
  #current: PlaylistSource | null = null;
  #playlistId: string | null = null;
  /** Playlists whose server is being asked for its live format. */
  readonly #asked = new Set<string>();

  constructor(private readonly options: ActiveSourceOptions) {
    super();
  }

  get current() {
    return this.#current;
  }

  /** `others` may know the MAC address that the record lacks. */
  apply(playlist: Playlist | null, others: readonly Playlist[] = []) {
    const source = playlist && sourceOf(playlist, this.#current, others);
    this.#show(source, playlist?.id ?? null);
    const { snapshot } = this.options;
    if (!playlist) void snapshot.clear();
    // A record from the device's own store knows less than the snapshot.
    else if (playlist.type !== 'xtream' || playlist.xtreamPassword) void snapshot.save(playlist);
    if (playlist?.xtreamPassword && !playlist.liveUrlFormat && source?.type === 'xtream')
      void this.#findLiveFormat(playlist.id, source.account);
  }

  /** For the first moments of a start, before the backend has answered. */
  async restore() {
    if (this.#current || this.#playlistId !== null) return;
    const source = await this.options.snapshot.read();
    if (source && !this.#current && this.#playlistId === null) this.#show(source, source.playlistId);
  }

  /** For another user. */
  async forget() {
    this.#show(null, null);
    await this.options.snapshot.forget();
  }

  async #findLiveFormat(playlistId: string, account: XtreamCredentials) {
    if (this.#asked.has(playlistId)) return;
    this.#asked.add(playlistId);
    try {
      const liveFormat = await this.options.findLiveFormat(playlistId, account);
      const source = this.#current;
      if (!liveFormat || source?.type !== 'xtream' || source.playlistId !== playlistId) return;
      this.#show({ ...source, account: { ...source.account, liveFormat } }, playlistId);
    } finally {
      this.#asked.delete(playlistId);
    }
  }

  #show(source: PlaylistSource | null, playlistId: string | null) {
    if (playlistId !== this.#playlistId) this.options.onOtherPlaylist();
    this.#playlistId = playlistId;
    if (isSameSource(source, this.#current)) return;
    this.#current = source;
    for (const client of this.options.clients) client(source);
    this.notifyListeners();
  }
}
