import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { ProfileService } from '../services/profile_service.ts';
import type { ProfileStore } from './profile_store.ts';

export type ProfileSwitchPhase = 'idle' | 'committing' | 'resetting' | 'reloading' | 'success' | 'failed';
export interface ProfileSwitchState {
  readonly phase: ProfileSwitchPhase;
  readonly target: string | null;
}

interface ProfileSwitcherOptions {
  profiles: ProfileStore;
  service: Pick<ProfileService, 'getActiveProfile'>;
  http: Pick<BackendClient, 'currentProfileId' | 'put' | 'post'>;
  /** Resets and reloads what the features hold. Neither rejects. */
  lifeCycles: { resetForProfile(): Promise<void>; reloadForProfile(): Promise<void> };
}

const IDLE: ProfileSwitchState = { phase: 'idle', target: null };
const log = createLog('ProfileSwitcher');

/**
 * Makes every feature follow the active profile, whether the viewer chose it, the previous one
 * was deleted, or the backend fell back to another. Switches run one after the other, each to its
 * end, whoever asked for it.
 */
export class ProfileSwitcher extends ChangeNotifier {
  #state = IDLE;
  /** The last queued switch, until it has ended. */
  #last: { target: string; done: Promise<boolean> } | null = null;
  /** The profile whose data the features hold; undefined until they have loaded any. */
  #loadedFor: string | null | undefined;
  readonly #accounts = new Latest();
  #account = this.#accounts.next();
  readonly #stopListening: () => void;

  constructor(private readonly options: ProfileSwitcherOptions) {
    super();
    this.#stopListening = options.profiles.subscribe(() => this.#followActiveProfile());
  }

  get state() {
    return this.#state;
  }

  /**
   * Called when the features begin to load. From then on, every change of profile resets and reloads them.
   */
  start() {
    this.#loadedFor ??= this.options.http.currentProfileId;
  }

  /** Resolves to whether the profile has become the active one. Never rejects. */
  async switchProfile(id: string) {
    const { profiles } = this.options;
    if (this.#last?.target === id) return this.#last.done;
    if (!this.#last && profiles.active?.id === id) return true;
    return this.#queue(id, { commits: true });
  }

  /** At sign-out: running and waiting switches stop. */
  reset() {
    this.#account = this.#accounts.next();
    this.#last = null;
    this.#loadedFor = undefined;
    this.#show(IDLE);
  }

  override dispose() {
    this.#accounts.cancel();
    this.#stopListening();
    super.dispose();
  }

  #followActiveProfile() {
    const id = this.options.profiles.active?.id;
    if (!id || this.#loadedFor === undefined || id === this.#loadedFor) return;
    this.#loadedFor = id;
    const isOwnCommit = this.#state.phase === 'committing' && this.#state.target === id;
    if (!isOwnCommit) void this.#queue(id, { commits: false });
  }

  #queue(target: string, { commits }: { commits: boolean }) {
    const account = this.#account;
    const done: Promise<boolean> = Promise.resolve(this.#last?.done).then(async () => {
      const isDone = account.isCurrent && (await this.#perform(target, commits, account));
      if (this.#last?.done === done) this.#last = null;
      return isDone;
    });
    this.#last = { target, done };
    return done;
  }

  async #perform(target: string, commits: boolean, account: PendingRequest) {
    const { profiles, lifeCycles } = this.options;
    const startedAt = Date.now();
    const enter = (phase: ProfileSwitchPhase) => {
      if (!account.isCurrent) return false;
      log(`${phase} ${target} after ${Date.now() - startedAt}ms`);
      this.#show({ phase, target });
      return phase !== 'failed';
    };
    if (commits) {
      enter('committing');
      // The profile may have been deleted while the switch was waiting.
      if (profiles.profileList.some(({ id }) => id === target))
        await profiles.commitActiveProfile(target).catch(ignoreExpectedFailure);
      if (profiles.active?.id !== target) return enter('failed');
    }
    // The start has asked who is watching, and loads everything once it knows.
    if (this.#loadedFor === undefined) return enter('success');
    if (!enter('resetting')) return false;
    await lifeCycles.resetForProfile();
    if (!enter('reloading')) return false;
    void this.#informBackend();
    await lifeCycles.reloadForProfile();
    if (account.isCurrent) void this.#checkBackend(target);
    return enter('success');
  }

  /** Moves this device's running streams to the new profile, and has the titles matched again. */
  async #informBackend() {
    const { http } = this.options;
    await Promise.all([
      http.put('/player/stream-sentrel/profile').catch(ignoreExpectedFailure),
      http.post('/explorer/refresh-matches').catch(ignoreExpectedFailure),
    ]);
  }

  async #checkBackend(expectedId: string) {
    const served = await this.options.service.getActiveProfile();
    if (served && served.id !== expectedId) log(`the backend serves ${served.id} instead of ${expectedId}`);
  }

  #show(state: ProfileSwitchState) {
    this.#state = state;
    this.notifyListeners();
  }
}
