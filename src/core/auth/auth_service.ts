import { type AuthError, isAuthRetryableFetchError } from '@supabase/supabase-js';
import type { i18n } from 'i18next';
import type { Device } from '#platform/platform.ts';
import { createLog } from '../log.ts';
import type { BackendClient } from '../net/backend_client.ts';
import type { BackendReachability } from '../net/backend_reachability.ts';
import { readEnvelope } from '../net/response_envelope.ts';
import type { PartnerCodes } from './partner_codes.ts';
import type { SessionStore } from './session_store.ts';

/** Messages are already translated, or null when there is nothing to show. */
export type AuthResult =
  | {
      success: true;
      message: string | null;
      /** The account exists, but its address must be confirmed before the first sign-in. */
      needsEmailConfirmation: boolean;
    }
  /**
   * A null message means that the browser is open. The session then arrives by a link, through
   * `SessionStore.events`.
   */
  | { success: false; errorMessage: string | null };

export interface AuthServiceOptions {
  session: SessionStore;
  http: BackendClient;
  device: Pick<Device, 'openOutside'>;
  reachability: Pick<BackendReachability, 'observeBackendResponse' | 'reportNetworkFailure'>;
  partnerCodes: Pick<PartnerCodes, 'claimPending'>;
  texts: Pick<i18n, 't' | 'exists'>;
}

const SIGNED_IN_LINK = 'com.korvello.app://login-callback';
const CONFIRMED_LINK = 'com.korvello.app://login-callback/';
const RECOVERY_LINK = 'com.korvello.app://reset-password/';
const ME_MS = 15_000;
const DELETE_MS = 90_000;
const log = createLog('AuthService');

/** What a user can do with an account. */
export class AuthService {
  readonly #session: SessionStore;
  readonly #options: AuthServiceOptions;

  constructor(options: AuthServiceOptions) {
    this.#session = options.session;
    this.#options = options;
  }

  async signInWithEmail(email: string, password: string): Promise<AuthResult> {
    const { t } = this.#options.texts;
    const { error } = await this.#accounts.signInWithPassword({ email: email.trim(), password });
    if (error) return this.#failed(error, 'login');
    void this.refreshMe();
    return succeeded(t('errors.loginSuccess'));
  }

  async register(email: string, password: string, username?: string): Promise<AuthResult> {
    const { t } = this.#options.texts;
    const name = username?.trim();
    const { data, error } = await this.#accounts.signUp({
      email: email.trim(),
      password,
      options: {
        emailRedirectTo: CONFIRMED_LINK,
        ...(name && { data: { username: name, display_name: name } }),
      },
    });
    if (error) return this.#failed(error, 'registration');
    if (!data.session)
      return { ...succeeded(t('errors.emailVerificationRequired')), needsEmailConfirmation: true };
    void this.refreshMe();
    return succeeded(t('errors.registrationSuccess'));
  }

  signInWithGoogle() {
    return this.#signInOutside('google');
  }

  signInWithApple() {
    return this.#signInOutside('apple');
  }

  /** After every sign-in, also one that came by a link. Never fails. */
  async refreshMe() {
    const { http, reachability, partnerCodes } = this.#options;
    if (!this.#session.hasSession()) return;
    await http.get('/auth/me', { timeoutMs: ME_MS }).then(
      (answer) => reachability.observeBackendResponse(answer),
      (error) => reachability.reportNetworkFailure(error),
    );
    await partnerCodes.claimPending().catch((error) => log('partner code waits:', error));
  }

  /** Returns whether the mail was sent. */
  async resetPassword(email: string) {
    const { error } = await this.#accounts.resetPasswordForEmail(email.trim(), { redirectTo: RECOVERY_LINK });
    return !error;
  }

  /** Fails when the mail cannot be sent. */
  async resendSignupEmail(email: string) {
    const options = { emailRedirectTo: CONFIRMED_LINK };
    const { error } = await this.#accounts.resend({ type: 'signup', email: email.trim(), options });
    if (error) throw error;
  }

  async updatePassword(password: string) {
    return (await this.#changeUser({ password })).error === null;
  }

  /**
   * Returns whether the user remains a guest until the new address is confirmed. Throws
   * when the upgrade is refused.
   */
  async upgradeGuestWithEmail(email: string, password: string) {
    const { data, error } = await this.#changeUser({ email: email.trim(), password });
    if (error) throw error;
    return { isGuest: data.user.is_anonymous ?? false };
  }

  /**
   * Opens the browser, from where a link leads back into the same account. Fails when that is not possible.
   */
  async linkGoogleIdentity() {
    const options = { redirectTo: SIGNED_IN_LINK, skipBrowserRedirect: true };
    const { data, error } = await this.#accounts.linkIdentity({ provider: 'google', options });
    if (error) throw error;
    await this.#options.device.openOutside(data.url!);
  }

  /** `sendLastRequests` are sent as the leaving user. */
  signOut(sendLastRequests?: () => Promise<unknown>) {
    return this.#session.signOut(sendLastRequests);
  }

  /** Removes the account for good, then signs out. When it fails, the user stays signed in. */
  async deleteAccount(): Promise<AuthResult> {
    const { http, texts } = this.#options;
    if (!this.#session.hasSession())
      return { success: false, errorMessage: texts.t('errors.notAuthenticated') };
    try {
      const options = { isSigned: true, timeoutMs: DELETE_MS };
      const answer = await http.delete('/auth/account', undefined, options);
      if (answer.status !== 200) {
        const { error } = readEnvelope(answer);
        const errorMessage =
          typeof error === 'string' && error ? error : texts.t('errors.deleteAccountFailed');
        return { success: false, errorMessage };
      }
    } catch (error) {
      log('account not deleted:', error);
      return { success: false, errorMessage: texts.t('errors.connectionRetry') };
    }
    await this.#session.forgetKeptProgress();
    await this.#session.signOut();
    return succeeded(texts.t('errors.accountDeleted'));
  }

  get #accounts() {
    return this.#session.api.client;
  }

  async #signInOutside(provider: 'apple' | 'google'): Promise<AuthResult> {
    const options = { redirectTo: SIGNED_IN_LINK, skipBrowserRedirect: true };
    const { data } = await this.#accounts.signInWithOAuth({ provider, options });
    try {
      await this.#options.device.openOutside(data.url!);
      return { success: false, errorMessage: null };
    } catch (error) {
      log(`${provider}:`, error);
      return { success: false, errorMessage: this.#options.texts.t('errors.noBrowser') };
    }
  }

  async #changeUser(changes: { email?: string; password: string }) {
    if (!this.#session.hasFreshToken()) await this.#session.refreshSession();
    const answer = await this.#accounts.updateUser(changes, { emailRedirectTo: CONFIRMED_LINK });
    if (answer.error) log('user not changed:', answer.error.message);
    return answer;
  }

  #failed(error: AuthError, action: keyof typeof REFUSALS): AuthResult {
    const { texts } = this.#options;
    log(`${action}:`, error.message);
    // The service did not respond, so the address and password may well be right.
    if (isAuthRetryableFetchError(error))
      return { success: false, errorMessage: texts.t('errors.connectionRetry') };
    const { cases, otherwise } = REFUSALS[action];
    const key = cases.find(([sign]) => sign.test(error.message))?.[1] ?? otherwise;
    return { success: false, errorMessage: texts.t(key) };
  }
}

/** The accounts service distinguishes these refusals only by their message. */
const REFUSALS = {
  login: {
    cases: [
      [/invalid login credentials/i, 'errors.invalidLoginCredentials'],
      [/email not confirmed/i, 'errors.emailNotConfirmed'],
      [/too many|rate limit/i, 'errors.tooManyAttempts'],
    ],
    otherwise: 'errors.invalidCredentials',
  },
  registration: {
    cases: [
      [/already registered|already exists/i, 'errors.emailAlreadyExists'],
      [/invalid email|is invalid/i, 'errors.invalidEmail'],
      [/weak password|password should/i, 'errors.weakPassword'],
      [/too many|rate limit/i, 'errors.tooManyAttempts'],
    ],
    otherwise: 'errors.registrationFailed',
  },
} as const;

const succeeded = (message: string | null) =>
  ({ success: true, message, needsEmailConfirmation: false }) as const;
