import { isLowTierTv } from '#core/device_facts.ts';
import { Latest } from '#core/latest.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findOrNull } from '../stream/find_stream.ts';
import type { ReplayRequest } from './replay_request.ts';

/** Switches to another channel, another quality or a replay without leaving the page. */
export class ChannelSwitch implements PlayerPart {
  #isQualityAutomatic = false;
  readonly #replays = new Latest();
  /** The streams of the channel that the provider no longer has. */
  readonly #missing = new Set<number>();
  /** The address that was tried because another one was missing. */
  #otherFormat: string | null = null;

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
    this.#missing.clear();
    if (isLowTierTv(device)) {
      // A slow television can only open one stream at a time.
      if (page.view.isLoading) return;
      images.clear();
    }
    if (channel.streamId !== page.view.channel?.streamId) page.parts.liveWatchTime.reset();
    page.parts.otherDevices.registerChannel(channel);
    liveTv.recordRecentChannel(channel);
    this.#isQualityAutomatic = streamId === undefined && liveQuality.isLiveAutoQualityActive(channel);
    await this.#open(channel, async () => streamId ?? liveQuality.pickLiveVersion(channel));
  }

  /** Plays and remembers the quality picked in the menu; null returns to the automatic choice. */
  async chooseQuality(version: ChannelVersion | null) {
    const { channel } = this.page.view;
    const { liveQuality } = this.page.services;
    if (!channel) return;
    if (version) liveQuality.rememberLiveVersion(channel, version.quality);
    else liveQuality.resetLiveVersion(channel);
    await this.switchChannel(channel, version?.streamId);
  }

  /** Reopens the same channel in a lighter quality. */
  async stepDown(streamId: number) {
    const { channel } = this.page.view;
    if (channel) await this.#open(channel, async () => streamId);
  }

  /**
   * Opens a stream that is missing in the provider's other format, and after that another stream of the
   * channel. Returns false when all of them are missing.
   */
  replaceMissing() {
    const { channel, liveStreamId, replay } = this.page.view;
    if (!channel || liveStreamId === null || replay || !this.page.isOfActivePlaylist) return false;
    if (this.#openOtherFormat(channel)) return true;
    this.#missing.add(liveStreamId);
    const next = channel.versions.find(({ streamId }) => !this.#missing.has(streamId));
    if (next) void this.#open(channel, async () => next.streamId);
    else this.#missing.clear();
    return next !== undefined;
  }

  /**
   * Changes nothing when the provider does not have the programme ('missing'), or when the viewer has chosen
   * something else, or left, in the meantime ('superseded').
   */
  async playReplay(replay: ReplayRequest): Promise<'playing' | 'missing' | 'superseded'> {
    const { liveStream } = this.page.parts;
    const { channel } = this.page.view;
    if (!channel) return 'missing';
    const request = this.#replays.next();
    const found = await findOrNull(() => liveStream.findReplay(channel, replay));
    if (!request.isCurrent) return 'superseded';
    if (!found) return 'missing';
    this.#showOpening(channel);
    await liveStream.open(async () => found);
    return 'playing';
  }

  dispose() {
    this.#replays.cancel();
  }

  #openOtherFormat(channel: LiveChannel) {
    const { address, parts, services } = this.page;
    const other = address === this.#otherFormat ? null : services.streamAddresses.otherLiveFormat(address);
    if (!other) return false;
    this.#otherFormat = other.address;
    this.#showOpening(channel);
    void parts.liveStream.open(async () => ({ address: other.address }), other.keep);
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
    this.#replays.cancel();
    page.parts.stallWatch.reset();
    page.parts.liveEdge.reset();
    page.show({
      channel,
      title: channelDisplayName(channel),
      isLoading: true,
      errorMessage: null,
    });
  }
}
