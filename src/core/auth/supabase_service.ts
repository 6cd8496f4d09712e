import type { Session } from '@supabase/supabase-js';
import { Failure } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { ChangeNotifier } from '../change_notifier.ts';
import { EventStream } from '../event_stream.ts';
import { createLog } from '../log.ts';
import { AccountsApi, type AccountsProject } from './accounts_api.ts';
import { AuthOutageMonitor } from './auth_outage_monitor.ts';
import {
  bootActiveKey,
  bootPendingProfileKey,
  bootProfilesKey,
  bootXtreamPasswordKey,
  isBootProfileScopedKey,
} from './boot_snapshot_keys.ts';
import { RefreshBackoff } from './refresh_backoff.ts';
import { parseJson, readSession, readUser, type UserRecord, userRecordOf } from './session_record.ts';
import type { UserState } from './user_state.ts';

/** Refused: the user has to sign in again. Outage: nobody can say, and the session stays. */
export type SessionRefreshKind = 'ok' | 'refused' | 'outage';
export type SignOutCause = 'user' | 'refused';
export type SessionEvent = 'signedIn' | 'passwordRecovery' | 'tokenRefreshed' | 'userUpdated';

export interface SupabaseServiceOptions {
  platform: Pick<Platform, 'http' | 'preferences' | 'secrets'>;
  environment: AccountsProject & { readonly hostedAuthConfigured: boolean };
  userState: Pick<UserState, 'reset'>;
}

const USER_KEY = 'user_data';
/** Preference with the project that the stored session belongs to. */
const PROJECT_KEY = 'accounts_project';
/** So long before its end a token is renewed. */
const RENEWAL_MARGIN_MS = 60_000;
const USUAL_TOKEN_SECONDS = 3600;
const SHORTEST_RENEWAL_MS = 30_000;
const LONGEST_TIMER_MS = 2 ** 31 - 1;
const AUTH_LINKS = new Set(['login-callback', 'reset-password']);
/** Refusals after which no further attempt can succeed. */
const ENDED = new Set([
  'invalid_grant',
  'refresh_token_not_found',
  'refresh_token_already_used',
  'user_not_found',
  'session_not_found',
  'session_expired',
  'user_banned',
]);
const ENDED_WORDS = /refresh token not found|invalid refresh token|user not found|session not found/i;
const log = createLog('Supabase');

/**
 * Who is signed in, and with which token. A session lasts until the user signs out or the accounts refuse to renew
 * it while they are in order: neither an expired token nor an outage ends it. Listeners hear of every change.
 */
export class SupabaseService extends ChangeNotifier {
  readonly outage = new AuthOutageMonitor();
  readonly events = new EventStream<SessionEvent>();
  readonly signOutEvents = new EventStream<SignOutCause>();
  readonly api: AccountsApi;
  readonly #platform: SupabaseServiceOptions['platform'];
  readonly #environment: SupabaseServiceOptions['environment'];
  readonly #userState: SupabaseServiceOptions['userState'];
  readonly #backoff = new RefreshBackoff();
  #session: Session | null = null;
  /** Kept when his session is refused: whoever signs in next may be somebody else. */
  #lastUser: UserRecord | null = null;
  #saving = Promise.resolve();
  #resetting = Promise.resolve();
  #starting: Promise<void> | null = null;
  #refreshing: Promise<SessionRefreshKind> | null = null;
  #probing: Promise<boolean> | null = null;
  #renewal: ReturnType<typeof setTimeout> | undefined;
  #recoversPassword = false;

  constructor({ platform, environment, userState }: SupabaseServiceOptions) {
    super();
    this.#platform = platform;
    this.#environment = environment;
    this.#userState = userState;
    this.api = new AccountsApi(platform.http, environment, platform.secrets, {
      current: () => this.#session,
      keep: (session) => this.#keep(session),
    });
  }

  /** Brings back the stored session, without asking anybody. Fails when the settings name no accounts. */
  startSessionStore() {
    this.#starting ??= this.#start();
    return this.#starting;
  }

  currentSession() {
    return this.#session;
  }

  currentAccessToken() {
    return this.#session?.access_token ?? null;
  }

  currentUserId() {
    return this.#session?.user.id ?? null;
  }

  hasSession() {
    return this.#session !== null;
  }

  /** The signed-in user, or the last one while nobody else signs in. */
  lastUser() {
    return this.#lastUser;
  }

  /** Whether the accounts still take the token, by this device's clock. */
  hasFreshToken() {
    return this.#session !== null && this.#tokenLeftMs() > 0;
  }

  /** Never fails; callers at the same time share one refresh. */
  refreshSession(): Promise<SessionRefreshKind> {
    this.#refreshing ??= this.#refresh().finally(() => {
      this.#refreshing = null;
    });
    return this.#refreshing;
  }

  probeAuthHealth() {
    this.#probing ??= this.api.isHealthy().finally(() => {
      this.#probing = null;
    });
    return this.#probing;
  }

  /** For a session that was started elsewhere, by a paired phone for example. Fails with 'denied' when it has ended. */
  async setSessionFromRefreshToken(refreshToken: string) {
    const answer = await this.api.refresh(refreshToken);
    const session = answer.status === 200 ? readSession(answer.json()) : null;
    if (!session) throw new Failure(answer.status < 500 ? 'denied' : 'unavailable');
    await this.#keep(session);
  }

  /**
   * Takes a link by which the accounts send the user back after a mail or a sign-in in the browser, and signs him in
   * with it. False for all other links. Fails in the accounts' own words when the link is spent or was asked for on
   * another device.
   */
  async openAuthLink(link: string) {
    const url = URL.canParse(link) ? new URL(link) : null;
    if (url?.protocol !== 'com.korvello.app:' || !AUTH_LINKS.has(url.host)) return false;
    const refusal = url.searchParams.get('error_description') ?? url.searchParams.get('error');
    if (refusal) throw new Error(refusal);
    const code = url.searchParams.get('code');
    // Without one an address was confirmed, and the user signs in himself.
    if (!code) return true;
    this.#recoversPassword = url.host === 'reset-password';
    try {
      const { error } = await this.api.client.exchangeCodeForSession(code);
      if (error) throw error;
      return true;
    } finally {
      this.#recoversPassword = false;
    }
  }

  /** Ends the session here, whatever the accounts say, and forgets all that belongs to the user. */
  async signOut() {
    const token = this.currentAccessToken();
    this.#end();
    await this.resetUserState();
    // The accounts are told when they can be reached: nothing here depends on it.
    if (token)
      void this.api.signOut(token).catch((error) => log('accounts not told of the sign-out:', error));
    this.signOutEvents.add('user');
  }

  /** Forgets everything of the last user but his session. */
  resetUserState() {
    const user = this.#lastUser;
    this.#lastUser = null;
    this.#resetting = this.#resetting.then(async () => {
      if (user) await this.clearBootSnapshot(user.id).catch((error) => log('boot snapshot stays:', error));
      await this.#userState.reset();
      await this.#save();
    });
    return this.#resetting;
  }

  async clearBootSnapshot(userId: string) {
    const { preferences, secrets } = this.#platform;
    const own = new Set([bootActiveKey(userId), bootProfilesKey(userId), bootPendingProfileKey(userId)]);
    const keys = preferences.keys().filter((key) => own.has(key) || isBootProfileScopedKey(userId, key));
    await Promise.all([
      ...keys.map((key) => preferences.remove(key)),
      secrets.delete(bootXtreamPasswordKey(userId)),
    ]);
  }

  override dispose() {
    clearTimeout(this.#renewal);
    this.api.dispose();
    this.outage.dispose();
    super.dispose();
  }

  async #start() {
    const { secrets, preferences } = this.#platform;
    if (!this.#environment.hostedAuthConfigured)
      throw new Error('KORVELLO_ACCOUNTS_URL and KORVELLO_ACCOUNTS_KEY name no accounts: nobody can sign in');
    const project = preferences.getText(PROJECT_KEY);
    if (project !== this.#project) {
      // What was signed in to other accounts is of no use here.
      if (project) await secrets.delete(sessionKey(project));
      await preferences.set(PROJECT_KEY, this.#project);
    }
    this.#lastUser = readUser(parseJson(await secrets.read(USER_KEY)));
    const session = await this.#readStored();
    if (session) await this.#adopt(session);
    // Asked now, the new token is there when the first screen wants it.
    if (session && !this.hasFreshToken()) void this.refreshSession();
  }

  async #refresh(): Promise<SessionRefreshKind> {
    const before = this.#session;
    if (!before || this.#backoff.leftMs > 0) return 'outage';
    const stored = await this.#readStored().catch(() => null);
    // Another page of this application was faster; the token that it used is spent.
    if (stored && stored.refresh_token !== before.refresh_token && endOf(stored) >= endOf(before)) {
      await this.#adopt(stored);
      if (stored.user.id !== before.user.id) this.events.add('signedIn');
      return 'ok';
    }
    const { kind, session } = await this.#askForRenewal(before);
    // Signed out, or somebody else signed in, while the accounts were asked.
    if (this.#session?.refresh_token !== before.refresh_token) return 'outage';
    if (session) {
      await this.#keep(session, 'tokenRefreshed');
    } else if (kind === 'refused') {
      this.#end();
      await this.#save();
      this.signOutEvents.add('refused');
    } else {
      this.#planRenewal(this.#backoff.leftMs);
    }
    return kind;
  }

  async #askForRenewal(before: Session): Promise<{ kind: SessionRefreshKind; session?: Session }> {
    const answer = await this.api.refresh(before.refresh_token).catch((error) => {
      log('refresh en panne:', error);
      return null;
    });
    const body = parseJson(answer?.text);
    const session = answer?.status === 200 ? readSession(body) : null;
    if (session) {
      this.#backoff.recordGood();
      this.outage.recordGood();
      return { kind: 'ok', session };
    }
    if (answer && answer.status >= 400 && answer.status < 500) {
      const isHealthy = await this.probeAuthHealth();
      if (isHealthy && isTerminalRefreshError(body)) return { kind: 'refused' };
      if (!isHealthy) this.outage.markDegraded();
    }
    this.#backoff.recordOutage();
    this.outage.recordOutage();
    return { kind: 'outage' };
  }

  /** A session that the accounts gave. */
  async #keep(fresh: Session, event?: SessionEvent) {
    const before = this.#session;
    const isSameToken = before?.access_token === fresh.access_token;
    // Counted by this device's clock, which may be hours off.
    const end = Math.floor(Date.now() / 1000) + (fresh.expires_in || USUAL_TOKEN_SECONDS);
    await this.#adopt({ ...fresh, expires_at: isSameToken ? endOf(before) : end });
    await this.#save();
    if (event) this.events.add(event);
    else if (isSameToken) this.events.add('userUpdated');
    else this.events.add(this.#recoversPassword ? 'passwordRecovery' : 'signedIn');
  }

  async #adopt(session: Session) {
    const isSomebodyElse = this.#lastUser !== null && this.#lastUser.id !== session.user.id;
    if (isSomebodyElse) {
      // Nothing may be asked for with either token until the first user is forgotten.
      this.#session = null;
      void this.resetUserState();
    }
    await this.#resetting;
    this.#session = session;
    this.#lastUser = userRecordOf(session.user);
    // What was stored went with the first user.
    if (isSomebodyElse) await this.#save();
    this.#planRenewal(this.#tokenLeftMs() - RENEWAL_MARGIN_MS);
    this.notifyListeners();
  }

  #end() {
    this.#session = null;
    clearTimeout(this.#renewal);
    this.notifyListeners();
  }

  /** Each turn stores what holds by then: a late one never brings back what has ended. */
  #save() {
    const { secrets } = this.#platform;
    const put = (key: string, value: unknown) =>
      value ? secrets.write(key, JSON.stringify(value)) : secrets.delete(key);
    this.#saving = this.#saving
      .then(() => put(sessionKey(this.#project), this.#session))
      .then(() => put(USER_KEY, this.#lastUser))
      .catch((error) => log('session not stored:', error));
    return this.#saving;
  }

  #planRenewal(inMs: number) {
    clearTimeout(this.#renewal);
    if (this.isDisposed) return;
    const delay = Math.min(Math.max(inMs, SHORTEST_RENEWAL_MS), LONGEST_TIMER_MS);
    this.#renewal = setTimeout(() => void this.refreshSession(), delay);
  }

  async #readStored() {
    return readSession(parseJson(await this.#platform.secrets.read(sessionKey(this.#project))));
  }

  #tokenLeftMs() {
    return endOf(this.#session) * 1000 - Date.now();
  }

  get #project() {
    return new URL(this.#environment.supabaseUrl).hostname.split('.')[0]!;
  }
}

function isTerminalRefreshError(answer: unknown) {
  const { code, error_code, error, message, msg } = (answer ?? {}) as Record<string, unknown>;
  return (
    [code, error_code, error].some((word) => ENDED.has(String(word).trim().toLowerCase())) ||
    ENDED_WORDS.test(String(message ?? msg ?? ''))
  );
}

const sessionKey = (project: string) => `sb-${project}-auth-token`;
const endOf = (session: Session | null) => session?.expires_at ?? 0;
