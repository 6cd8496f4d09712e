import { isYoungerThan } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import { showInfoToast } from '#kit/overlays/toasts.ts';
import type { ChannelVersion } from '#provider/catalogue/records.ts';
import { classifyVersion, qualityTier } from '#text/version_menu.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { ChannelAttempts } from './channel_attempts.ts';
import { AutoQualityRules } from './quality/auto_quality_rules.ts';

const EVERY_MS = 500;
/** Between two checks. It takes longer only when the computer has slept, or in a hidden window, whose timers are slow. */
const LONGEST_GAP_MS = 10_000;
/** Of what a level needs. The next one is below that. */
const LOWER_LEVEL = 0.9;
const log = createLog('LiveAuto');

/**
 * Lowers the quality of a channel when the network cannot carry it: first to a lower level of the same stream, then to
 * a lighter stream.
 */
export class AutoQuality implements PlayerPart {
  #rules = new AutoQualityRules(performance.now());
  #checkedAt = Date.now();
  #steppedDownTo: { tier: number | null } | undefined;
  #streamId: number | null = null;
  /** The levels of this stream that were too heavy. */
  #heavyLevels = new Set<string>();
  #hlsBitrate = 'max';
  /** Bits per second of the present level: the mean of what was read while it played. */
  #rate = { mean: 0, readings: 0 };

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { isLive, engine } = this.page;
    if (!isLive) return;
    this.page.every(EVERY_MS, () => this.#check());
    this.page.listen(engine.renewedRequests, () => this.#rules.beginAgain(performance.now()));
  }

  beforeOpening() {
    const { parts, view, isLive, services, engine } = this.page;
    if (!isLive) return;
    const { hlsBitrate } = services.qualityCeiling;
    if (hlsBitrate !== this.#hlsBitrate) engine.set('hls-bitrate', hlsBitrate);
    this.#hlsBitrate = hlsBitrate;
    const streamId = parts.channels.attempts?.current ?? null;
    if (streamId !== this.#streamId) this.#heavyLevels = new Set();
    this.#streamId = streamId;
    this.#rate = { mean: 0, readings: 0 };
    // When the same stream reconnects, its earlier stalls still count. Without a picture so far, the time
    // since the first attempt does not: the viewer was looking at an error.
    if (view.isReconnecting && parts.videoReadiness.hadPicture) return;
    this.#rules = new AutoQualityRules(performance.now(), this.#steppedDownTo);
    this.#steppedDownTo = undefined;
  }

  #check() {
    const { view, engine, parts, services } = this.page;
    const hasSlept = !isYoungerThan(LONGEST_GAP_MS, this.#checkedAt);
    this.#checkedAt = Date.now();
    // The channel needs some seconds to come back, which say nothing about the network.
    if (hasSlept) this.#rules = new AutoQualityRules(performance.now(), { tier: null });
    const { attempts } = parts.channels;
    if (!attempts || view.replay || view.errorMessage !== null || view.hasStalled) return;
    // The channel's other streams cannot be located.
    if (!this.page.isOfActivePlaylist) return;
    // The old stream is over, and the time until the next one is opened says nothing about the network.
    if (engine.state.isCompleted || parts.liveStream.isSearching) return;
    // Nor does an outage of the provider.
    if (attempts.awaitedMs > 0) return;
    const { hadPicture: hasPicture, movedAt } = parts.videoReadiness;
    if (hasPicture && this.#isHeavyAgain) return this.#openLowerLevel('the same level again');
    const now = performance.now();
    const isWaiting = hasPicture && movedAt !== null && engine.state.isPlaying && !parts.liveEdge.isPaused;
    const { isTvDevice } = services.device;
    const isStreamAutomatic = parts.channels.isQualityAutomatic && !isTvDevice;
    const hasLowerLevel = this.#hasLowerLevel;
    if (hasLowerLevel && isWaiting && now - movedAt <= EVERY_MS) void this.#measure();
    const lighter = isTvDevice ? null : attempts.lighter();
    const action = this.#rules.judge({
      now,
      hasPicture,
      hasLighter: hasLowerLevel || lighter !== null,
      stalledMs: isWaiting ? now - movedAt : 0,
      isAutomatic: hasLowerLevel || isStreamAutomatic,
    });
    switch (action.kind) {
      case 'hintLighter':
        return showInfoToast(services, services.texts.t('playerControls.qualityMenu.tryLighter'));
      case 'raiseCeiling':
        log('20 calm minutes: the ceiling goes up');
        services.qualityCeiling.hlsBitrate = 'max';
        if (isStreamAutomatic) services.qualityCeiling.raise();
        return;
      case 'lowerCeiling':
        log('ceiling lowered to', action.tier);
        return services.qualityCeiling.lowerTo(action.tier);
      case 'stepDown':
        if (hasLowerLevel) this.#openLowerLevel(action.reason);
        else if (lighter) this.#stepDown(attempts, lighter, action.reason);
    }
  }

  /** False as well while nothing is known of the stream. */
  get #hasLowerLevel() {
    const { videoTracks, selected } = this.page.engine.state;
    const isOther = (id: string) => id !== selected.video && !this.#heavyLevels.has(id);
    return this.#hlsBitrate !== 'min' && videoTracks.some(({ id }) => isOther(id));
  }

  /** What a server says of its levels need not be true. */
  get #isHeavyAgain() {
    const level = this.page.engine.state.selected.video;
    const hasLimit = this.#hlsBitrate !== 'max' && this.#hlsBitrate !== 'min';
    return hasLimit && level !== null && this.#heavyLevels.has(level);
  }

  async #measure() {
    const rate = this.#rate;
    const now = Number(await this.page.engine.get('video-bitrate'));
    if (now > 0) rate.mean += (now - rate.mean) / ++rate.readings;
  }

  /** Opens the same stream again. The viewer is not told, because the next channel does the same by itself. */
  #openLowerLevel(reason: string) {
    const { engine, parts, services } = this.page;
    const isUnknown = this.#isHeavyAgain || !parts.videoReadiness.hadPicture;
    const level = engine.state.selected.video;
    if (level !== null) this.#heavyLevels.add(level);
    // The rate of a moment depends on the scene, and would skip levels after a calm one.
    const limit = isUnknown ? 0 : Math.floor(LOWER_LEVEL * this.#rate.mean);
    log(`down (${reason}) to a level of at most ${limit} bit/s`);
    services.qualityCeiling.hlsBitrate = limit ? String(limit) : 'min';
    this.#steppedDownTo = { tier: null };
    parts.stallWatch.reset();
    this.page.show({ isLoading: true });
    void parts.liveStream.openAgain();
  }

  #stepDown(attempts: ChannelAttempts, version: ChannelVersion, reason: string) {
    const { texts } = this.page.services;
    const quality =
      classifyVersion(version, (key) => texts.t(key)).shortLabel ??
      texts.t('playerControls.qualityMenu.unknownShort');
    log(`down (${reason}) to ${quality}`);
    // A stream that has sent nothing may be dead, which says nothing about the network.
    this.#steppedDownTo = { tier: attempts.leaveEarly() ? qualityTier(version) : null };
    showInfoToast(this.page.services, texts.t('playerControls.qualityMenu.slowDown', { quality }));
    void this.page.parts.channels.stepDown(version.streamId);
  }
}
