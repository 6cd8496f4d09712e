import { ChangeNotifier } from '#core/change_notifier.ts';
import type { DeviceM3uCatalog } from '#sources/m3u/device_m3u_catalog.ts';
import type { StalkerPortalClient } from '#sources/portal/stalker_portal_client.ts';
import type { ProviderClient } from '#sources/provider_client.ts';
import type { XtreamClient } from '#sources/xtream/xtream_client.ts';
import type { XtreamCredentials } from '#sources/xtream/xtream_credentials.ts';
import type { BootSnapshot } from '../services/boot_snapshot.ts';
import type { Playlist } from '../services/playlist.ts';
import { isSameSource, type PlaylistSource, sourceOf } from '../services/playlist_source.ts';

export interface ActiveSourceOptions {
  clients: { xtream: XtreamClient; macPortal: StalkerPortalClient; m3u: DeviceM3uCatalog };
  /** Called when the playlist changes, to clear what was cached about the previous one's streams. */
  onOtherPlaylist: () => void;
  snapshot: BootSnapshot;
  /** Detects the server's live stream format. Returns null when it cannot be determined now. */
  findLiveFormat: (account: XtreamCredentials) => Promise<'m3u8' | 'ts' | null>;
  saveLiveFormat: (playlistId: string, format: 'm3u8' | 'ts') => Promise<unknown>;
}

/** The source that the device reads from. Listeners are notified after the provider clients have received it. */
export class ActiveSource extends ChangeNotifier {
  #current: PlaylistSource | null = null;
  #playlistId: string | null = null;
  /** Servers that are being asked for their live format. */
  readonly #detectingFormat = new Set<string>();

  constructor(private readonly options: ActiveSourceOptions) {
    super();
  }

  get current() {
    return this.#current;
  }

  /** The client that reads the active playlist, or null when only the backend can. */
  get client(): ProviderClient | null {
    return this.#current && this.options.clients[this.#current.type];
  }

  /** `others` may know the MAC address that the record lacks. */
  apply(playlist: Playlist | null, others: readonly Playlist[] = []) {
    const source = playlist && sourceOf(playlist, this.#current, others);
    this.#show(source, playlist?.id ?? null);
    const { snapshot } = this.options;
    if (!playlist) void snapshot.clear();
    // A cached record has no password and must not overwrite the snapshot.
    else if (playlist.type !== 'xtream' || playlist.xtreamPassword) void snapshot.save(playlist);
    if (playlist?.xtreamPassword && !playlist.liveUrlFormat && source?.type === 'xtream')
      void this.#findLiveFormat(playlist.id, source.account);
  }

  /** Restores the source at start-up, before the backend has responded. */
  async restore() {
    if (this.#current || this.#playlistId !== null) return;
    const source = await this.options.snapshot.read();
    if (source && !this.#current && this.#playlistId === null) this.#show(source, source.playlistId);
  }

  /** Called at sign-out. */
  async forget() {
    this.#show(null, null);
    await this.options.snapshot.forget();
  }

  async #findLiveFormat(playlistId: string, account: XtreamCredentials) {
    const { host } = account;
    if (this.#detectingFormat.has(host)) return;
    this.#detectingFormat.add(host);
    // The playlist may lead to another server by now.
    const currentSource = () => {
      const source = this.#current;
      return source?.type === 'xtream' && source.playlistId === playlistId && source.account.host === host
        ? source
        : null;
    };
    try {
      const liveFormat = await this.options.findLiveFormat(account);
      if (!liveFormat || !currentSource()) return;
      await this.options.saveLiveFormat(playlistId, liveFormat);
      const source = currentSource();
      if (source) this.#show({ ...source, account: { ...source.account, liveFormat } }, playlistId);
    } finally {
      this.#detectingFormat.delete(host);
    }
  }

  #show(source: PlaylistSource | null, playlistId: string | null) {
    if (playlistId !== this.#playlistId) this.options.onOtherPlaylist();
    this.#playlistId = playlistId;
    if (isSameSource(source, this.#current)) return;
    this.#current = source;
    const { xtream, macPortal, m3u } = this.options.clients;
    xtream.setCredentials(source?.type === 'xtream' ? source.account : null);
    macPortal.setPortalCredentials(source?.type === 'macPortal' ? source.portal : null);
    if (source?.type === 'm3u') m3u.setDeviceM3uSource(source.address, source.playlistId);
    else m3u.setDeviceM3uSource();
    this.notifyListeners();
  }
}
