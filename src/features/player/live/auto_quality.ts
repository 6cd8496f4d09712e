import { createLog } from '#core/log.ts';
import { showInfoToast } from '#kit/overlays/toasts.ts';
import type { ChannelVersion } from '#provider/catalogue/records.ts';
import { classifyVersion, qualityTier } from '#text/version_menu.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { ChannelAttempts } from './channel_attempts.ts';
import { AutoQualityRules } from './quality/auto_quality_rules.ts';

const EVERY_MS = 500;
const log = createLog('LiveAuto');

/** Changes to a lighter quality of the channel when the network cannot carry the one that plays. */
export class AutoQuality implements PlayerPart {
  #rules = new AutoQualityRules(performance.now());
  #steppedDownTo: { tier: number | null } | undefined;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { isLive, services } = this.page;
    if (isLive && !services.device.isTvDevice) this.page.every(EVERY_MS, () => this.#check());
  }

  beforeOpening() {
    const { parts, view } = this.page;
    // When the same stream reconnects, its earlier stalls still count. Without a picture so far, the time
    // since the first attempt does not: the viewer was looking at an error.
    if (view.isReconnecting && parts.videoReadiness.hadPicture) return;
    this.#rules = new AutoQualityRules(performance.now(), this.#steppedDownTo);
    this.#steppedDownTo = undefined;
  }

  #check() {
    const { view, engine, parts, services } = this.page;
    const { attempts } = parts.channels;
    if (!attempts || view.replay || view.errorMessage !== null || view.hasStalled) return;
    // The channel's other streams cannot be located.
    if (!this.page.isOfActivePlaylist) return;
    // The old stream is over, and the time that the provider takes for the next address says
    // nothing about the network.
    if (parts.liveStream.isSearching) return;
    // Nor does an outage of the provider.
    if (attempts.awaitedMs > 0) return;
    const { hadPicture: hasPicture, movedAt } = parts.videoReadiness;
    const now = performance.now();
    const isWaiting = hasPicture && movedAt !== null && engine.state.isPlaying && !parts.liveEdge.isPaused;
    const lighter = attempts.lighter();
    const action = this.#rules.judge({
      now,
      hasPicture,
      hasLighter: lighter !== null,
      stalledMs: isWaiting ? now - movedAt : 0,
      isAutomatic: parts.channels.isQualityAutomatic,
    });
    switch (action.kind) {
      case 'hintLighter':
        return showInfoToast(services, services.texts.t('playerControls.qualityMenu.tryLighter'));
      case 'raiseCeiling':
        log('20 calm minutes: the ceiling goes up');
        return services.qualityCeiling.raise();
      case 'lowerCeiling':
        log('ceiling lowered to', action.tier);
        return services.qualityCeiling.lowerTo(action.tier);
      case 'stepDown':
        if (lighter) this.#stepDown(attempts, lighter, action.reason);
    }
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
