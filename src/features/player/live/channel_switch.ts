import { isLowTierTv } from '#core/device_facts.ts';
import type { ChannelResolution, LiveChannel } from '#sources/catalogue/records.ts';
import { channelFullName } from '#text/channel_names.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { ReplayRequest } from './replay_request.ts';

/** Plays something else without leaving the page: another channel, another quality, a programme that has run already. */
export class ChannelSwitch implements PlayerPart {
  #isQualityAutomatic = false;

  constructor(private readonly page: PlayerScreenState) {}

  /** May the quality change by itself? */
  get isQualityAutomatic() {
    return this.#isQualityAutomatic;
  }

  start() {
    const { launch, services } = this.page;
    if (!launch.isLive || !launch.liveChannel) return;
    services.liveTv.recordRecentChannel(launch.liveChannel);
    this.#isQualityAutomatic = services.liveQuality.isLiveAutoQualityActive(launch.liveChannel);
  }

  /** Without the id of one of its streams, the channel plays in the quality that suits viewer and network. */
  async switchChannel(channel: LiveChannel, streamId?: number) {
    const { page } = this;
    const { device, images, liveQuality, liveTv } = page.services;
    if (!page.launch.isLive) return;
    if (isLowTierTv(device)) {
      // One film at a time is all that it can open.
      if (page.view.isLoading) return;
      images.clear();
    }
    if (channel.streamId !== page.view.channel?.streamId) page.parts.liveWatchTime.reset();
    page.parts.otherDevices.tellChannel(channel);
    liveTv.recordRecentChannel(channel);
    this.#isQualityAutomatic = streamId === undefined && liveQuality.isLiveAutoQualityActive(channel);
    await this.#open(channel, async () => streamId ?? liveQuality.pickLiveVariant(channel));
  }

  /** What the viewer picks in a menu of qualities, also for the next time; null leaves it to us. */
  async chooseQuality(variant: ChannelResolution | null, channel = this.page.view.channel) {
    const { liveQuality } = this.page.services;
    if (!channel) return;
    if (variant) liveQuality.rememberLiveVariant(channel, variant.quality);
    else liveQuality.resetLiveVariant(channel);
    await this.switchChannel(channel, variant?.streamId);
  }

  /** The same channel in a quality that the network can carry. */
  async stepDown(streamId: number) {
    const { channel } = this.page.view;
    if (channel) await this.#open(channel, async () => streamId);
  }

  /** False when the provider does not have it; then all stays as it is. */
  async playReplay(replay: ReplayRequest) {
    const { page } = this;
    const { channel } = page.view;
    if (!channel) return false;
    const found = await page.parts.liveStream.findReplay(channel, replay);
    // The viewer may have zapped on, or left, in the meantime.
    if (!found || page.isDisposed || page.view.channel !== channel) return false;
    this.#showOpening(channel);
    await page.parts.liveStream.open(async () => found);
    return true;
  }

  async #open(channel: LiveChannel, pick: () => Promise<number>) {
    const { liveStream } = this.page.parts;
    this.#showOpening(channel);
    this.page.show({ liveStreamId: null, replay: null });
    await liveStream.open(async () => liveStream.findChannel(await pick()));
  }

  #showOpening(channel: LiveChannel) {
    const { page } = this;
    page.parts.stallWatch.reset();
    page.parts.liveEdge.reset();
    page.show({
      channel,
      title: channelFullName(channel),
      isLoading: true,
      errorMessage: null,
    });
  }
}
