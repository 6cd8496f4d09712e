import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { PortalClient } from '#provider/portal/portal_client.ts';
import type { ProviderHealth } from '#provider/provider_health.ts';
import type { ActiveProvider } from '../stores/active_provider.ts';
import type { PlaylistStore } from '../stores/playlist_store.ts';
import type { ClientHealthReports } from './client_health_reports.ts';
import { hasRunOut, type XtreamAccountCheck, type XtreamLogin } from './diagnosis/account_check.ts';
import { isInValidation, subscriptionOf } from './playlist.ts';
import type { PlaylistService } from './playlist_service.ts';
import type { ProviderLogin } from './provider_login.ts';

export interface PlaylistHealthOptions {
  service: Pick<PlaylistService, 'quickCheck'>;
  playlists: Pick<
    PlaylistStore,
    'playlists' | 'lastStatusAppliedAt' | 'applyPlaylistStatus' | 'reportClientOutcome'
  >;
  activeProvider: Pick<ActiveProvider, 'current'>;
  checkXtreamAccount(login: XtreamLogin): Promise<XtreamAccountCheck>;
  portal: Pick<PortalClient, 'checkPortal'>;
  providerHealth: Pick<ProviderHealth, 'blocked' | 'paused' | 'providerUnreachable' | 'hasServed'>;
  reports: Pick<ClientHealthReports, 'reportClientHealth'>;
}

const BETWEEN_REFRESHES_MS = 2000;
const BETWEEN_CHECKS_MS = MINUTE_MS;
const ANSWER_MS = 4000;

/**
 * Keeps the status of playlists up to date, with throttling. Both the backend and the device check, because a
 * provider may respond to one and not to the other.
 */
export class PlaylistHealthRefresher {
  #lastRun: number | null = null;

  constructor(private readonly options: PlaylistHealthOptions) {}

  /** Resolves when the backend's check has finished or timed out. Never rejects. */
  async refreshPlaylistHealth(playlistId: string) {
    const { playlists } = this.options;
    const now = Date.now();
    const isRecent = (time: number | null, ms: number) => time !== null && isYoungerThan(ms, time, now);
    if (isRecent(this.#lastRun, BETWEEN_REFRESHES_MS)) return;
    if (isRecent(playlists.lastStatusAppliedAt(playlistId), BETWEEN_CHECKS_MS)) return;
    const playlist = playlists.playlists.find(({ id }) => id === playlistId);
    if (!playlist || isInValidation(playlist)) return;
    this.#lastRun = now;
    await this.#check(playlistId);
  }

  async #check(playlistId: string) {
    const { service, playlists } = this.options;
    const { current } = this.options.activeProvider;
    // The login of one playlist says nothing about another one.
    if (current?.playlistId === playlistId) {
      if (current.type === 'xtream') void this.#probeXtreamAccount(current).catch(ignoreExpectedFailure);
      if (current.type === 'macPortal') void this.#probePortal(playlistId).catch(ignoreExpectedFailure);
    }
    const found = await waitAtMost(ANSWER_MS, service.quickCheck(playlistId), null);
    if (found) playlists.applyPlaylistStatus(playlistId, found);
  }

  /**
   * Called when the provider begins or ceases to serve this device. Passes on what is known and asks the provider
   * nothing, because each answer could be the next change. Only an account that had ended is checked, as it must have
   * been renewed. Resolves when the backend knows.
   */
  async providerChanged() {
    const { activeProvider, providerHealth: health, playlists, reports } = this.options;
    const { current } = activeProvider;
    const isAway = health.paused || health.providerUnreachable;
    const playlist = playlists.playlists.find(({ id }) => id === current?.playlistId);
    const isServed = health.hasServed && !health.blocked && !isAway;
    if (playlist && current?.type !== 'macPortal' && isServed && subscriptionOf(playlist) === 'ended')
      await this.#check(playlist.id);
    // Nothing is known from a new account, or from a viewer's "Try again", until the provider has answered.
    if (current?.type !== 'macPortal' || !(health.blocked || isAway || health.hasServed)) return;
    const errorCode = health.blocked ? 'auth_failed' : isAway ? 'unreachable' : null;
    const ok = errorCode === null;
    playlists.reportClientOutcome(current.playlistId, errorCode, ok);
    await reports.reportClientHealth(current.playlistId, { ok, errorCode, stage: 'auth' });
  }

  /** Called when the user or profile changes, so that the next refresh runs at once. */
  resetPlaylistHealthThrottle() {
    this.#lastRun = null;
  }

  /**
   * The backend opens no session with a portal that this device uses, so it knows only what it is told here.
   */
  async #probePortal(playlistId: string) {
    const { portal, playlists, reports } = this.options;
    const begin = Date.now();
    const check = await portal.checkPortal();
    if (!check) return;
    const { errorCode, counts } = check;
    const ok = errorCode === null;
    playlists.reportClientOutcome(playlistId, errorCode, ok);
    const latencyMs = Date.now() - begin;
    await reports.reportClientHealth(playlistId, { ok, errorCode, stage: 'auth', latencyMs, counts });
  }

  async #probeXtreamAccount({ playlistId, account }: Extract<ProviderLogin, { type: 'xtream' }>) {
    const { checkXtreamAccount, playlists, reports } = this.options;
    const { host: server, username, password } = account;
    const begin = Date.now();
    const check = await checkXtreamAccount({ server, username, password });
    const isExpired = hasRunOut(check);
    const ok = check.ok && !isExpired;
    const errorCode = ok ? null : check.banned ? 'banned' : isExpired ? 'expired' : check.errorCode;
    // Some providers go on serving accounts that have run out.
    if (errorCode !== 'expired') playlists.reportClientOutcome(playlistId, errorCode, ok);
    await reports.reportClientHealth(playlistId, {
      ok,
      errorCode,
      stage: 'auth',
      expiresAt: check.expiresAt,
      latencyMs: Date.now() - begin,
    });
  }
}
