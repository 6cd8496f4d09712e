import type * as Api from '#api/index.ts';
import type { SessionStore } from '#core/auth/session_store.ts';
import type { BackendClient, MembersAt } from '#core/net/backend_client.ts';
import type { BackendReachability } from '#core/net/backend_reachability.ts';
import { rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { userScopedKey } from '#core/storage/user_scoped_key.ts';
import { pause } from '#core/wait_at_most.ts';
import type { PreferenceValue } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { isPassingStatus } from '#text/passing_statuses.ts';

/** What the backend knows of the account. */
export interface OnboardingStatus {
  hasPlaylists: boolean;
}
export interface OnboardingStateOptions {
  preferences: Platform['preferences'];
  session: Pick<SessionStore, 'currentUserId' | 'hasSession'>;
  http: Pick<BackendClient, 'get' | 'post'>;
  reachability: Pick<BackendReachability, 'observeBackendResponse' | 'reportNetworkFailure'>;
}

const COMPLETED = 'post_registration_completed';
const VERSION = 'post_registration_version';
const STEP = 'post_registration_step';
const PLAYLIST_SKIPPED = 'post_registration_playlist_skipped';
const ANSWER_MS = 15_000;
/** A backend that restarts answers again after seconds. */
const ASK_AGAIN_MS = 2000;

/** Tracks the signed-in user's progress through the set-up that follows registration. Never throws. */
export class OnboardingStateService {
  readonly #preferences: Platform['preferences'];
  readonly #session: OnboardingStateOptions['session'];
  readonly #http: OnboardingStateOptions['http'];
  readonly #reachability: OnboardingStateOptions['reachability'];

  constructor({ preferences, session, http, reachability }: OnboardingStateOptions) {
    this.#preferences = preferences;
    this.#session = session;
    this.#http = http;
    this.#reachability = reachability;
  }

  /** A set-up that was left half-way counts as incomplete, even if it was marked complete earlier. */
  isPostRegistrationCompleted() {
    const isMarked = this.#preferences.getFlag(this.#key(COMPLETED)) === true;
    const version = this.#preferences.getInteger(this.#key(VERSION)) ?? 0;
    return isMarked && version >= 1 && this.readPostRegistrationStep() === 0;
  }

  async markPostRegistrationCompleted() {
    // Preferences update in memory at once, so the new state can be read before these writes finish.
    const written = Promise.all([
      this.#write(COMPLETED, true),
      this.#write(VERSION, 1),
      this.#write(STEP, null),
    ]);
    void this.reportOnboardingComplete();
    await written;
  }

  /** Tells the backend, for the user's other devices. The next account response shows whether that worked. */
  async reportOnboardingComplete() {
    if (!this.#session.hasSession()) return;
    const options = { timeoutMs: ANSWER_MS };
    await this.#http.post('/auth/onboarding-complete', undefined, options).catch(ignoreExpectedFailure);
  }

  savePostRegistrationStep(step: number) {
    return this.#write(STEP, step);
  }

  /** The step at which the set-up resumes; 0 is the first. */
  readPostRegistrationStep() {
    return this.#preferences.getInteger(this.#key(STEP)) ?? 0;
  }

  markPlaylistStepSkipped() {
    return this.#write(PLAYLIST_SKIPPED, true);
  }

  isPlaylistStepSkipped() {
    return this.#preferences.getFlag(this.#key(PLAYLIST_SKIPPED)) === true;
  }

  /** Call this whenever a playlist is added, from any screen. */
  clearPlaylistStepSkipped() {
    return this.#write(PLAYLIST_SKIPPED, null);
  }

  /** Returns null if the backend does not respond; it is then unknown whether the account has playlists. */
  async fetchOnboardingStatus(): Promise<OnboardingStatus | null> {
    if (!this.#session.hasSession()) return null;
    try {
      const ask = () => this.#http.get('/auth/me', { timeoutMs: ANSWER_MS });
      let answer = await ask();
      if (isPassingStatus(answer.status)) {
        await pause(ASK_AGAIN_MS);
        answer = await ask();
      }
      void this.#reachability.observeBackendResponse(answer);
      return answer.status === 200 ? readStatus(answer.json()) : null;
    } catch (error) {
      void this.#reachability.reportNetworkFailure(toFailure(error));
      return null;
    }
  }

  #key(name: string) {
    return userScopedKey(name, this.#session.currentUserId());
  }

  async #write(name: string, value: PreferenceValue | null) {
    const key = this.#key(name);
    const written = value === null ? this.#preferences.remove(key) : this.#preferences.set(key, value);
    await written.catch(ignoreExpectedFailure);
  }
}

function readStatus(answer: unknown): OnboardingStatus | null {
  const { success, data } = rowOf(answer);
  if (success !== true) return null;
  const { user }: MembersAt<'/auth/me'> = rowOf(data);
  const { stats }: Api.Unread<Api.User> = rowOf(user);
  const { playlistsCount }: Api.Unread<Api.User['stats']> = rowOf(stats);
  return { hasPlaylists: Number(playlistsCount ?? 0) > 0 };
}
