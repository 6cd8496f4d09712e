import { isLowTierTv } from '#core/device_facts.ts';
import { Latest } from '#core/latest.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { meaningOfRefusal } from '#text/refusals.ts';
import type { PlayerError } from '../engine/player_error.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findOrNull } from '../stream/find_stream.ts';
import { REMEMBERED_MS } from './quality/failed_streams.ts';
import type { ReplayRequest } from './replay_request.ts';

/** Switches to another channel, another quality or a replay without leaving the page. */
export class ChannelSwitch implements PlayerPart {
  #isQualityAutomatic = false;
  readonly #replays = new Latest();
  /**
   * What has failed since the viewer chose the channel: its streams, and addresses of the present one. A picture
   * does not clear them, because all streams may stop after some seconds.
   */
  readonly #failedIds = new Set<number>();
  readonly #failedAddresses = new Set<string>();
  #failedAtMs = 0;
  /** All of it has failed. Only a provider that answers again makes another round worthwhile. */
  #hasTriedAll = false;
  #otherFormat: { address: string; keep: () => void } | null = null;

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
    this.startOver();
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
   * The one way on when a channel fails: the other addresses of its stream after a refusal, then its other
   * streams, of which some are not in the menu. Returns false when there is nothing left to try. `isPassing`:
   * the provider may only be away.
   */
  openNext(refusal: PlayerError['refusal'], isPassing = false) {
    const { channel, liveStreamId, replay } = this.page.view;
    if (!channel || liveStreamId === null || !this.page.isOfActivePlaylist) return false;
    this.#forgetOldFailures();
    this.#failedAtMs = performance.now();
    if (isPassing && this.#hasTriedAll) return false;
    const meaning = refusal && meaningOfRefusal(refusal.status, refusal.isInUse);
    if (meaning === 'inUse' || meaning === 'busy' || meaning === 'login') return false;
    this.#failedAddresses.add(this.page.address);
    const isRefused = meaning === 'refused' || meaning === 'missing';
    if (isRefused && this.#openOtherFormat(channel)) return true;
    if (replay) return false;
    // It mostly concerns the whole subscription, so the other streams would be refused as well.
    if (refusal?.status === 403) return this.#giveUp();

    this.#failedIds.add(liveStreamId);
    const next = this.page.services.failedStreams
      .inOrder(channel)
      .find((streamId) => !this.#failedIds.has(streamId));
    if (next === undefined) return this.#giveUp();
    this.#failedAddresses.clear();
    void this.#open(channel, async () => next);
    return true;
  }

  /** Call it when the viewer tries the channel again. */
  startOver() {
    this.#failedIds.clear();
    this.#failedAddresses.clear();
    this.#hasTriedAll = false;
  }

  /** Call it when the channel shows a picture. */
  handlePicture() {
    const { liveStreamId } = this.page.view;
    const { failedStreams } = this.page.services;
    this.#forgetOldFailures();
    // The provider sends this one, so it was not away when the others failed.
    for (const streamId of this.#failedIds) failedStreams.note(streamId);
    if (liveStreamId !== null) failedStreams.forget(liveStreamId);
    this.#hasTriedAll = false;
    if (this.page.address === this.#otherFormat?.address) this.#otherFormat.keep();
    this.#otherFormat = null;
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
    const other = services.streamAddresses
      .otherLiveFormats(address)
      .find((format) => !this.#failedAddresses.has(format.address));
    if (!other) return false;
    this.#showOpening(channel);
    this.#otherFormat = other;
    void parts.liveStream.open(async () => ({ address: other.address }));
    return true;
  }

  #forgetOldFailures() {
    if (performance.now() - this.#failedAtMs > REMEMBERED_MS) this.startOver();
  }

  /** The next attempt begins with the stream that was chosen first. */
  #giveUp() {
    const [first] = this.#failedIds;
    if (first !== undefined) this.page.show({ liveStreamId: first });
    this.startOver();
    this.#hasTriedAll = true;
    return false;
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
