import { Latest } from '#core/latest.ts';
import { orNull } from '#core/services/failure.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { PlayerView } from '../page/player_view.ts';
import { findOrNull, freshAddress } from '../stream/find_stream.ts';
import { type ReplayRequest, restOfReplay } from './replay_request.ts';

export interface FoundStream {
  readonly address: string;
  readonly startSeconds?: number;
  /** Applied to the page's view when the stream is opened. */
  readonly view?: Partial<PlayerView>;
}

/**
 * Every stream of a channel page is opened through this part: other channels, qualities, replays and
 * reconnections. The latest request wins, even if earlier ones are still waiting for their address.
 */
export class LiveStream implements PlayerPart {
  readonly #requests = new Latest();
  #isSearching = false;

  constructor(private readonly page: PlayerScreenState) {}

  /** True while the next address is being resolved. Errors of the old stream no longer matter then. */
  get isSearching() {
    return this.#isSearching;
  }

  /**
   * Calls `onPlaying` once the stream plays, unless another one has replaced it by then. `find` returns null when
   * the provider has no such stream, and fails when it does not answer.
   */
  async open(find: () => Promise<FoundStream | null>, onPlaying = () => {}) {
    const { page } = this;
    const { openingSilence } = page.parts;
    const request = this.#requests.next();
    openingSilence.begin();
    this.#isSearching = true;
    await page.parts.otherPages.whenGone();
    if (!request.isCurrent) return;
    let hasAnswered = true;
    const found = await find().catch((error) => {
      hasAnswered = false;
      return orNull(error);
    });
    if (!request.isCurrent) return;
    this.#isSearching = false;
    if (!found) return this.#fail(hasAnswered);
    if (found.view) page.show(found.view);
    page.openStream(found.address, { startSeconds: found.startSeconds });
    openingSilence.endWhenPlaying(() => {
      page.show({ isLoading: false });
      onPlaying();
    });
  }

  /** Reopens the channel at the live edge, or the replay at its current position. */
  openAgain(onPlaying?: () => void) {
    return this.open(() => this.#findSame(), onPlaying);
  }

  /** Where to go on after a crash. */
  async freshAddress() {
    const { address } = this.page;
    return this.#isSearching ? { address } : freshAddress(() => this.#findSame(), { address });
  }

  async findChannel(streamId: number): Promise<FoundStream | null> {
    const address = await this.#addressOf(streamId);
    return address ? { address, view: { liveStreamId: streamId, replay: null } } : null;
  }

  async findReplay(channel: LiveChannel, replay: ReplayRequest): Promise<FoundStream | null> {
    const address = await this.#addressOf(replay.streamId ?? channel.streamId, replay);
    return address ? { address, view: { replay } } : null;
  }

  dispose() {
    this.#requests.cancel();
  }

  /** Null for a channel of a playlist that is no longer active. */
  #addressOf(streamId: number, replay?: ReplayRequest) {
    const { playlistId, services } = this.page;
    const item = { playlistId: playlistId ?? '', id: String(streamId) };
    return services.streamLocator.find({ kind: 'live', item, replay });
  }

  async #findSame(): Promise<FoundStream | null> {
    const { page } = this;
    const { address } = page;
    const { channel, replay, liveStreamId } = page.view;
    if (!channel) return { address };
    const seconds = page.parts.resume.positionSeconds;
    const minutes = Math.floor(seconds / 60);
    const rest = replay && restOfReplay(replay, minutes);
    if (rest) {
      const found = await findOrNull(() => this.findReplay(channel, rest));
      return found ? { ...found, startSeconds: seconds - minutes * 60 } : { address, startSeconds: seconds };
    }
    const { attempts } = page.parts.channels;
    const streamId = attempts?.current ?? (await page.services.liveQuality.pickLiveVersion(channel));
    // After a replay, or a channel without an address, the old address belongs to something else.
    if (liveStreamId === null || replay) return this.findChannel(streamId);
    return freshAddress(() => this.findChannel(streamId), { address });
  }

  #fail(hasAnswered: boolean) {
    const { page } = this;
    const { title } = page.view;
    // Portals make no links for dead channels. The others may play.
    if (hasAnswered && page.parts.channels.openNext(null)) return;
    // The previous channel must not keep playing under the new one's name, nor hold the connection.
    page.engine.stop();
    page.parts.openingSilence.end();
    page.show({
      isLoading: false,
      isReconnecting: false,
      // Unless this was one of the attempts that follow a failure.
      errorMessage: page.view.errorMessage ?? page.services.texts.t('playerControls.cannotLoad', { title }),
    });
    void page.parts.playbackErrors.diagnoseMissingAddress(hasAnswered);
  }
}
