import type * as Api from '#api/index.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { appBuildNumber, type DeviceRecord } from '#core/device_facts.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient, MembersAt } from '#core/net/backend_client.ts';
import { rowOf, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, toFailure } from '#core/services/failure.ts';
import type { Platform } from '#platform/platform.ts';

export interface AppUpdateInfo {
  readonly latestBuild: number;
  /** The installed build no longer works with the backend. */
  readonly required: boolean;
  readonly storeUrl: string | null;
  /** A Fire TV has no store page; its Downloader app takes this code. */
  readonly downloaderCode: string | null;
}
export interface AppUpdateOptions {
  http: Pick<BackendClient, 'get'>;
  platform: Pick<Platform, 'device' | 'preferences' | 'surroundings'>;
  device: DeviceRecord;
}

const DISMISSED = 'update_prompt_dismissed_build';
const BETWEEN_CHECKS_MS = 6 * HOUR_MS;
const ANSWER_MS = 15_000;
/** Builds from this number on are the edition for Fire TV. */
const FIRST_FIRE_TV_BUILD = 2000;
const STORE_LINKS: Readonly<Record<string, keyof Api.StoreLinks>> = { android: 'play', androidtv: 'play' };
const log = createLog('AppUpdate');

/** Checks for a newer build for this device, at start-up and on every return to the foreground. */
export class AppUpdateChecker extends ChangeNotifier {
  #info: AppUpdateInfo | null = null;
  #checkedAt: number | null = null;
  #checking: Promise<void> | null = null;
  #stopObserving: (() => void) | null = null;
  readonly #options: AppUpdateOptions;

  constructor(options: AppUpdateOptions) {
    super();
    this.#options = options;
  }

  /** Null while the installed build is the newest, as far as is known. */
  get info() {
    return this.#info;
  }

  startUpdateChecker() {
    this.#stopObserving ??= this.#options.platform.surroundings.onLifecycle((state) => {
      if (state === 'resumed') void this.checkForUpdate();
    });
    return this.checkForUpdate();
  }

  /** Never rejects; after a failure the previous result stays. */
  checkForUpdate(): Promise<void> {
    if (this.#checkedAt !== null && isYoungerThan(BETWEEN_CHECKS_MS, this.#checkedAt))
      return Promise.resolve();
    this.#checking ??= this.#check()
      .catch((error) => log('check failed:', toFailure(error)))
      .finally(() => {
        this.#checking = null;
      });
    return this.#checking;
  }

  /** The viewer has seen the offer of this build, or of a newer one, and does not want it. */
  isUpdatePromptDismissed(latestBuild: number) {
    return (this.#options.platform.preferences.getInteger(DISMISSED) ?? 0) >= latestBuild;
  }

  dismissUpdatePrompt(latestBuild: number) {
    void this.#options.platform.preferences.set(DISMISSED, latestBuild).catch(ignoreExpectedFailure);
    this.notifyListeners();
  }

  override dispose() {
    this.#stopObserving?.();
    super.dispose();
  }

  async #check() {
    const { http, device } = this.#options;
    const options = { withoutToken: true, timeoutMs: ANSWER_MS };
    const answer = await http.get('/system/app-version', options);
    if (answer.status !== 200) return;
    this.#checkedAt = Date.now();
    const data: MembersAt<'/system/app-version'> = rowOf(rowOf(answer.json()).data);
    const platformKey = await this.#platformKey();
    const { latestBuild, minBuild }: Api.Unread<Api.AppBuilds> = rowOf(rowOf(data.platforms)[platformKey]);
    const links: Api.Unread<Api.StoreLinks> = rowOf(data.links);
    const store = STORE_LINKS[platformKey];
    const currentBuild = appBuildNumber(device);
    if (!isBuild(latestBuild) || !isBuild(currentBuild)) return;
    const info: AppUpdateInfo = {
      latestBuild,
      required: isBuild(minBuild) && currentBuild < minBuild && currentBuild < latestBuild,
      storeUrl: store ? textOf(links[store]) : null,
      downloaderCode: platformKey === 'firetv' ? textOf(links.downloaderCode) : null,
    };
    log(`${platformKey} build ${currentBuild} → latest ${latestBuild}${info.required ? ' (FORCED)' : ''}`);
    this.#info = currentBuild < latestBuild ? info : null;
    this.notifyListeners();
  }

  async #platformKey() {
    const { device, platform } = this.#options;
    if (appBuildNumber(device) >= FIRST_FIRE_TV_BUILD) return 'firetv';
    if (!device.isTvDevice) return 'android';
    const { brand, model } = await platform.device.facts();
    return /amazon/i.test(brand) || /^AFT/i.test(model) ? 'firetv' : 'androidtv';
  }
}

const isBuild = (value: unknown): value is number => Number.isInteger(value) && (value as number) > 0;
