import type { AskAgain } from '#core/ask_again.ts';
import type { SessionStore, SignOutCause } from '#core/auth/session_store.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { leftOf } from '#core/days.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import type { FeatureDestination } from '#core/services/destinations.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import type { OnboardingMemory, OnboardingStateService } from '#features/onboarding';
import type { ProfileStore } from '#features/profiles';
import type { NetworkLink } from '#platform/contract.ts';
import type { ColdStartProgress } from './cold_start_progress.ts';

/** The root page of the application. All other pages are pushed above it on the navigator. */
export type AppPage =
  /** The bare logo of `index.html`, shown while nothing is decided. */
  | { kind: 'opening' }
  /** Leads to the intro or to the sign-in. */
  | { kind: 'splash' }
  /** The introduction that a device shows once, before anybody has signed in. */
  | { kind: 'intro' }
  | { kind: 'signIn' }
  | { kind: 'offline' }
  /** The account has no playlist yet, or its set-up was left half-way. */
  | { kind: 'postRegistration'; displayName?: string | undefined }
  /** Back returns to `openedFrom`, or else to the first tab. */
  | { kind: 'profilePicker'; openedFrom?: FeatureDestination | undefined }
  | { kind: 'coldStart' }
  | { kind: 'mainShell' };

export interface AppStartParts {
  isTvDevice: boolean;
  /** When the page was opened, in milliseconds since 1970. */
  openedAt: number;
  session: Pick<
    SessionStore,
    'hasSession' | 'isLost' | 'currentUserId' | 'refreshSession' | 'events' | 'signOutEvents'
  >;
  networkLinks(): Promise<NetworkLink[]>;
  onboarding: OnboardingMemory;
  onboardingState: OnboardingStateService;
  hasCachedPlaylists(): Promise<boolean>;
  /**
   * Whether the profiles are known, and the backend has said in this run which playlists there are and which is active.
   * Waits for requests that are running, and loads missing profiles.
   */
  hasBackendAnswered(): Promise<boolean>;
  loadPlaylists(): Promise<void>;
  profiles: Pick<
    ProfileStore,
    'isChoiceOpen' | 'loadActiveProfileIdAtStart' | 'bootstrap' | 'loadMissing' | 'restoreActiveProfile'
  >;
  progress: ColdStartProgress;
  /** Calls `loadAgain` after a start during an outage, while the window is in view. */
  startRetry: Pick<AskAgain, 'failed' | 'reset'>;
  /**
   * Loads the data of the main shell and reports its steps to `progress`. Returns false if the playlists came too late for
   * their content to be loaded.
   */
  fillStores(decision: PendingRequest): Promise<boolean>;
  /** Closes every page above the first one. */
  closePages(): void;
  /** Loads the page anew, for what another page has changed. */
  readonly restart: () => void;
  /** Called after a sign-out, to explain it unless the user asked for it. */
  onLeft(cause: SignOutCause): void;
  /** Called once the sign-in page is open although somebody had been signed in. */
  explainLoss(): void;
}

const NETWORK_MS = 500;
const ACCOUNT_MS = { tv: 3000, phone: 4000 };
const REFRESH_MS = 4000;
const PROFILES_MS = 4000;
/** How long the logo is shown without a progress bar. */
const SILENT_WAIT_MS = 600;
/** The shortest time a splash is shown, so that it does not flicker. */
const SPLASH_MS = { tv: 1600, phone: 2000 };
const SHORTEST_LOADER_MS = 2000;
/** After this long the main shell opens even if data is still loading. */
const LONGEST_LOADER_MS = 5000;
const SPLASHES: ReadonlySet<AppPage['kind']> = new Set(['opening', 'splash', 'coldStart']);
const log = createLog('AppShell');

/**
 * Decides on the root page: at start-up, and whenever the session or the network changes. A newer decision
 * supersedes the previous one, whose running loads still fill the stores but no longer change the page.
 */
export class AppStart extends ChangeNotifier {
  #page: AppPage = { kind: 'opening' };
  #splashSince: number;
  readonly #parts: AppStartParts;
  readonly #layout: 'tv' | 'phone';
  readonly #decisions = new Latest();
  /** The user for whom the page was decided. */
  #userId: string | null = null;
  #completing: Promise<void> | null = null;
  /** The decision whose loads have to be repeated because of an outage. */
  #unfilled: PendingRequest | null = null;
  readonly #stopListening: (() => void)[];

  constructor(parts: AppStartParts) {
    super();
    this.#parts = parts;
    this.#layout = parts.isTvDevice ? 'tv' : 'phone';
    this.#splashSince = parts.openedAt;
    this.#stopListening = [
      parts.session.signOutEvents.listen((cause) => this.#leave(cause)),
      parts.session.events.listen((event) => {
        // A recovery mail signs in as well; the new password is chosen on a page above the root.
        if (event === 'signedIn' || event === 'passwordRecovery') this.#follow();
        if (event === 'changedElsewhere') parts.restart();
      }),
    ];
  }

  get page() {
    return this.#page;
  }

  /** Runs at start-up, and when the connection is back. */
  async decide() {
    const { session, profiles, progress } = this.#parts;
    const decision = this.#begin();
    log(`decide: isAuthenticated=${session.hasSession()}, isTV=${this.#parts.isTvDevice}`);
    if (!session.hasSession()) {
      await this.#showSignInRoad(decision);
      if (session.isLost && decision.isCurrent) this.#parts.explainLoss();
      return;
    }
    progress.begin();
    if (this.#page.kind === 'opening') void this.#explainWait(decision);
    else this.#show(decision, { kind: 'coldStart' });
    try {
      if (await this.#isOffline()) return this.#show(decision, { kind: 'offline' });
      profiles.loadActiveProfileIdAtStart();
      if ((await this.#needsSetUp().catch(ignoreExpectedFailure)) === true)
        return this.#show(decision, { kind: 'postRegistration' });
      if (decision.isCurrent) await this.#startCold(decision);
    } finally {
      if (decision.isCurrent) progress.markColdStartDone();
    }
  }

  /** Resolves when the next page has replaced the sign-in page. Concurrent calls share one run. */
  completeSignIn() {
    this.#completing ??= this.#completeSignIn().finally(() => {
      this.#completing = null;
    });
    return this.#completing;
  }

  /** After a registration that needs no confirmation. */
  beginSetUp(displayName: string) {
    void this.#parts.onboarding.markOnboardingCompleted();
    this.#show(this.#begin(), { kind: 'postRegistration', displayName });
  }

  /**
   * Replaces the shell and all pages with the set-up, beginning with the playlist even if that was put off.
   */
  restartSetUp() {
    void this.#parts.onboardingState.clearPlaylistStepSkipped();
    this.#parts.closePages();
    this.#show(this.#begin(), { kind: 'postRegistration' });
  }

  async finishSetUp() {
    const { onboarding, onboardingState, isTvDevice } = this.#parts;
    const decision = this.#begin();
    await Promise.all([
      onboardingState.markPostRegistrationCompleted(),
      onboarding.markOnboardingCompleted(),
    ]);
    if (isTvDevice) return this.decide();
    if (!(await this.#settleProfile(decision))) this.#openFilling(decision);
  }

  /** For a viewer who hands over to another one. */
  showProfilePicker(openedFrom?: FeatureDestination) {
    this.#parts.closePages();
    this.#show(this.#begin(), { kind: 'profilePicker', openedFrom });
  }

  /**
   * Leaves the picker. `ProfileSwitcher` has carried out the choice, if there was one, or is still doing so.
   */
  finishProfileChoice() {
    if (this.#page.kind === 'profilePicker') this.#openFilling(this.#begin());
  }

  finishIntro() {
    void this.#parts.onboarding.markOnboardingCompleted();
    this.#show(this.#begin(), { kind: 'signIn' });
  }

  /** Called by `startRetry`. */
  async loadAgain() {
    const decision = this.#unfilled;
    await Promise.all([this.#parts.profiles.bootstrap(), this.#parts.loadPlaylists()]);
    if (decision) await this.#fillAfterOutage(decision, { isFilled: false });
  }

  override dispose() {
    this.#decisions.cancel();
    this.#parts.startRetry.reset();
    for (const stop of this.#stopListening) stop();
    super.dispose();
  }

  async #completeSignIn() {
    const { onboarding, onboardingState, profiles } = this.#parts;
    if (this.#parts.isTvDevice) return this.decide();
    const decision = this.#begin();
    void onboarding.markOnboardingCompleted();
    const isHalfWay = onboardingState.readPostRegistrationStep() > 0;
    void profiles.bootstrap();
    // This gets its full timeout: without the response, a new user would not be asked for a first playlist.
    const account = await onboardingState.fetchOnboardingStatus();
    if (!decision.isCurrent) return;
    // Without an answer the user gets the benefit of the doubt, as at a later start.
    const hasPlaylists = account?.hasPlaylists ?? true;
    if (hasPlaylists && !isHalfWay && !onboardingState.isPostRegistrationCompleted())
      void onboardingState.markPostRegistrationCompleted();
    const isDone = hasPlaylists && onboardingState.isPostRegistrationCompleted();
    if (!isDone) this.#show(decision, { kind: 'postRegistration' });
    else if (!(await this.#settleProfile(decision))) this.#openFilling(decision);
  }

  /** A link from a mail or a browser can sign somebody in on any page. */
  #follow() {
    if (this.#page.kind === 'signIn') return void this.completeSignIn();
    if (this.#parts.session.currentUserId() === this.#userId) return;
    this.#parts.closePages();
    void this.decide();
  }

  #begin() {
    // The running start no longer counts. While it did, a viewer who comes back would get nothing refreshed.
    if (this.#parts.progress.isActive) this.#parts.progress.markColdStartDone();
    this.#userId = this.#parts.session.currentUserId();
    this.#parts.startRetry.reset();
    return this.#decisions.next();
  }

  /** An expired session shows the splash first; a deliberate sign-out goes straight to the sign-in. */
  #leave(cause: SignOutCause) {
    const decision = this.#begin();
    if (cause === 'user') this.#show(decision, { kind: 'signIn' });
    else void this.#showSignInRoad(decision);
    this.#parts.closePages();
    this.#parts.onLeft(cause);
  }

  async #showSignInRoad(decision: PendingRequest) {
    this.#show(decision, { kind: 'splash' });
    await pause(leftOf(SPLASH_MS[this.#layout], this.#splashSince));
    const isIntroduced = this.#parts.isTvDevice || this.#parts.onboarding.isOnboardingCompleted();
    this.#show(decision, { kind: isIntroduced ? 'signIn' : 'intro' });
  }

  /**
   * Shows the progress only after a delay, because the next page is usually ready before it could be read.
   */
  async #explainWait(decision: PendingRequest) {
    await pause(SILENT_WAIT_MS);
    if (this.#page.kind === 'opening') this.#show(decision, { kind: 'coldStart' });
  }

  /** Televisions have no offline page; they open their shell anyway. */
  async #isOffline() {
    if (this.#parts.isTvDevice) return false;
    const links = await waitAtMost(NETWORK_MS, this.#parts.networkLinks(), null).catch(toFailure);
    return Array.isArray(links) && links.length === 0;
  }

  async #needsSetUp() {
    const { isTvDevice, onboarding, onboardingState, hasCachedPlaylists } = this.#parts;
    const isHalfWay = onboardingState.readPostRegistrationStep() > 0;
    if (isHalfWay) return true;
    if (!isTvDevice && !onboarding.isOnboardingCompleted()) void onboarding.markOnboardingCompleted();
    const isCompleted = onboardingState.isPostRegistrationCompleted();
    if (!isTvDevice && isCompleted && (await hasCachedPlaylists())) return false;

    const limit = ACCOUNT_MS[this.#layout];
    const account = await waitAtMost(limit, onboardingState.fetchOnboardingStatus(), null);
    // Without an answer the user gets the benefit of the doubt.
    const lacksPlaylist = account?.hasPlaylists === false && !onboardingState.isPlaylistStepSkipped();
    if (!isTvDevice && !isCompleted && !lacksPlaylist) void onboardingState.markPostRegistrationCompleted();
    return lacksPlaylist;
  }

  async #startCold(decision: PendingRequest) {
    const { session, progress } = this.#parts;
    this.#show(decision, { kind: 'coldStart' });
    void this.#openMainShell(decision);
    progress.setColdStartStep('token');
    // If the refresh is refused, the session ends, which starts another decision.
    await waitAtMost(REFRESH_MS, session.refreshSession(), null);
    if (!decision.isCurrent) return;
    progress.setColdStartStep('profile');
    if (!(await this.#settleProfile(decision))) await this.#fill(decision);
  }

  /**
   * Activates the profile. If nobody knows which, the viewer is asked, also when a slow backend answers behind the shell.
   * Resolves to false if the caller goes on with the start. Otherwise the viewer's choice or a newer decision does.
   */
  async #settleProfile(decision: PendingRequest) {
    const { profiles } = this.#parts;
    const asking = profiles.loadMissing().then(() => {
      if (!profiles.isChoiceOpen) profiles.restoreActiveProfile();
      else this.#show(decision, { kind: 'profilePicker' });
      return profiles.isChoiceOpen;
    });
    return (await waitAtMost(PROFILES_MS, asking, false)) || !decision.isCurrent;
  }

  /** Opens the main shell at once and loads its data in the background. */
  #openFilling(decision: PendingRequest) {
    this.#show(decision, { kind: 'mainShell' });
    void this.#fill(decision);
  }

  async #fill(decision: PendingRequest) {
    const isFilled = await this.#parts.fillStores(decision);
    void this.#fillAfterOutage(decision, { isFilled });
  }

  /**
   * During an outage most loads of a start fail, and few of them repeat themselves. So this requests profiles and playlists
   * until they arrive, and then loads everything again.
   */
  async #fillAfterOutage(decision: PendingRequest, { isFilled }: { isFilled: boolean }) {
    const { hasBackendAnswered, fillStores, startRetry } = this.#parts;
    const hasAnswered = decision.isCurrent && (await hasBackendAnswered());
    if (!decision.isCurrent) return;
    if (!hasAnswered) {
      this.#unfilled = decision;
      return startRetry.failed();
    }
    startRetry.reset();
    if (!(await this.#settleProfile(decision)) && !isFilled) await fillStores(decision);
  }

  /** Opens the main shell when loading is done, within the splash's shortest and longest time. */
  async #openMainShell(decision: PendingRequest) {
    const { progress } = this.#parts;
    let stop = () => {};
    const isDone = new Promise<void>((resolve) => {
      stop = progress.subscribe(() => progress.isDone && resolve());
    });
    await waitAtMost(LONGEST_LOADER_MS, isDone, undefined);
    stop();
    await pause(leftOf(SHORTEST_LOADER_MS, this.#splashSince));
    if (this.#page.kind === 'coldStart') this.#show(decision, { kind: 'mainShell' });
  }

  #show(decision: PendingRequest, page: AppPage) {
    if (!decision.isCurrent || this.isDisposed) return;
    if (page.kind === this.#page.kind && SPLASHES.has(page.kind)) return;
    if (SPLASHES.has(page.kind) && !SPLASHES.has(this.#page.kind)) this.#splashSince = Date.now();
    this.#page = page;
    this.notifyListeners();
  }
}
