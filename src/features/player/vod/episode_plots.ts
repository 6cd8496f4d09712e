import { episodePlot } from '#features/catalogue';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Shows the plot of the playing episode, from the provider until TMDB has answered. */
export class EpisodePlots implements PlayerPart {
  /** Plots by season, then by episode number. A season that is being fetched has an empty map. */
  readonly #seasons = new Map<number, ReadonlyMap<number, string>>();

  constructor(private readonly page: PlayerScreenState) {}

  episodeKnown() {
    const { episode, seasonCursor } = this.page.view;
    if (!episode) return;
    const listed = seasonCursor?.episodes ?? [episode];
    this.page.show({ plot: episodePlot(episode, listed, this.#seasons.get(episode.season)) });
    void this.#fetch(episode.season);
  }

  async #fetch(season: number) {
    const { vodLaunch, services } = this.page;
    if (!vodLaunch?.tmdbId || this.#seasons.has(season)) return;
    this.#seasons.set(season, new Map());
    const plots = await services.tmdb.seasonEpisodeOverviews(vodLaunch.tmdbId, season);
    if (!plots) return void this.#seasons.delete(season);
    this.#seasons.set(season, plots);
    if (this.page.view.episode?.season === season) this.episodeKnown();
  }
}
