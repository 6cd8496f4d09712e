import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import { isSearchable } from '#text/search_text.ts';

const MOST_QUERIES = 10;
const NO_QUERIES: readonly string[] = [];

/**
 * The past queries of the active profile, newest first. Preferences change in memory at once and are written
 * in order, so changes that overlap cannot undo each other and no copy is needed. Nothing here rejects.
 */
export class SearchHistoryStore extends ChangeNotifier {
  constructor(
    private readonly preferences: Pick<Preferences, 'getTexts' | 'set' | 'remove'>,
    /** The active profile's id, or else the user's. */
    private readonly ownerId: () => string | null | undefined,
  ) {
    super();
  }

  get searchHistoryKey() {
    const ownerId = this.ownerId();
    return ownerId ? `search_history_${ownerId}` : 'search_history';
  }

  loadSearchHistory() {
    return this.preferences.getTexts(this.searchHistoryKey) ?? NO_QUERIES;
  }

  async addSearchQuery(text: string) {
    if (!isSearchable(text)) return;
    const query = text.trim();
    const queries = [query, ...this.#without(query)].slice(0, MOST_QUERIES);
    await this.#announce(this.preferences.set(this.searchHistoryKey, queries));
  }

  removeSearchQuery(query: string) {
    return this.#announce(this.preferences.set(this.searchHistoryKey, this.#without(query)));
  }

  clearSearchHistory() {
    return this.#announce(this.preferences.remove(this.searchHistoryKey));
  }

  #without(query: string) {
    return this.loadSearchHistory().filter((other) => other.toLowerCase() !== query.toLowerCase());
  }

  async #announce(write: Promise<void>) {
    this.notifyListeners();
    await write.catch(ignoreExpectedFailure);
  }
}
