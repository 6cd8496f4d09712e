import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import type { EpisodeLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { episodeCursor, episodeSubtitle, indexOfEpisode } from './episode_cursor.ts';

/** Holds the episode lists of a series and switches between its episodes. */
export class EpisodeSwitch implements PlayerPart {
  readonly #launch: EpisodeLaunch | null;
  #allEpisodes: readonly EpisodeItem[] = [];
  #failedEpisode: EpisodeItem | null = null;

  constructor(private readonly page: PlayerScreenState) {
    this.#launch = page.launch.kind === 'episode' ? page.launch : null;
  }

  start() {
    const { seasonEpisodes = [], episodeIndex = 0 } = this.#launch ?? {};
    this.showSeason(seasonEpisodes, episodeIndex);
  }

  beforeOpening() {
    this.#failedEpisode = null;
  }

  /** Sets the season's list and the playing episode, without opening anything. */
  showSeason(episodes: readonly EpisodeItem[], index: number) {
    const episode = episodes[index];
    if (!episode) return;
    const { page } = this;
    page.show({ episode, seasonCursor: episodeCursor(episodes, index) });
    this.setAllEpisodes(this.#allEpisodes);
  }

  /** With the episodes of all seasons, "next" and "previous" cross from one season into another. */
  setAllEpisodes(episodes: readonly EpisodeItem[]) {
    this.#allEpisodes = episodes;
    const { episode, seasonCursor } = this.page.view;
    const index = episode ? indexOfEpisode(episodes, episode) : -1;
    this.page.show({ episodeCursor: index < 0 ? seasonCursor : episodeCursor(episodes, index) });
  }

  /** Of several quick calls the last one wins. */
  playEpisode(episode: EpisodeItem) {
    return this.#play(episode, this.#seasonOf(episode));
  }

  /**
   * Does nothing during another switch, so that the countdown, the button and the
   * end of the file advance once.
   */
  async playNext() {
    if (this.page.view.isLoading) return;
    if (!this.page.view.episodeCursor?.nextEpisode && !(await this.waitForLists())) return;
    const next = this.page.view.episodeCursor?.nextEpisode;
    if (next) await this.playEpisode(next);
  }

  async playPrevious() {
    if (!this.page.view.episodeCursor?.previousEpisode && !(await this.waitForLists())) return;
    const previous = this.page.view.episodeCursor?.previousEpisode;
    if (previous) await this.playEpisode(previous);
  }

  /** The action of the season-completed panel. */
  async continueWithNextSeason() {
    const episodes = this.page.view.nextSeason?.episodes;
    if (episodes?.[0]) await this.#play(episodes[0], episodes);
  }

  /**
   * Waits for the episode lists while there are none, and asks again for those that were lost. Returns false if another
   * stream was requested meanwhile.
   */
  async waitForLists() {
    const { page } = this;
    const { opening } = page;
    if (this.#allEpisodes.length === 0) await page.parts.lateDetails.load();
    return opening.isCurrent && !page.view.isLoading;
  }

  prefetchNextEpisode() {
    const next = this.page.view.episodeCursor?.nextEpisode;
    if (next) void this.#launch?.prefetchEpisode?.(next).catch(ignoreExpectedFailure);
  }

  /** If the last failure was an episode without an address, tries it again and returns true. */
  retryFailedEpisode() {
    const episode = this.#failedEpisode;
    if (episode) void this.playEpisode(episode);
    return episode !== null;
  }

  async #play(episode: EpisodeItem, season: readonly EpisodeItem[]) {
    const { page } = this;
    if (!this.#launch?.resolveEpisodeUrl) return;
    const { vodStream, versions } = page.parts;
    const opening = vodStream.openEpisode(episode, () => this.#showEpisode(episode, season));
    versions.showConfirmedVersion();
    page.show({ nextSeason: null });
    if (await opening) return;
    this.#failedEpisode = episode;
    vodStream.fail(page.services.texts.t('playerControls.cannotLoadEpisode', { num: episode.episodeNum }));
  }

  /** Returns where it begins, in seconds. */
  #showEpisode(episode: EpisodeItem, season: readonly EpisodeItem[]) {
    const { page } = this;
    // The old episode played on while we waited. From here on its position must not be
    // reported as the new one's.
    page.parts.progress.report();
    const startMs = this.#launch?.startPositionOf?.(episode) ?? 0;
    page.show({ isVideoReady: false, subtitle: episodeSubtitle(episode) });
    this.showSeason(season, indexOfEpisode(season, episode));
    this.#launch?.onEpisodeChanged?.(episode);
    page.parts.intro.show();
    return startMs / 1000;
  }

  #seasonOf(episode: EpisodeItem) {
    const current = this.page.view.seasonCursor?.episodes ?? [];
    if (indexOfEpisode(current, episode) >= 0) return current;
    const candidates = [this.#allEpisodes, this.#launch?.nextSeason?.(episode.season - 1)?.episodes ?? []];
    const list = candidates.find((episodes) => indexOfEpisode(episodes, episode) >= 0) ?? [episode];
    return list.filter(({ season }) => season === episode.season).sort((a, b) => a.episodeNum - b.episodeNum);
  }
}
