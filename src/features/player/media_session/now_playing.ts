import type { NowPlayingMetadata } from '#platform/contract.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { NowPlayingCommand, NowPlayingSession } from './now_playing_bridge.ts';

const POSITION_EVERY_MS = 1000;

/**
 * Publishes what plays to the media session and obeys its commands. A television
 * receives these as keys instead.
 */
export class NowPlaying implements PlayerPart {
  #session: NowPlayingSession | null = null;
  #publishedMetadata = '';
  #positionPublishedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { page } = this;
    const { engine, services } = page;
    if (services.device.isTvDevice) return;
    this.#session = services.nowPlaying.activateSession((command) => this.#handleNowPlayingCommand(command));
    this.#publishMetadata();
    page.subscribe(() => this.#publishMetadata());
    page.listen(engine.duration, () => this.#publishMetadata());
    page.listen(engine.playing, () => this.#publishState());
    page.listen(engine.position, () => {
      // While paused, a position event is a seek, and no later event would make up for skipping it.
      const isDue =
        !engine.state.isPlaying || performance.now() - this.#positionPublishedAt >= POSITION_EVERY_MS;
      if (isDue && !page.isLive) this.#publishState();
    });
  }

  dispose() {
    this.#session?.deactivateSession();
  }

  #publishMetadata() {
    const { view, engine, isLive } = this.page;
    const supportsSkip = Boolean(view.episodeCursor?.nextEpisode ?? view.episodeCursor?.previousEpisode);
    const artworkUrl = view.channel ? view.channel.logo : view.posterUrl;
    const metadata: NowPlayingMetadata = {
      title: view.title,
      ...(view.subtitle && { subtitle: view.subtitle }),
      ...(artworkUrl && { artworkUrl }),
      ...(!isLive && { durationMs: Math.round(engine.state.durationSeconds * 1000) }),
      isLive,
      supportsSkip,
      supportsJumps: !isLive && !supportsSkip,
    };
    const text = JSON.stringify(metadata);
    if (text !== this.#publishedMetadata) this.#session?.setMetadata(metadata);
    this.#publishedMetadata = text;
  }

  #publishState() {
    const { isPlaying, positionSeconds } = this.page.engine.state;
    this.#positionPublishedAt = performance.now();
    this.#session?.setPlaybackState(isPlaying, Math.round(positionSeconds * 1000));
  }

  #handleNowPlayingCommand(command: NowPlayingCommand) {
    const { engine, parts } = this.page;
    switch (command.kind) {
      case 'play':
      case 'pause':
        // Through the same path as the button, so that a channel resumes at the live edge.
        if (engine.state.isPlaying !== (command.kind === 'play')) parts.liveEdge.togglePlayPause();
        return;
      case 'seek':
        return this.#seek(command.positionSeconds);
      case 'jump':
        return this.#seek(parts.seek.playheadSeconds + command.offsetSeconds);
      case 'skipNext':
        return void parts.episodes.playNext();
      case 'skipPrevious':
        return void parts.episodes.playPrevious();
    }
  }

  #seek(seconds: number) {
    const { engine, isLive, parts } = this.page;
    const end = engine.state.durationSeconds || Number.POSITIVE_INFINITY;
    if (!isLive) parts.seek.to(Math.min(end, Math.max(0, seconds)));
  }
}
