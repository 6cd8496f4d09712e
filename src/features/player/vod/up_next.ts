import { Latest } from '#core/latest.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const SHORTEST_EPISODE_SECONDS = 120;
/** An outro that starts this close to the end is ignored. */
const SHORTEST_OUTRO_SECONDS = 5;
/** Seeks are not exact, and one that lands just short of a segment's end must not bring its button back. */
const SEGMENT_END_SLACK_SECONDS = 0.5;
const CREDITS_BY_GENRE: readonly (readonly [genres: RegExp, seconds: number])[] = [
  [/anime|animation|animated/i, 90],
  [/comedy|sitcom|reality|talk|game-show/i, 15],
  [
    /drama|crime|thriller|sci-fi|science fiction|fantasy|horror|mystery|action|adventure|war|western|romance|historical/i,
    45,
  ],
];

/** Estimates the length of the closing credits, for episodes whose outro is not known. */
export const creditsWindowSeconds = (genres: readonly string[]) =>
  CREDITS_BY_GENRE.find(([pattern]) => genres.some((genre) => pattern.test(genre)))?.[1] ?? 30;

/**
 * Follows the position to offer the skip button and the up-next card, and decides what happens at the end.
 */
export class UpNext implements PlayerPart {
  readonly #loads = new Latest();
  #episode: EpisodeItem | null = null;
  #isDismissed = false;
  /**
   * The episode was resumed inside its credits. The card stays away until the position has been before them.
   */
  #isHeldBack = false;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { page } = this;
    if (page.isLive) return;
    page.listen(page.engine.position, () => this.#update());
    page.listen(page.engine.completed, (isCompleted) => isCompleted && void this.#complete());
  }

  episodeKnown() {
    const { page } = this;
    const { episode } = page.view;
    if (!episode || episode.id === this.#episode?.id) return;
    this.#episode = episode;
    this.#isDismissed = false;
    this.#isHeldBack = false;
    page.show({ segments: [], skipSegment: null, isUpNextShown: false });
    const request = this.#loads.next();
    const tmdbId = page.vodLaunch?.tmdbId;
    if (!tmdbId || episode.season <= 0 || episode.episodeNum <= 0) return;
    void page.services.introSegments
      .fetchIntroSegments(tmdbId, episode.season, episode.episodeNum)
      .then((segments) => {
        if (!request.isCurrent) return;
        const outro = segments.find(({ kind }) => kind === 'outro');
        this.#isHeldBack =
          outro !== undefined &&
          !page.view.isUpNextShown &&
          page.parts.resume.positionSeconds >= outro.startSeconds;
        page.show({ segments });
        this.#update();
      });
  }

  /** Seeks to the end of the segment that the skip button offers. */
  skip() {
    const { skipSegment } = this.page.view;
    if (!skipSegment) return;
    this.page.engine.seek(skipSegment.endSeconds);
    this.page.controls?.onSkipped?.();
  }

  /** Hides the card for the rest of the episode. The player then closes at its end. */
  dismiss() {
    this.#isDismissed = true;
    this.page.show({ isUpNextShown: false });
  }

  dispose() {
    this.#loads.cancel();
  }

  #update() {
    const { view, engine } = this.page;
    if (view.isLoading || !view.isVideoReady || view.errorMessage !== null || engine.state.isCompleted)
      return;
    const position = engine.state.positionSeconds;
    const isInWindow = this.#isNextEpisodeWindow();
    if (!isInWindow) this.#isHeldBack = false;
    const isUpNextShown = isInWindow && !this.#isHeldBack;
    const segment = view.segments.find(
      ({ startSeconds, endSeconds }) =>
        startSeconds <= position && position < endSeconds - SEGMENT_END_SLACK_SECONDS,
    );
    const skipSegment = isInWindow ? null : (segment ?? null);
    if (isUpNextShown === view.isUpNextShown && skipSegment === view.skipSegment) return;
    this.page.show({ isUpNextShown, skipSegment });
    if (!isUpNextShown) return;
    this.page.parts.episodes.prefetchNextEpisode();
    this.page.services.featureUsage.markFeatureUsed('autoplayNext');
  }

  #isNextEpisodeWindow() {
    const { view, engine } = this.page;
    const { positionSeconds, durationSeconds } = engine.state;
    if (!view.episodeCursor?.nextEpisode || this.#isDismissed || view.stopsAtEnd) return false;
    if (durationSeconds < SHORTEST_EPISODE_SECONDS) return false;
    const outro = view.segments.find(({ kind }) => kind === 'outro')?.startSeconds ?? 0;
    const isUsable = outro > 0 && outro < durationSeconds - SHORTEST_OUTRO_SECONDS;
    return positionSeconds >= (isUsable ? outro : durationSeconds - creditsWindowSeconds(view.genres));
  }

  async #complete() {
    const { page } = this;
    const { launch, parts, services } = page;
    // The viewer or the countdown has already asked for another stream.
    if (page.view.isLoading || page.view.errorMessage !== null) return;
    parts.progress.report();
    services.engagement.add(page.titleKind === 'series' ? 'episodeFinished' : 'movieFinished');
    page.show({ isUpNextShown: false, skipSegment: null });
    if (launch.kind !== 'episode' || !launch.resolveEpisodeUrl || this.#isDismissed || page.view.stopsAtEnd)
      return page.finish();

    if (!page.view.episodeCursor?.nextEpisode) {
      const isStillAtEnd = (await parts.episodes.waitForLists()) && page.engine.state.isCompleted;
      if (!isStillAtEnd) return;
    }
    const { episode, episodeCursor } = page.view;
    if (episodeCursor?.nextEpisode) return parts.episodes.playNext();
    const nextSeason = episode && launch.nextSeason?.(episode.season);
    if (nextSeason?.episodes.length && !page.isOffScreen) page.show({ nextSeason });
    else page.finish();
  }
}
