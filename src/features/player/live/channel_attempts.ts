import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { qualityTier } from '#text/version_menu.ts';
import { offeredQualities } from './offered_qualities.ts';
import { Outage } from './outage.ts';
import { nextLighterVersion } from './quality/auto_quality_rules.ts';
import { type FailedStreams, REMEMBERED_MS } from './quality/failed_streams.ts';

/**
 * What became of a channel's streams since the viewer chose it. Whoever gives up a stream says so here, and learns
 * whose turn it is. Each stream has one turn. A slow one that automatic quality has left early may be fine, and gets a
 * second turn when nothing else plays.
 */
export class ChannelAttempts {
  #current: number | null = null;
  #first: number | null = null;
  readonly #failed = new Set<number>();
  readonly #leftEarly = new Set<number>();
  /** What the provider does not send. This is certain once it sends another stream of the channel. */
  readonly #dead = new Set<number>();
  readonly #refusedAddresses = new Set<string>();
  #changedAtMs = 0;
  #hasTriedAll = false;
  #hasSent = false;
  /** The provider has been asked for the present stream, and has not refused it. */
  #isAccepted = false;
  #silentTier: number | null = null;
  #outage = new Outage();

  constructor(
    private channel: LiveChannel,
    private readonly failedStreams: FailedStreams,
  ) {}

  /** The stream that plays, or is being tried. */
  get current() {
    return this.#current;
  }
  /** Nothing has played in the last round. Only a provider that answers again makes another one worthwhile. */
  get hasTriedAll() {
    return this.#hasTriedAll;
  }
  /** For how long the present stream, which has played and is gone, is still waited for. */
  get awaitedMs() {
    return this.#outage.awaitedMs;
  }
  /** Whether the present stream has shown a picture. */
  get hasPlayed() {
    return this.#outage.hasPlayed;
  }
  /** The tier of the present stream. */
  get tier() {
    return this.#tierOf(this.#current);
  }
  /** The lowest tier that was accepted, but has sent nothing. */
  get silentTier() {
    return this.#silentTier;
  }

  /** The list has arrived, and knows the channel's other streams. */
  takeListed(channel: LiveChannel) {
    this.channel = channel;
  }

  /** Call before a stream is looked up and opened. Not needed when the same one is opened again. */
  begin(streamId: number) {
    this.#first ??= streamId;
    this.#current = streamId;
    this.#refusedAddresses.clear();
    this.#hasSent = false;
    this.#isAccepted = false;
    this.#outage = new Outage();
  }

  /** The present stream has an address, and is opened. */
  noteOpening() {
    this.#isAccepted = true;
  }

  /** The present stream has sent something. */
  noteArrival() {
    this.#hasSent = true;
  }

  /** Call at the first picture of each opening. */
  notePicture() {
    if (this.#current === null) return;
    this.#dead.delete(this.#current);
    for (const streamId of this.#dead) this.failedStreams.note(streamId);
    this.#dead.clear();
    this.failedStreams.forget(this.#current);
    this.#hasTriedAll = false;
    this.#outage.notePicture();
  }

  /** The present stream has failed or ended. If it has played, it may come back: see `awaitedMs`. */
  noteLoss() {
    this.#outage.noteLoss();
  }

  noteRefusal(address: string) {
    this.#beginChange();
    this.#refusedAddresses.add(address);
    this.#isAccepted = false;
  }
  /** Whether the present stream has been refused at this address. */
  isRefusedAt(address: string) {
    return this.#refusedAddresses.has(address);
  }

  /** The next lighter quality that may play. */
  lighter(): ChannelVersion | null {
    this.#forgetOld();
    // A second turn is the last one.
    if (this.#current === null || this.#leftEarly.has(this.#current)) return null;
    const versions = offeredQualities(this.channel).filter(
      ({ streamId }) =>
        streamId === this.#current || !(this.#failed.has(streamId) || this.failedStreams.has(streamId)),
    );
    return nextLighterVersion(versions, this.#current);
  }

  /** A lighter quality takes the place of the present stream. Returns whether that one has sent anything. */
  leaveEarly() {
    if (this.#current === null) return false;
    this.#beginChange();
    this.#leftEarly.add(this.#current);
    if (!this.#hasSent) this.#dead.add(this.#current);
    this.#noteSilence();
    return this.#hasSent;
  }

  /** The present stream does not play. Returns the one whose turn it is, or null when all have had theirs. */
  fail(): number | null {
    if (this.#current === null) return null;
    this.#beginChange();
    this.#failed.add(this.#current);
    if (!this.#outage.isGone) this.#dead.add(this.#current);
    this.#noteSilence();
    return this.#next(this.#current) ?? this.giveUp();
  }

  /** Ends the search. The next attempt begins with the stream that was chosen first. */
  giveUp() {
    this.#startOver();
    this.#hasTriedAll = true;
    if (this.#first !== null && this.#first !== this.#current) this.begin(this.#first);
    return null;
  }

  #noteSilence() {
    const { tier } = this;
    if (this.#hasSent || !this.#isAccepted || tier === null) return;
    this.#silentTier = Math.min(tier, this.#silentTier ?? tier);
  }

  #next(current: number) {
    const untried = this.failedStreams
      .inOrder(this.channel, current)
      .find((streamId) => !this.#failed.has(streamId) && !this.#leftEarly.has(streamId));
    const lightest = offeredQualities(this.channel).findLast(
      ({ streamId }) => this.#leftEarly.has(streamId) && !this.#failed.has(streamId),
    );
    return untried ?? lightest?.streamId ?? null;
  }

  #tierOf(streamId: number | null) {
    const version = this.channel.versions.find((each) => each.streamId === streamId);
    return version ? qualityTier(version) : null;
  }

  #beginChange() {
    this.#forgetOld();
    this.#changedAtMs = performance.now();
  }

  #forgetOld() {
    if (performance.now() - this.#changedAtMs > REMEMBERED_MS) this.#startOver();
  }

  #startOver() {
    this.#failed.clear();
    this.#leftEarly.clear();
    this.#dead.clear();
    this.#refusedAddresses.clear();
    this.#hasTriedAll = false;
  }
}
