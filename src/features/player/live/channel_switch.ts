import { isLowTierTv } from '#core/device_facts.ts';
import { Latest } from '#core/latest.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { meaningOfRefusal } from '#text/refusals.ts';
import type { PlayerError } from '../engine/player_error.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { findOrNull } from '../stream/find_stream.ts';
import { ChannelAttempts } from './channel_attempts.ts';
import { withChannel } from './live_tuner.ts';
import type { ReplayRequest } from './replay_request.ts';

/** Switches to another channel, another quality or a replay without leaving the page. */
export class ChannelSwitch implements PlayerPart {
  #isQualityAutomatic = false;
  readonly #replays = new Latest();
  #attempts: ChannelAttempts | null = null;
  #otherFormat: { address: string; keep: () => void } | null = null;
  #refusal: PlayerError['refusal'] = null;

  constructor(private readonly page: PlayerScreenState) {}

  get isQualityAutomatic() {
    return this.#isQualityAutomatic;
  }
  /** Null for films, and for a bare stream that is in no playlist. */
  get attempts() {
    return this.#attempts;
  }

  start() {
    const { launch, services } = this.page;
    if (launch.kind !== 'channel' || !launch.liveChannel) return;
    services.liveTv.recordRecentChannel(launch.liveChannel);
    this.#isQualityAutomatic = services.liveQuality.isLiveAutoQualityActive(launch.liveChannel);
    this.#attempts = launch.attempts ?? this.#beginAnew(launch.liveChannel, launch.liveStreamId);
    if (launch.isStandIn) this.#awaitListing(launch.liveChannel);
    const { engine, parts } = this.page;
    this.page.listen(engine.tracks, () => {
      // While the next stream is looked up, the last one may still send something.
      const { videoTracks, audioTracks } = engine.state;
      const hasArrived = videoTracks.length + audioTracks.length > 0;
      if (hasArrived && !parts.liveStream.isSearching) this.#attempts?.noteArrival();
    });
  }

  beforeOpening() {
    this.#attempts?.noteOpening();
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
    this.#attempts = this.#beginAnew(channel);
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
   * For how long a stream that has played and failed is opened again before `openNext`. Replays, and channels of
   * another playlist, have no other streams.
   */
  awaitedMs(refusal: PlayerError['refusal'] = null) {
    const isSearched = !this.page.view.replay && this.page.isOfActivePlaylist && !isOfAccount(refusal);
    return (isSearched && this.#attempts?.awaitedMs) || 0;
  }

  /**
   * The one way on when a channel fails: the other addresses of its stream after a refusal, then its other
   * streams, of which some are not in the menu. Returns false when there is nothing left to try. `isPassing`:
   * the provider may only be away.
   */
  openNext(refusal: PlayerError['refusal'], isPassing = false) {
    const { channel, replay } = this.page.view;
    const attempts = this.#attempts;
    this.#refusal = refusal;
    if (!channel || !attempts || !this.page.isOfActivePlaylist) return false;
    if ((isPassing && attempts.hasTriedAll) || isOfAccount(refusal)) return false;
    if (refusal) attempts.noteRefusal(this.page.address);
    const meaning = refusal && meaningOfRefusal(refusal.status);
    const isRefused = meaning === 'refused' || meaning === 'missing';
    if (isRefused && this.#openOtherFormat(channel, attempts)) return true;
    if (replay) return false;
    // It mostly concerns the whole subscription, so the other streams would be refused as well.
    const isSubscription = refusal?.status === 403;
    const next = isSubscription ? attempts.giveUp() : attempts.fail();
    if (next === null) this.page.show({ liveStreamId: attempts.current });
    else void this.#open(channel, async () => next);
    return next !== null;
  }

  /** Call it when the viewer tries the channel again. */
  startOver() {
    const { channel } = this.page.view;
    if (channel) this.#attempts = this.#beginAnew(channel, this.#attempts?.current);
  }

  /** Call it when the channel shows a picture. */
  handlePicture() {
    const { view, parts, services } = this.page;
    if (view.channel && this.#attempts && !view.replay && !parts.liveStream.isSearching) {
      this.#attempts.notePicture();
      const { tier, silentTier } = this.#attempts;
      services.qualityCeiling.judgeSilence(view.channel.streamId, tier, silentTier);
    }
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

  /** The list may still be loading, and the provider may have to be asked again for it. */
  #awaitListing(standIn: LiveChannel) {
    const { liveTv } = this.page.services;
    const stop = this.page.until(
      liveTv.subscribe(() => {
        const isPlaying = this.page.view.channel === standIn && this.page.isOfActivePlaylist;
        const listed = isPlaying ? liveTv.channelByStreamId(standIn.streamId) : null;
        if (isPlaying && !listed) return;
        stop();
        if (listed) this.#replaceStandIn(listed);
      }),
    );
  }

  /** The listed channel goes on playing its stream, or its next one if that has failed. */
  #replaceStandIn(channel: LiveChannel) {
    const { page } = this;
    const { liveTv, liveQuality } = page.services;
    const { errorMessage, hasStalled } = page.view;
    liveTv.recordRecentChannel(channel);
    this.#isQualityAutomatic = liveQuality.isLiveAutoQualityActive(channel);
    this.#attempts?.takeListed(channel);
    const zapChannels = withChannel(liveTv.channelsInCategories(channel), channel);
    page.show({ channel, zapChannels, title: channelDisplayName(channel) });
    if (errorMessage !== null || hasStalled) this.openNext(this.#refusal);
  }

  #beginAnew(channel: LiveChannel, streamId: number | null = null) {
    const attempts = new ChannelAttempts(channel, this.page.services.failedStreams);
    if (streamId !== null) attempts.begin(streamId);
    return attempts;
  }

  #openOtherFormat(channel: LiveChannel, attempts: ChannelAttempts) {
    const { address, parts, services } = this.page;
    const other = services.streamAddresses
      .otherLiveFormats(address)
      .find((format) => !attempts.isRefusedAt(format.address));
    if (!other) return false;
    this.#showOpening(channel);
    this.#otherFormat = other;
    void parts.liveStream.open(async () => ({ address: other.address }));
    return true;
  }

  async #open(channel: LiveChannel, pick: () => Promise<number>) {
    const { liveStream } = this.page.parts;
    const attempts = this.#attempts;
    this.#showOpening(channel);
    this.page.show({ liveStreamId: null, replay: null });
    await liveStream.open(async () => {
      const streamId = await pick();
      attempts?.begin(streamId);
      return liveStream.findChannel(streamId);
    });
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

/** Whether the provider means the account, to which it sends no other stream either. */
function isOfAccount(refusal: PlayerError['refusal']) {
  const meaning = refusal && meaningOfRefusal(refusal.status, refusal.isInUse);
  return meaning === 'inUse' || meaning === 'busy' || meaning === 'login';
}
