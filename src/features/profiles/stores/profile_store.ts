import { bootPendingProfileKey, bootProfilesKey } from '#core/auth/boot_snapshot_keys.ts';
import type { SessionStore } from '#core/auth/session_store.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { EventStream } from '#core/event_stream.ts';
import { Latest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { BackendRefusal } from '#core/net/response_envelope.ts';
import { parseJson } from '#core/parse_json.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import type { Platform } from '#platform/platform.ts';
import { type Profile, readProfile } from '../services/profile.ts';
import type { ProfileChanges, ProfileService } from '../services/profile_service.ts';
import { readTrackChoice, type TrackChoice } from '../services/track_choice.ts';
import { UnsentTrackChoices } from './unsent_track_choices.ts';

export interface ProfileStoreOptions {
  service: ProfileService;
  http: Pick<BackendClient, 'currentProfileId' | 'profileFallbackEvents'>;
  preferences: Platform['preferences'];
  session: Pick<SessionStore, 'currentUserId'>;
}

const CHOICE_PREFIX = 'active_profile_';
/** An empty list means the account's first profile is still being created, so the request is retried. */
const RETRY_AFTER_MS = [500, 1000];
const TRACK_CHOICES_REST_MS = 500;
const log = createLog('ProfileStore');

/**
 * The account's profiles and the active one, whose id is sent with every backend request.
 * The device and the backend each remember the last choice; `bootstrap` decides which one applies.
 */
export class ProfileStore extends ChangeNotifier {
  /** The ids of profiles that were deleted, on this device or on another one. */
  readonly deletions = new EventStream<string>();
  #profiles: readonly Profile[] = [];
  #active: Profile | null = null;
  #isLoading = false;
  #hasError = false;
  readonly #options: ProfileStoreOptions;
  readonly #loads = new Latest();
  #loading: Promise<void> | null = null;
  /** Counts choices, so that a late response does not undo a newer choice. */
  #choices = 0;
  /** Counts the profiles that were made or deleted here, which a list on its way may not know yet. */
  #edits = 0;
  readonly #unsentTracks: UnsentTrackChoices;
  #trackTimer: ReturnType<typeof setTimeout> | undefined;
  readonly #stopListening: () => void;

  constructor(options: ProfileStoreOptions) {
    super();
    this.#options = options;
    const { service, preferences, session } = options;
    this.#unsentTracks = new UnsentTrackChoices({
      service,
      preferences,
      userId: () => session.currentUserId(),
    });
    this.#stopListening = options.http.profileFallbackEvents.listen((id) => this.onServerFallback(id));
  }

  get profileList() {
    return this.#profiles;
  }

  get active() {
    return this.#active;
  }

  /** That of the active profile, also before the profiles have been loaded. */
  get activeId() {
    return this.#options.http.currentProfileId;
  }

  get isLoading() {
    return this.#isLoading;
  }

  /** True when no profile could be loaded at all. */
  get hasError() {
    return this.#hasError;
  }

  /** True when there are several profiles and nobody has chosen one on this device yet. */
  get isChoiceOpen() {
    return this.#profiles.length > 1 && !this.#active && !this.#storedChoice();
  }

  /**
   * Restores the last chosen id before the profiles are loaded, so that the first requests already carry it.
   */
  loadActiveProfileIdAtStart() {
    const { http, preferences, session } = this.#options;
    if (http.currentProfileId) return;
    const userId = session.currentUserId();
    const keys = userId
      ? [CHOICE_PREFIX + userId]
      : preferences.keys().filter((key) => key.startsWith(CHOICE_PREFIX));
    if (keys.length === 1) http.currentProfileId = preferences.getText(keys[0]!) || null;
  }

  /** Loads the profiles and decides which is active. Never rejects; concurrent calls share one load. */
  bootstrap(): Promise<void> {
    this.#loading ??= this.#load();
    return this.#loading;
  }

  /** Like `bootstrap`, but loads nothing while profiles are known. */
  async loadMissing() {
    if (this.#loading || this.#profiles.length === 0) await this.bootstrap();
  }

  /** If no profile is active, activates the stored choice, else the main profile. */
  restoreActiveProfile() {
    const first = this.#profiles[0];
    if (!first || this.#active) return;
    this.#activate(this.#storedChoice() ?? this.#profiles.find(({ isMain }) => isMain) ?? first);
  }

  /**
   * Also works offline: the backend is told at the next start. Rejects for a profile that is not in the list,
   * or that another device has deleted; that one leaves the list.
   */
  async commitActiveProfile(id: string) {
    const { service, preferences } = this.#options;
    const chosen = this.#find(id);
    if (!chosen) throw new Error('commitActiveProfile called for a profile that is not loaded');
    const choice = ++this.#choices;
    const failure = await service.setActiveProfile(id).then(() => null, toFailure);
    if (failure instanceof BackendRefusal && failure.status === 404) {
      // The host may only lack the call.
      const answered = await this.#askForProfiles().catch(() => []);
      if (choice !== this.#choices) throw failure;
      if (answered.length > 0) this.#takeList(answered);
      this.notifyListeners();
      if (!this.#find(id)) throw failure;
    }
    if (failure) log('set-active waits:', failure);
    // Another one was chosen since, or the user has left.
    if (choice !== this.#choices) return;
    // A load that began meanwhile may still bring the former one.
    this.#choices++;
    this.#activate(this.#find(id) ?? chosen);
    const pendingKey = this.#pendingKey();
    if (pendingKey) await (failure ? preferences.set(pendingKey, id) : preferences.remove(pendingKey));
  }

  /** Called when the backend no longer knows the requested profile and has answered for this one instead. */
  onServerFallback(id: string) {
    if (this.#active?.id === id) return;
    const served = this.#find(id);
    if (served) {
      log(`the server fell back to ${id} (was ${this.#active?.id})`);
      this.#choices++;
      this.#activate(served);
    } else if (!this.#isLoading && this.#profiles.length > 0) {
      this.#active = null;
      void this.bootstrap();
    }
  }

  async createProfile(name: string, avatarId?: string) {
    const { service, session } = this.#options;
    const userId = session.currentUserId();
    const created = await service.createProfile(name, avatarId);
    // Another user may have signed in while the request was running.
    if (!created || session.currentUserId() !== userId) return created;
    this.#edits++;
    this.#show([...this.#profiles, created], this.#active);
    return created;
  }

  async updateProfile(id: string, changes: Omit<ProfileChanges, 'trackPreferences'>) {
    const answered = await this.#options.service.updateProfile(id, changes);
    const changed = answered && this.#unsentTracks.over(answered);
    if (changed)
      this.#show(
        this.#profiles.map((profile) => (profile.id === id ? changed : profile)),
        this.#active?.id === id ? changed : this.#active,
      );
    return changed;
  }

  async deleteProfile(id: string) {
    const isDeleted = await this.#options.service.deleteProfile(id);
    if (!isDeleted) return false;
    this.#edits++;
    this.deletions.add(id);
    const left = this.#profiles.filter((profile) => profile.id !== id);
    const wasActive = this.#active?.id === id;
    this.#show(left, wasActive ? null : this.#active);
    // Who deletes another one while the application asks who is watching has not answered yet.
    if (wasActive) this.restoreActiveProfile();
    return true;
  }

  getAvatars() {
    return this.#options.service.getAvatars();
  }

  trackChoiceFor(streamKey: string): TrackChoice | null {
    return readTrackChoice(this.#active?.trackPreferences[streamKey]);
  }

  /** Choices made in quick succession are sent in one request. */
  recordTrackChoice(streamKey: string, choice: TrackChoice) {
    const profile = this.#active;
    if (!profile) return;
    this.#unsentTracks.add(profile.id, streamKey, choice);
    clearTimeout(this.#trackTimer);
    this.#trackTimer = setTimeout(() => void this.persistTrackPreferences(), TRACK_CHOICES_REST_MS);
    const changed = this.#unsentTracks.over(profile);
    // The list too, because the profile is taken from there when the viewer comes back to it.
    this.#show(
      this.#profiles.map((each) => (each.id === changed.id ? changed : each)),
      changed,
    );
  }

  /**
   * Forgets the active profile's track choices, on the backend too. Returns their
   * number, or null if that failed.
   */
  async resetRememberedTracks() {
    const { id, trackPreferences = {} } = this.#active ?? {};
    const keys = Object.keys(trackPreferences);
    if (!id || keys.length === 0) return 0;
    await this.persistTrackPreferences();
    const emptied = Object.fromEntries(keys.map((key) => [key, {}]));
    if (!(await this.#options.service.updateProfile(id, { trackPreferences: emptied }))) return null;
    this.#unsentTracks.forget(id);
    const cleared = (profile: Profile) =>
      profile.id === id ? { ...profile, trackPreferences: {} } : profile;
    this.#show(this.#profiles.map(cleared), this.#active && cleared(this.#active));
    return keys.length;
  }

  async persistTrackPreferences() {
    clearTimeout(this.#trackTimer);
    await this.#unsentTracks.send();
  }

  reset() {
    this.#options.http.currentProfileId = null;
    this.#loads.cancel();
    this.#loading = null;
    this.#choices++;
    clearTimeout(this.#trackTimer);
    this.#isLoading = this.#hasError = false;
    this.#show([], null);
  }

  async clearActiveProfileKeys() {
    const { preferences } = this.#options;
    const choiceKeys = preferences.keys().filter((key) => key.startsWith(CHOICE_PREFIX));
    await Promise.all(choiceKeys.map((key) => preferences.remove(key)));
  }

  override dispose() {
    this.#loads.cancel();
    clearTimeout(this.#trackTimer);
    this.#stopListening();
    super.dispose();
  }

  async #load() {
    const load = this.#loads.next();
    this.#isLoading = true;
    this.#hasError = false;
    if (this.#profiles.length === 0) this.#profiles = this.#readSnapshot();
    this.notifyListeners();
    try {
      const answered = await this.#askForProfiles();
      if (!load.isCurrent) return;
      if (answered.length > 0) {
        this.#takeList(answered);
        await this.#settle(load);
        void this.persistTrackPreferences();
      }
    } catch (error) {
      log('❌ loadProfiles error:', toFailure(error));
    }
    if (!load.isCurrent) return;
    this.#loading = null;
    this.#isLoading = false;
    this.#hasError = this.#profiles.length === 0;
    this.notifyListeners();
  }

  /** Before the first answer of a run, the known ones are those of the last run. */
  #takeList(answered: readonly Profile[]) {
    const deleted = this.#profiles.filter(({ id }) => !answered.some((profile) => profile.id === id));
    this.#unsentTracks.forgetAllBut(answered);
    this.#profiles = answered.map((profile) => this.#unsentTracks.over(profile));
    this.#writeSnapshot(this.#profiles);
    for (const { id } of deleted) this.deletions.add(id);
  }

  async #askForProfiles(): Promise<Profile[]> {
    const { service } = this.#options;
    const edits = this.#edits;
    let profiles = await service.getProfiles();
    for (const wait of RETRY_AFTER_MS) {
      if (profiles.length > 0) break;
      await pause(wait);
      profiles = await service.getProfiles();
    }
    return edits === this.#edits ? profiles : this.#askForProfiles();
  }

  /**
   * Only while nobody sits here yet, or the active profile has been deleted, does a load choose one. Device and backend
   * may remember different ones then.
   */
  async #settle(load: { isCurrent: boolean }) {
    const { service, preferences } = this.#options;
    const choices = this.#choices;
    const pendingKey = this.#pendingKey();
    const pending = pendingKey ? this.#find(preferences.getText(pendingKey)) : undefined;
    const active = this.#find(this.#active?.id) ?? pending;
    if (active) {
      this.#activate(active);
      // The last choice never reached the backend, so the backend's is out of date.
      if (pendingKey && pending)
        void service
          .setActiveProfile(active.id)
          .then(() => preferences.remove(pendingKey), ignoreExpectedFailure);
      return;
    }
    if (this.#active) {
      this.#show(this.#profiles, null);
      return this.restoreActiveProfile();
    }
    // What another device has chosen says nothing about who sits in front of this one.
    if (this.isChoiceOpen) return;
    const local = this.#storedChoice();
    if (!local) return this.restoreActiveProfile();
    const served = await service.getActiveProfile();
    if (!served || !load.isCurrent || choices !== this.#choices) return;
    if (local.id !== served.id && served.isMain) {
      log(`backend served main as fallback (local=${local.id}, backend=${served.id}) — keeping local choice`);
      this.#activate(local);
      void service.setActiveProfile(local.id).catch(ignoreExpectedFailure);
    } else {
      this.#activate(served);
    }
  }

  #activate(profile: Profile) {
    const { http, preferences } = this.#options;
    http.currentProfileId = profile.id;
    void preferences.set(CHOICE_PREFIX + profile.userId, profile.id).catch(ignoreExpectedFailure);
    this.#show(this.#profiles, this.#unsentTracks.over(profile));
  }

  #storedChoice() {
    return this.#find(this.#options.preferences.getText(CHOICE_PREFIX + this.#profiles[0]?.userId));
  }

  #find(id: string | undefined) {
    return this.#profiles.find((profile) => profile.id === id);
  }

  #show(profiles: readonly Profile[], active: Profile | null) {
    this.#profiles = profiles;
    this.#active = active;
    this.notifyListeners();
  }

  #pendingKey() {
    const userId = this.#options.session.currentUserId();
    return userId && bootPendingProfileKey(userId);
  }

  #readSnapshot() {
    const userId = this.#options.session.currentUserId();
    const rows = userId && parseJson(this.#options.preferences.getText(bootProfilesKey(userId)));
    return (Array.isArray(rows) ? rows : []).flatMap((row) => readProfile(row) ?? []).filter(({ id }) => id);
  }

  #writeSnapshot(profiles: readonly Profile[]) {
    const userId = this.#options.session.currentUserId();
    if (!userId) return;
    void this.#options.preferences
      .set(bootProfilesKey(userId), JSON.stringify(profiles))
      .catch(ignoreExpectedFailure);
  }
}
