import type { i18n } from 'i18next';
import { showErrorToast, showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { Playlist } from '../services/playlist.ts';
import type { PlaylistService } from '../services/playlist_service.ts';
import type { PlaylistStore } from './playlist_store.ts';
import type { PlaylistSwitcher } from './playlist_switcher.ts';

export interface TvPlaylistActionsOptions {
  playlists: PlaylistStore;
  switcher: PlaylistSwitcher;
  service: Pick<PlaylistService, 'validatePlaylist'>;
  portal: Pick<PortalClient, 'checkPortal'>;
  messages: ScreenContext;
  texts: Pick<i18n, 't'>;
}

/**
 * The actions of the television's playlist list. Each shows its result, even if the list has closed by then.
 */
export class TvPlaylistActions {
  constructor(private readonly options: TvPlaylistActionsOptions) {}

  async use({ id }: Playlist) {
    const { switcher, messages, texts } = this.options;
    const { phase } = await switcher.switchPlaylist(id);
    if (phase === 'failed') showErrorToast(messages, texts.t('settings.tv.playlist.switchError'));
  }

  async rename({ id, name, ...playlist }: Playlist, text: string) {
    const { playlists } = this.options;
    const wanted = text.trim();
    if (wanted === '' || wanted === name) return;
    const { type, url, username, macAddress } = playlist;
    const isDone =
      type !== null &&
      (await playlists.updatePlaylist(id, { name: wanted, type, url, username, macAddress })).success;
    this.#tell(isDone, 'settings.tv.playlist.renamed', 'settings.tv.playlist.actionError');
  }

  async test({ id, type }: Playlist) {
    const { service, portal, playlists, messages, texts } = this.options;
    showInfoToast(messages, texts.t('tvV2.settings.playlist.testing'));
    // The backend leaves the portal that is in use to this device.
    const isOwn = type === 'macPortal' && id === playlists.activePlaylist?.id;
    const check = isOwn ? await portal.checkPortal() : null;
    const success = check ? check.errorCode === null : (await service.validatePlaylist(id)).success;
    if (success) await playlists.loadPlaylists({ force: true });
    this.#tell(success, 'tvV2.settings.playlist.testOk', 'tvV2.settings.playlist.testFail');
  }

  /**
   * Returns whether the playlist may be deleted, and shows the reason if not. Call it
   * before asking for confirmation.
   */
  mayDelete({ id }: Playlist) {
    const { playlists, messages, texts } = this.options;
    const isActive = id === playlists.activePlaylist?.id;
    if (isActive) showInfoToast(messages, texts.t('settings.tv.playlist.cannotDeleteActive'));
    return !isActive;
  }

  async delete(playlist: Playlist) {
    // It may have become the active playlist while the dialog was open.
    if (!this.mayDelete(playlist)) return;
    const { success } = await this.options.playlists.deletePlaylist(playlist.id);
    this.#tell(success, 'settings.tv.playlist.deleted', 'settings.tv.playlist.actionError');
  }

  #tell(
    isDone: boolean,
    good: 'settings.tv.playlist.renamed' | 'settings.tv.playlist.deleted' | 'tvV2.settings.playlist.testOk',
    bad: 'settings.tv.playlist.actionError' | 'tvV2.settings.playlist.testFail',
  ) {
    const { messages, texts } = this.options;
    if (isDone) showSuccessToast(messages, texts.t(good));
    else showErrorToast(messages, texts.t(bad));
  }
}
