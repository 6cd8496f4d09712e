import type { i18n } from 'i18next';
import { EventStream } from '#core/event_stream.ts';
import { normalizeUrl } from '#provider/normalize_url.ts';
import { WANTS_LOGIN } from '#text/row_values.ts';
import {
  isLoginRefused,
  type XtreamAccountCheck,
  type XtreamLogin,
} from '../services/diagnosis/account_check.ts';
import { isDiagnosableError, localizedDiagnosisMessage } from '../services/diagnosis/diagnosis_message.ts';
import type { PlaylistLinkDiagnosis } from '../services/diagnosis/link_diagnosis.ts';
import { diagnosisSummary, type LinkDiagnosisResult } from '../services/diagnosis/link_diagnosis_result.ts';
import type { MacAddressCheck } from '../services/diagnosis/portal_check.ts';
import { precheckLink } from '../services/diagnosis/precheck_link.ts';
import type { Playlist } from '../services/playlist.ts';
import { EMPTY_DRAFT, type PlaylistDraft } from '../services/playlist_draft.ts';
import { freePlaylistName, parseXtreamLink, type XtreamLink } from '../services/playlist_links.ts';
import {
  type NewPlaylist,
  NO_ANSWER,
  type PlaylistApiResult,
  type PlaylistService,
} from '../services/playlist_service.ts';
import type { PlaylistStore } from './playlist_store.ts';
import type { PlaylistSwitcher } from './playlist_switcher.ts';

export interface AddFinding {
  action:
    | 'link_precheck'
    | 'submit'
    | 'm3u_as_xtream'
    | 'prevalidate'
    | 'device_check'
    | 'added'
    | 'error'
    | 'diagnosis'
    | 'device_probe';
  /** A code that contains no user input, such as "m3u_ok" or "http_403". */
  detail: string | null;
}

export interface AddDiagnosis {
  readonly error: string | null;
  readonly errorCode: string;
  /** The same playlist without encryption, where that is what fails, or with it, where only that works. */
  readonly otherDraft: PlaylistDraft | null;
}

export type AddOutcome =
  | {
      readonly kind: 'added';
      readonly playlist: Playlist;
      /** The server's Xtream API is disabled, so only its M3U list is used. */
      readonly hasFallenBack: boolean;
      /** Resolves when the playlist is active and its content has loaded, or when that has failed. */
      readonly ready: Promise<void>;
    }
  | {
      readonly kind: 'refused';
      readonly error: string;
      /** For reports: "not_a_playlist:store". */
      readonly errorCode: string | null;
      /** A more exact text may follow within some seconds. */
      readonly diagnosis: Promise<AddDiagnosis | null>;
    };

interface CheckedDraft {
  wanted: NewPlaylist;
  check: XtreamAccountCheck | null;
  hasFallenBack: boolean;
  probe?: LinkDiagnosisResult;
  refusal?: string | null;
}
/** A portal that names one of these refuses the kind of device, so another MAC address would not help. */
const IS_ABOUT_KIND = /firmware|version|model|update/i;
type Refusal = Extract<PlaylistApiResult<Playlist>, { success: false }>;

export interface PlaylistAdderOptions {
  playlists: PlaylistStore;
  switcher: PlaylistSwitcher;
  service: PlaylistService;
  diagnosis: PlaylistLinkDiagnosis;
  checkXtreamAccount: (login: XtreamLogin) => Promise<XtreamAccountCheck>;
  /** Called before the checks, because a provider's certificate may have expired. */
  forgiveExpiry: (address: string) => void;
  checkMacPortal: (portalUrl: string, macAddress: string) => Promise<MacAddressCheck>;
  texts: Pick<i18n, 't' | 'language'>;
  /** A provider to try the application with; null when none is configured. */
  demoProvider: { readonly address: string; readonly username: string; readonly password: string } | null;
}

/**
 * Adds a playlist and makes it the active one. The device checks the provider first, because many providers
 * refuse the backend, and sends its findings with the request.
 */
export class PlaylistAdder {
  /** Emits each step of an attempt, for usage reports. */
  readonly findings = new EventStream<AddFinding>();

  constructor(private readonly options: PlaylistAdderOptions) {}

  /** The demo provider, offered to an account without a playlist. */
  get demo(): PlaylistDraft | null {
    const { demoProvider, playlists } = this.options;
    if (!demoProvider || playlists.playlists.length > 0) return null;
    const { address: link, ...login } = demoProvider;
    return { ...EMPTY_DRAFT, type: 'xtream', name: 'Demo', link, ...login };
  }

  /** Never rejects, and continues after the calling screen has closed. */
  async add(draft: PlaylistDraft): Promise<AddOutcome> {
    const { texts, service } = this.options;
    const malformed = precheckLink(draft.type, draft.link);
    if (malformed) {
      this.findings.add({ action: 'link_precheck', detail: diagnosisSummary(malformed) });
      return this.#refuse(malformed);
    }
    this.findings.add({ action: 'submit', detail: draft.type });
    const checked = await this.#checkDraft(draft);
    const refused = this.#refusedByProvider(checked);
    if (refused) return refused;
    const { wanted, check, hasFallenBack, probe } = checked;
    const { playlists } = this.options;
    const previousId = playlists.activePlaylist?.id;
    const knownIds = playlists.playlists.map(({ id }) => id);
    const answer = await service.addPlaylist(wanted);
    const result = answer.success ? answer : await this.#findAdded(wanted, answer, knownIds);
    if (result.success) {
      const playlist = result.data;
      this.findings.add({ action: 'added', detail: wanted.type });
      const isLetIn = wanted.preValidated || check?.ok || playlist.status === 'online';
      const ready = this.#activate(isLetIn || !previousId ? playlist.id : previousId);
      return { kind: 'added', playlist, hasFallenBack, ready };
    }
    const { error, errorCode, networkError } = result;
    this.findings.add({ action: 'error', detail: networkError ?? 'rejected' });
    // The backend says that the subscription is over, and the device's own check since when.
    const expiresAt = errorCode === 'PLAYLIST_EXPIRED' && check?.expiresAt;
    const ended =
      expiresAt && localizedDiagnosisMessage(texts, { kind: 'expired', type: wanted.type, expiresAt });
    const diagnosis = this.#diagnose(wanted, check, errorCode, probe).then(
      async (result) =>
        result && {
          error: localizedDiagnosisMessage(texts, result),
          errorCode: diagnosisSummary(result),
          otherDraft: await this.#findOther(draft, wanted, result),
        },
    );
    return { kind: 'refused', error: ended || error, errorCode, diagnosis };
  }

  /** The outcome when the device's own check leaves no doubt, so that the backend need not be asked. */
  #refusedByProvider({ check, probe, refusal }: CheckedDraft) {
    const { texts } = this.options;
    if (probe?.code === 'no_entries' || probe?.code === 'stream') return this.#refuse(probe);
    if (check?.errorCode === 'expired')
      return this.#refuse({ kind: 'expired', type: 'xtream', expiresAt: check.expiresAt });
    if (check?.banned) return refusedFor(texts.t('monitoring.accountBannedDetail'), 'banned');
    if (!refusal) return null;
    if (refusal === WANTS_LOGIN)
      return refusedFor(texts.t('addPlaylist.diagnosis.portalWantsLogin'), 'portal_wants_login');
    const text = IS_ABOUT_KIND.test(refusal) ? 'portalRefusedKind' : 'portalRefused';
    return refusedFor(texts.t(`addPlaylist.diagnosis.${text}`, { reason: refusal }), 'portal_refused');
  }

  #refuse(result: LinkDiagnosisResult) {
    const { texts } = this.options;
    const error = localizedDiagnosisMessage(texts, result) ?? texts.t('errors.addError');
    return refusedFor(error, diagnosisSummary(result));
  }

  /** Checks the provider from this device and returns the playlist in a form that works. */
  async #checkDraft(typed: PlaylistDraft): Promise<CheckedDraft> {
    const { playlists, texts } = this.options;
    const link = normalizeUrl(typed.link);
    this.options.forgiveExpiry(link);
    const name =
      typed.name.trim() || freePlaylistName(texts.t('addPlaylist.defaultName'), playlists.playlists);
    const draft = { ...typed, link, name };
    switch (draft.type) {
      case 'm3u': {
        // For an M3U link of an Xtream server, the API offers more than the list does.
        const login = parseXtreamLink(link);
        if (!login) return this.#checkList(draft);
        this.findings.add({ action: 'm3u_as_xtream', detail: null });
        const checked = await this.#checkXtream(name, { ...login, list: link });
        const { check, hasFallenBack } = checked;
        const isList = !hasFallenBack && !check.ok && !check.banned && isNoXtreamServer(check.errorCode);
        // A list is what the viewer has asked for.
        return isList ? { ...(await this.#checkList(draft)), check } : { ...checked, hasFallenBack: false };
      }
      case 'xtream':
        return this.#checkXtream(name, parseXtreamLink(link) ?? { ...draft, baseUrl: link });
      case 'macPortal':
        return this.#checkPortal(draft);
    }
  }

  async #checkList({ name, link: url }: PlaylistDraft): Promise<CheckedDraft> {
    const probe = await this.options.diagnosis.checkM3uOnDevice(url);
    const preValidated = probe.deviceProbe === 'm3u_ok';
    this.findings.add({ action: 'device_check', detail: preValidated ? 'm3u_ok' : 'm3u_no' });
    return { wanted: { type: 'm3u', name, url, preValidated }, check: null, probe, hasFallenBack: false };
  }

  async #checkXtream(
    name: string,
    { baseUrl: url, username, password, list }: XtreamLink & Pick<XtreamLogin, 'list'>,
  ) {
    const check = await this.options.checkXtreamAccount({
      server: url,
      username,
      password,
      list,
      isNew: true,
    });
    this.findings.add({ action: 'prevalidate', detail: checkSummary(check) });
    const listUrl = !check.ok && !check.banned && check.m3uFallbackUrl;
    const wanted: NewPlaylist = listUrl
      ? { type: 'm3u', name, url: listUrl, preValidated: true }
      : { type: 'xtream', name, url, username, password, xtreamCheck: check };
    return { wanted, check, hasFallenBack: !!listUrl };
  }

  async #checkPortal({ type, name, link: url, ...draft }: PlaylistDraft): Promise<CheckedDraft> {
    const macAddress = draft.macAddress.trim();
    const { ok: preValidated, refusal, isNoPortal } = await this.options.checkMacPortal(url, macAddress);
    this.findings.add({ action: 'device_check', detail: preValidated ? 'mac_ok' : 'mac_no' });
    const wanted: NewPlaylist = { type, name, url, macAddress, preValidated };
    const probe = isNoPortal && ({ kind: 'not_a_playlist', code: 'html', type } as const);
    return { wanted, check: null, hasFallenBack: false, refusal, ...(probe && { probe }) };
  }

  /** Finds the playlist after a failed request: the response may have been lost, or it may be a duplicate. */
  async #findAdded(
    wanted: NewPlaylist,
    refusal: Refusal,
    knownIds: readonly string[],
  ): Promise<PlaylistApiResult<Playlist>> {
    const isDuplicate = refusal.errorCode === 'PLAYLIST_DUPLICATE';
    if (!isDuplicate && refusal.errorCode !== NO_ANSWER) return refusal;
    const { name: _, xtreamCheck, ...address } = wanted;
    if (isLoginRefused(xtreamCheck?.errorCode)) return refusal;
    const { playlists } = this.options;
    await playlists.loadPlaylists({ force: true });
    const found = playlists.playlists.find((playlist) => keyOf(playlist) === keyOf(wanted));
    if (!found) return refusal;
    // A viewer who adds it again may have a new password, which the backend checks
    // where this device could not.
    const isOlder = isDuplicate || knownIds.includes(found.id);
    return isOlder && wanted.password
      ? playlists.updatePlaylist(found.id, { ...address, name: found.name })
      : { success: true, data: found };
  }

  /** A playlist that nobody could open yet does not take the place of one that works. */
  async #activate(id: string) {
    const { playlists, switcher } = this.options;
    await playlists.loadPlaylists({ force: true });
    // Forced, because the backend may have activated it already while its content is not loaded yet.
    await switcher.switchPlaylist(id, { force: true });
  }

  async #diagnose(
    { type, url, username, password }: NewPlaylist,
    check: XtreamAccountCheck | null,
    errorCode: string | null,
    probe: LinkDiagnosisResult | undefined,
  ) {
    if (!isDiagnosableError(errorCode)) return null;
    const { diagnosis } = this.options;
    const input = { type, url, username: username ?? '', password: password ?? '' };
    // Only the check speaks the language of portals.
    const result = type === 'macPortal' && probe ? probe : await diagnosis.diagnose(input, check);
    this.#report(result);
    return result;
  }

  async #findOther(draft: PlaylistDraft, wanted: NewPlaylist, { kind, code = '' }: LinkDiagnosisResult) {
    if (kind === 'untrusted') return withScheme(draft, 'https', 'http');
    const isSilent = kind === 'unreachable' && !code.startsWith('http_');
    const secure = isSilent && wanted.type !== 'macPortal' && withScheme(draft, 'http', 'https');
    if (!secure) return null;
    const { type, username, password } = wanted;
    const login = { username: username ?? '', password: password ?? '' };
    const url = wanted.url.replace(/^http:/i, 'https:');
    const found = await this.options.diagnosis.diagnose({ type, url, ...login });
    return found.kind === 'ok_on_device' ? secure : null;
  }

  #report(result: LinkDiagnosisResult) {
    this.findings.add({ action: 'diagnosis', detail: diagnosisSummary(result) });
    if (result.type === 'm3u' && result.deviceProbe)
      this.findings.add({ action: 'device_probe', detail: result.deviceProbe });
  }
}

const refusedFor = (error: string, errorCode: string): AddOutcome => ({
  kind: 'refused',
  error,
  errorCode,
  diagnosis: Promise.resolve(null),
});

/** Null unless the address begins with the first of them. */
function withScheme(draft: PlaylistDraft, from: string, to: string): PlaylistDraft | null {
  const link = normalizeUrl(draft.link);
  const start = `${from}://`;
  return link.toLowerCase().startsWith(start)
    ? { ...draft, link: `${to}://${link.slice(start.length)}` }
    : null;
}

function checkSummary({ ok, m3uFallbackUrl, errorCode }: XtreamAccountCheck) {
  if (ok) return 'ok';
  if (m3uFallbackUrl) return 'm3u_fallback';
  // In "network: getaddrinfo ENOTFOUND tv.example" only the first word is our code.
  const [word = ''] = (errorCode ?? '').split(/[:\s]/, 1);
  return word.replace(/[^\w.-]/g, '').slice(0, 40) || null;
}

/** The server responded, but not like an Xtream server. */
const isNoXtreamServer = (errorCode: string | null) =>
  errorCode !== null &&
  (errorCode.startsWith('http_') ||
    ['empty_body', 'malformed_response', 'no_user_info', 'auth_failed'].includes(errorCode));

/**
 * Identifies a playlist however its address was typed. Links stay case-sensitive because they contain logins.
 */
function keyOf({ type, url, username, macAddress }: Playlist | NewPlaylist) {
  const address = normalizeUrl(url);
  const place = URL.canParse(address) ? new URL(address).href : address;
  const box = macAddress?.replace(/[:-]/g, '').toUpperCase();
  return [type, place.replace(/\/+$/, ''), username?.trim(), box].join(' ');
}
