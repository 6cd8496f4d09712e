import type * as Api from '#api/index.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { DeviceM3uCatalogue } from '#provider/m3u/device_m3u_catalogue.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { ProviderClient } from '#provider/provider_client.ts';
import type { XtreamClient } from '#provider/xtream/xtream_client.ts';
import type { XtreamCredentials } from '#provider/xtream/xtream_credentials.ts';
import type { BootSnapshot } from '../services/boot_snapshot.ts';
import type { Playlist } from '../services/playlist.ts';
import { addressOf, isSameLogin, loginOf, type ProviderLogin } from '../services/provider_login.ts';

export interface ActiveProviderOptions {
  clients: { xtream: XtreamClient; macPortal: PortalClient; m3u: DeviceM3uCatalogue };
  /** Called when the playlist changes, to clear what was cached about the previous one's streams. */
  onOtherPlaylist: (playlistId: string | null) => void;
  /** Called with the address of each provider, whose certificate may have expired. */
  forgiveExpiry: (address: string) => void;
  snapshot: BootSnapshot;
  /** Detects the server's live stream format. Returns null when it cannot be determined now. */
  findLiveFormat: (account: XtreamCredentials) => Promise<Api.LiveFormat | null>;
  saveLiveFormat: (playlistId: string, format: Api.LiveFormat) => Promise<unknown>;
}

/**
 * The provider that the device reads from. Listeners are notified after the
 * provider clients have received it.
 */
export class ActiveProvider extends ChangeNotifier {
  #current: ProviderLogin | null = null;
  #playlistId: string | null = null;
  /** The format in which the provider was found to send its channels. */
  #playing: { playlistId: string; liveFormat: Api.LiveFormat } | null = null;
  /** Servers that are being asked for their live format. */
  readonly #detectingFormat = new Set<string>();

  constructor(private readonly options: ActiveProviderOptions) {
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
    const login = playlist && this.#inPlayingFormat(loginOf(playlist, this.#current, others));
    this.#show(login, playlist?.id ?? null);
    const { snapshot } = this.options;
    if (!playlist) void snapshot.clear();
    // A cached record has no password and must not overwrite the snapshot.
    else if (playlist.type !== 'xtream' || playlist.xtreamPassword) void snapshot.save(playlist);
    if (playlist?.xtreamPassword && !playlist.liveUrlFormat && login?.type === 'xtream')
      void this.#findLiveFormat(playlist.id, login.account);
  }

  /** Restores the login at start-up, before the backend has responded. */
  async restore() {
    if (this.#current || this.#playlistId !== null) return;
    const login = await this.options.snapshot.read();
    if (login && !this.#current && this.#playlistId === null) this.#show(login, login.playlistId);
  }

  /** Called at sign-out. */
  async forget() {
    this.#show(null, null);
    await this.options.snapshot.forget();
  }

  /** Opens the channels of the active playlist in this format from now on. */
  async keepLiveFormat(liveFormat: Api.LiveFormat) {
    const login = this.#current;
    if (login?.type !== 'xtream' || login.account.liveFormat === liveFormat) return;
    this.#playing = { playlistId: login.playlistId, liveFormat };
    this.#show(this.#inPlayingFormat(login), login.playlistId);
    await this.options.saveLiveFormat(login.playlistId, liveFormat).catch(ignoreExpectedFailure);
  }

  /** The playlist's record may still name the format that did not play. */
  #inPlayingFormat(login: ProviderLogin | null): ProviderLogin | null {
    if (login?.type !== 'xtream' || login.playlistId !== this.#playing?.playlistId) return login;
    return { ...login, account: { ...login.account, liveFormat: this.#playing.liveFormat } };
  }

  async #findLiveFormat(playlistId: string, account: XtreamCredentials) {
    const { host } = account;
    if (this.#detectingFormat.has(host)) return;
    this.#detectingFormat.add(host);
    // The playlist may lead to another server by now.
    const currentLogin = () => {
      const login = this.#current;
      return login?.type === 'xtream' && login.playlistId === playlistId && login.account.host === host
        ? login
        : null;
    };
    try {
      const liveFormat = await this.options.findLiveFormat(account);
      if (!liveFormat || !currentLogin()) return;
      await this.options.saveLiveFormat(playlistId, liveFormat);
      const login = currentLogin();
      if (login) this.#show({ ...login, account: { ...login.account, liveFormat } }, playlistId);
    } finally {
      this.#detectingFormat.delete(host);
    }
  }

  #show(login: ProviderLogin | null, playlistId: string | null) {
    if (playlistId !== this.#playlistId) this.options.onOtherPlaylist(playlistId);
    this.#playlistId = playlistId;
    if (isSameLogin(login, this.#current)) return;
    this.#current = login;
    if (login) this.options.forgiveExpiry(addressOf(login));
    const { xtream, macPortal, m3u } = this.options.clients;
    xtream.setCredentials(login?.type === 'xtream' ? login.account : null);
    macPortal.setPortalCredentials(login?.type === 'macPortal' ? login.portal : null);
    if (login?.type === 'm3u') m3u.setDeviceM3uAddress(login.address, login.playlistId);
    else m3u.setDeviceM3uAddress();
    this.notifyListeners();
  }
}
