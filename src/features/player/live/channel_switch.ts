import { isLowTierTv } from '#core/device_facts.ts';
import type { ChannelResolution, LiveChannel } from '#sources/catalogue/records.ts';
import { channelFullName } from '#text/channels/shown_name.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { ReplayRequest } from './replay_request.ts';

/** Switches to another channel, another quality or a replay without leaving the page. */
export class ChannelSwitch implements PlayerPart {
  #isQualityAutomatic = false;

  constructor(private readonly page: PlayerScreenState) {}

  get isQualityAutomatic() {
    return this.#isQualityAutomatic;
  }

  start() {
    const { launch, services } = this.page;
    if (launch.kind !== 'channel' || !launch.liveChannel) return;
    services.liveTv.recordRecentChannel(launch.liveChannel);
    this.#isQualityAutomatic = services.liveQuality.isLiveAutoQualityActive(launch.liveChannel);
  }

  /** Without `streamId`, the quality is picked from the viewer's preference and the network. */
  async switchChannel(channel: LiveChannel, streamId?: number) {
    const { page } = this;
    const { device, images, liveQuality, liveTv } = page.services;
    if (!page.isLive) return;
    if (isLowTierTv(device)) {
      // A slow television can only open one stream at a time.
      if (page.view.isLoading) return;
      images.clear();
    }
    if (channel.streamId !== page.view.channel?.streamId) page.parts.liveWatchTime.reset();
    page.parts.otherDevices.registerChannel(channel);
    liveTv.recordRecentChannel(channel);
    this.#isQualityAutomatic = streamId === undefined && liveQuality.isLiveAutoQualityActive(channel);
    await this.#open(channel, async () => streamId ?? liveQuality.pickLiveVariant(channel));
  }

  /** Plays and remembers the quality picked in the menu; null returns to the automatic choice. */
  async chooseQuality(variant: ChannelResolution | null) {
    const { channel } = this.page.view;
    const { liveQuality } = this.page.services;
    if (!channel) return;
    if (variant) liveQuality.rememberLiveVariant(channel, variant.quality);
    else liveQuality.resetLiveVariant(channel);
    await this.switchChannel(channel, variant?.streamId);
  }

  /** Reopens the same channel in a lighter quality. */
  async stepDown(streamId: number) {
    const { channel } = this.page.view;
    if (channel) await this.#open(channel, async () => streamId);
  }

  /** Returns false, and changes nothing, when the provider does not have the programme. */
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
