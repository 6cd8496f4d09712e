import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { PlayerView } from '../page/player_view.ts';
import { type ReplayRequest, restOfReplay } from './replay_request.ts';

export interface FoundStream {
  readonly address: string;
  readonly startSeconds?: number;
  /** What is true as soon as it is opened. */
  readonly view?: Partial<PlayerView>;
}

/**
 * Everything that opens on the page of a channel goes through here: other channels, qualities and replays, and the same
 * one anew. The newest wish wins, whatever the others still wait for.
 */
export class LiveStream implements PlayerPart {
  readonly #requests = new Latest();
  #isSearching = false;

  constructor(private readonly page: PlayerScreenState) {}

  /** What still plays will not be missed. */
  get isSearching() {
    return this.#isSearching;
  }

  /** `onPlaying` is called when it is seen and heard, and never when something else was opened in its place. */
  async open(find: () => Promise<FoundStream | null>, onPlaying = () => {}) {
    const { page } = this;
    const { openingSilence } = page.parts;
    const request = this.#requests.next();
    openingSilence.begin();
    this.#isSearching = true;
    const found = await find().catch((error) => {
      ignoreExpectedFailure(error);
      return null;
    });
    if (!request.isCurrent) return;
    this.#isSearching = false;
    if (!found) return this.#fail();
    if (found.view) page.show(found.view);
    page.openStream(found.address, { startSeconds: found.startSeconds });
    openingSilence.endWhenPlaying(() => {
      page.show({ isLoading: false });
      onPlaying();
    });
  }

  /** The channel as it is sent now, or the replay from where it was. */
  openAgain(onPlaying?: () => void) {
    return this.open(() => this.#findAgain(), onPlaying);
  }

  /** One of the streams of a channel. */
  async findChannel(streamId: number): Promise<FoundStream | null> {
    const address = await this.page.services.streamAddresses.resolveLiveStreamUrl(streamId);
    return address ? { address, view: { liveStreamId: streamId, replay: null } } : null;
  }

  async findReplay(channel: LiveChannel, replay: ReplayRequest): Promise<FoundStream | null> {
    const { streamAddresses } = this.page.services;
    const { streamId = channel.streamId, durationMin, start } = replay;
    const address = await streamAddresses.fetchTimeshiftUrl(streamId, durationMin, start);
    return address ? { address, view: { replay } } : null;
  }

  dispose() {
    this.#requests.cancel();
  }

  async #findAgain(): Promise<FoundStream | null> {
    const { page } = this;
    const { channel, replay } = page.view;
    if (!channel) return { address: page.address };
    const seconds = page.engine.state.positionSeconds;
    const minutes = Math.floor(seconds / 60);
    const rest = replay && restOfReplay(replay, minutes);
    if (rest) {
      const found = await this.findReplay(channel, rest);
      return found && { ...found, startSeconds: seconds - minutes * 60 };
    }
    // Never the old address: portals let theirs expire.
    return this.findChannel(
      page.view.liveStreamId ?? (await page.services.liveQuality.pickLiveVariant(channel)),
    );
  }

  #fail() {
    const { page } = this;
    const { title } = page.view;
    // What played before must not be heard under another name.
    page.engine.pause();
    page.parts.openingSilence.end();
    page.show({
      isLoading: false,
      isReconnecting: false,
      errorMessage: page.services.texts.t('playerControls.cannotLoad', { title }),
    });
  }
}
