import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import type { FeatureFlags, FlagMap } from '../services/feature_flags.ts';

export class FeatureFlagStore extends ChangeNotifier {
  readonly #featureFlags: Pick<FeatureFlags, 'fetchFeatureFlags'>;
  readonly #latest = new Latest();
  #flags: FlagMap = {};

  constructor(featureFlags: Pick<FeatureFlags, 'fetchFeatureFlags'>) {
    super();
    this.#featureFlags = featureFlags;
  }

  /** Empty until the first load. */
  get flags() {
    return this.#flags;
  }

  async loadFeatureFlags() {
    const asked = this.#latest.next();
    const flags = await this.#featureFlags.fetchFeatureFlags();
    if (asked.isCurrent) this.#show(flags);
  }

  /** Called at sign-out. Also discards the response to a running request. */
  clearFeatureFlags() {
    this.#latest.cancel();
    this.#show({});
  }

  #show(flags: FlagMap) {
    if (!flagMapsDiffer(this.#flags, flags)) return;
    this.#flags = flags;
    this.notifyListeners();
  }
}

const flagMapsDiffer = (before: FlagMap, after: FlagMap) =>
  Object.keys(before).length !== Object.keys(after).length ||
  Object.entries(after).some(([name, value]) => before[name] !== value);
