import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Shows the plot of the playing episode, and fetches it from TMDB when the provider has none. */
export class EpisodePlots {
  /** Plots by season, then by episode number. A season that is being fetched has an empty map. */
  readonly #seasons = new Map<number, ReadonlyMap<number, string>>();

  constructor(private readonly page: PlayerScreenState) {}

  update() {
    const { episode } = this.page.view;
    if (!episode) return;
    const plot = episode.plot?.trim() || this.#seasons.get(episode.season)?.get(episode.episodeNum) || null;
    this.page.show({ plot });
    if (!plot) void this.#fetch(episode.season);
  }

  async #fetch(season: number) {
    const { vodLaunch, services } = this.page;
    if (!vodLaunch?.tmdbId || this.#seasons.has(season)) return;
    this.#seasons.set(season, new Map());
    const plots = await services.tmdb.seasonEpisodeOverviews(vodLaunch.tmdbId, season);
    if (!plots) return void this.#seasons.delete(season);
    this.#seasons.set(season, plots);
    if (this.page.view.episode?.season === season) this.update();
  }
}
