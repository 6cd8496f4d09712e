import type { SessionStore } from '#core/auth/session_store.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { DAY_MS } from '#core/days.ts';
import type { EngagementEvent } from '#core/services/engagement_events.ts';
import { FIRST_LAUNCH_KEY, SESSION_COUNT_KEY } from '#core/services/engagement_session.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Platform } from '#platform/platform.ts';

export type TriggerVariant = 'soloDev' | 'appStoreRating' | 'discordFeedback';
type DismissAction = 'userSkipped' | 'userTappedCta' | 'autoDismissed';

export interface EngagementPrompt {
  readonly variant: TriggerVariant;
  readonly ctaUrl: string | null;
}

interface EngagementPromptOptions {
  preferences: Platform['preferences'];
  openOutside: Platform['device']['openOutside'];
  session: Pick<SessionStore, 'currentSession'>;
  environment: Readonly<Record<'storeUrl' | 'communityUrl', string | null>>;
  random?: () => number;
}

const LAST_SHOWN = 'engagement_last_shown_at';
const LAST_ACTION = 'engagement_last_dismiss_action';
const LAST_VARIANT = 'engagement_last_variant_id';

const NEEDED_POINTS = 2;
const NEEDED_SESSIONS = 3;
const NEEDED_AGE_MS = 3 * DAY_MS;
const CHANCE = 0.4;
const SHOWN_MS = 15_000;

const coolDownDays = (action: string | undefined) =>
  action === 'userTappedCta' ? 60 : action === 'userSkipped' ? 14 : 7;

/** Now and then asks a regular viewer for a rating or a visit to the community, at most once per run. */
export class EngagementPromptStore extends ChangeNotifier {
  #prompt: EngagementPrompt | null = null;
  #points = 0;
  #wasShown = false;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: EngagementPromptOptions) {
    super();
  }

  get prompt() {
    return this.#prompt;
  }

  recordEngagementEvent(event: EngagementEvent) {
    const { preferences, random = Math.random } = this.options;
    this.#points += event === 'liveWatched' ? 2 : 1;
    if (this.#points < NEEDED_POINTS || this.#wasShown || !this.#isDue() || random() >= CHANCE) return;
    const candidates = this.#prompts().filter(({ variant }) => variant !== preferences.getText(LAST_VARIANT));
    const prompt = candidates[Math.floor(random() * candidates.length)];
    if (!prompt) return;
    this.#wasShown = true;
    this.#prompt = prompt;
    this.#store(LAST_VARIANT, prompt.variant);
    this.#timer = setTimeout(() => this.dismissEngagementPrompt('autoDismissed'), SHOWN_MS);
    this.notifyListeners();
  }

  /** The cool-down starts now, and its length depends on `action`. */
  dismissEngagementPrompt(action: DismissAction) {
    if (!this.#prompt) return;
    clearTimeout(this.#timer);
    this.#store(LAST_ACTION, action);
    this.#store(LAST_SHOWN, Date.now());
    this.#prompt = null;
    this.notifyListeners();
  }

  /** The prompt closes even if no program opens its link. */
  openEngagementCta() {
    const address = this.#prompt?.ctaUrl;
    if (address) void this.options.openOutside(address).catch(ignoreExpectedFailure);
    this.dismissEngagementPrompt('userTappedCta');
  }

  override dispose() {
    clearTimeout(this.#timer);
    super.dispose();
  }

  #isDue() {
    const { preferences, session } = this.options;
    const now = Date.now();
    const firstLaunch = preferences.getInteger(FIRST_LAUNCH_KEY);
    if (firstLaunch === undefined) {
      this.#store(FIRST_LAUNCH_KEY, now);
      return false;
    }
    const accountAgeMs = now - Date.parse(session.currentSession()?.user.created_at ?? '');
    const lastShown = preferences.getInteger(LAST_SHOWN);
    return (
      now - firstLaunch >= NEEDED_AGE_MS &&
      accountAgeMs >= NEEDED_AGE_MS &&
      (preferences.getInteger(SESSION_COUNT_KEY) ?? 0) >= NEEDED_SESSIONS &&
      (lastShown === undefined || now - lastShown >= coolDownDays(preferences.getText(LAST_ACTION)) * DAY_MS)
    );
  }

  /** A prompt whose address is not configured would lead nowhere, so it is left out. */
  #prompts() {
    const { storeUrl, communityUrl } = this.options.environment;
    const prompts: EngagementPrompt[] = [{ variant: 'soloDev', ctaUrl: null }];
    if (storeUrl) prompts.push({ variant: 'appStoreRating', ctaUrl: storeUrl });
    if (communityUrl) prompts.push({ variant: 'discordFeedback', ctaUrl: communityUrl });
    return prompts;
  }

  #store(key: string, value: string | number) {
    void this.options.preferences.set(key, value).catch(ignoreExpectedFailure);
  }
}
