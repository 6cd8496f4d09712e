import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { type SecondaryRails, titlesOnHome } from './feed_content.ts';
import type { Scope } from './feed_scope.ts';
import type { HomeFeedParts } from './home_feed_store.ts';

const DELAYS_MS = {
  availability: 400,
  matchReport: 800,
  /** On a low-end television only; elsewhere the rails load at once. */
  personalRails: 25_000,
  newEpisodes: 60_000,
};
/** A start shows the stored feed and then the new one, which is no reason to load the other rails twice. */
const RAIL_FRESH_MS = 5 * MINUTE_MS;

/** What follows a loaded feed: the rails with requests of their own, and the reports to the backend. */
export class FeedFollowUp {
  readonly #timers = new Map<keyof typeof DELAYS_MS, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly parts: HomeFeedParts,
    private readonly feed: {
      current(): Scope | null;
      isWanted(scope: Scope): boolean;
      changed(scope: Scope): void;
    },
  ) {}

  cancel() {
    for (const timer of this.#timers.values()) clearTimeout(timer);
  }

  /** Loads the other rails, looks up original titles and reports what the device knows. */
  run(scope: Scope) {
    scope.needsFollowUp = false;
    this.#prepareTitles(scope);
    this.report(scope);
    this.#loadCommonRails(scope);
    if (this.parts.isLowTierTv) this.later('personalRails', (current) => this.#loadPersonalRails(current));
    else this.#loadPersonalRails(scope);
  }

  #prepareTitles(scope: Scope) {
    const { received, rails } = scope;
    if (!received) return;
    const { catalogueMatcher, originalTitles, shownTitles } = this.parts;
    const titles = titlesOnHome(received, rails);
    void catalogueMatcher.warmTitleIndex(titles.map(({ title }) => title));
    // What the last language has left in view would be taken for names in this one.
    const isCurrent = (name: string) => scope.railsLoadedAt.has(name as keyof SecondaryRails);
    const currentRails = Object.fromEntries(Object.entries(rails).filter(([name]) => isCurrent(name)));
    if (!scope.mayBeForeign) shownTitles.learn([...received.heroes, ...titlesOnHome(received, currentRails)]);
    // These stand under their original names where film data has no logo.
    originalTitles.enqueueTitles([...received.heroes, ...received.trending]);
  }

  async #loadRail<Name extends keyof SecondaryRails>(
    scope: Scope,
    name: Name,
    request: () => Promise<SecondaryRails[Name] | null>,
  ) {
    const isFresh = isYoungerThan(RAIL_FRESH_MS, scope.railsLoadedAt.get(name) ?? 0);
    if (isFresh || scope.loadingRails.has(name)) return;
    scope.loadingRails.add(name);
    const rail = await request();
    scope.loadingRails.delete(name);
    // After a failure the rail stays as it is.
    if (!rail || !this.feed.isWanted(scope)) return;
    scope.railsLoadedAt.set(name, Date.now());
    scope.rails = { ...scope.rails, [name]: rail };
    this.feed.changed(scope);
    this.#prepareTitles(scope);
    this.report(scope);
  }

  #loadCommonRails(scope: Scope) {
    const { explorerService: service } = this.parts;
    void this.#loadRail(scope, 'communityTrending', () => service.getCommunityTrending());
    void this.#loadRail(scope, 'liveTrending', () => service.loadLiveTrending());
  }

  #loadPersonalRails(scope: Scope) {
    const { explorerService: service } = this.parts;
    void this.#loadRail(scope, 'becauseYouWatched', () => service.getBecauseYouWatched());
    void this.#loadRail(scope, 'favouriteActorRails', () => service.getWithFavouriteActors());
  }

  report({ isFull }: Scope) {
    if (!isFull) return;
    const { clientMatches, newEpisodes } = this.parts;
    this.later(
      'matchReport',
      ({ received, rails }) => received && clientMatches.sendClientMatches(titlesOnHome(received, rails)),
    );
    this.later('newEpisodes', () => newEpisodes.checkNewEpisodes());
  }

  /** Restarts the named timer, so that a burst of changes causes one run. */
  later(name: keyof typeof DELAYS_MS, run: (scope: Scope) => unknown) {
    const scope = this.feed.current();
    clearTimeout(this.#timers.get(name));
    if (scope)
      this.#timers.set(
        name,
        setTimeout(() => this.feed.isWanted(scope) && run(scope), DELAYS_MS[name]),
      );
  }
}
