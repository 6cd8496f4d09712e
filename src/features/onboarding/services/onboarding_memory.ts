import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Platform } from '#platform/platform.ts';

const COMPLETED = 'onboarding_completed';
const VERSION = 'onboarding_version';

/** Whether this device has shown the first-run intro. */
export class OnboardingMemory {
  constructor(private readonly preferences: Platform['preferences']) {}

  isOnboardingCompleted() {
    return this.preferences.getFlag(COMPLETED) === true && (this.preferences.getInteger(VERSION) ?? 0) >= 1;
  }

  /** Never fails: at worst the intro is shown once more. */
  async markOnboardingCompleted() {
    const writes = [this.preferences.set(COMPLETED, true), this.preferences.set(VERSION, 1)];
    await Promise.all(writes).catch(ignoreExpectedFailure);
  }
}
