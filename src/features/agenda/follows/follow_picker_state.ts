/*
 * Holds what the follow picker shows as one immutable view and tells listeners about each
 * replacement. Loading, searching and following each write their own part of that view. Loads and
 * searches each go through a `Latest`, so an answer that was overtaken or cancelled is dropped
 * instead of overwriting newer data. The methods can be called in any order, also after `stop`.
 */
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import type { DiscoveryClient } from '../data/discovery_client.ts';
import type { FollowEntity, FollowSuggestion } from '../data/records.ts';
import type { FollowEditor } from './follow_editor.ts';
import { findFollowForSuggestion } from './follow_matching.ts';
import type { FollowTileData } from './follow_tiles.ts';

interface PickerView {
  /**
   * Describes the loading of the follows. A search has its own two flags, so it can work while
   * this says "failed".
   */
  readonly status: 'loading' | 'ready' | 'failed' | 'unavailable';
  readonly follows: readonly FollowEntity[];
  readonly suggestions: readonly FollowSuggestion[];
  /** The trimmed text of the search field, or null while it is too short to search for. */
  readonly query: string | null;
  readonly results: readonly FollowSuggestion[];
  readonly isSearching: boolean;
  readonly hasSearchFailed: boolean;
  /** The tile that is being followed. */
  readonly pendingKey: string | null;
}

/**
 * Counted after trimming: " m " has one letter and gives no query, "me" is searched for.
 */
const SHORTEST_QUERY = 2;
const DEBOUNCE_MS = 450;

/** The lists and the search of one follow picker. */
export class FollowPickerState extends ChangeNotifier {
  #view: PickerView = {
    status: 'loading',
    follows: [],
    suggestions: [],
    query: null,
    results: [],
    isSearching: false,
    hasSearchFailed: false,
    pendingKey: null,
  };
  /**
   * Kept apart from the searches so that typing does not cancel a load that is still running.
   */
  readonly #loads = new Latest();
  readonly #searches = new Latest();
  #debounce: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly discovery: Pick<
      DiscoveryClient,
      'fetchFollows' | 'fetchFollowSuggestions' | 'searchFollows'
    >,
    private readonly editor: Pick<FollowEditor, 'follow'>,
  ) {
    super();
  }

  get view() {
    return this.#view;
  }

  /**
   * Fetches both lists together and shows them in one step, so the rows do not appear one after
   * the other.
   */
  async load() {
    const request = this.#loads.next();
    this.#show({ status: 'loading' });
    const [follows, suggestions] = await Promise.all([
      this.discovery.fetchFollows(request.signal),
      this.discovery.fetchFollowSuggestions(request.signal),
    ]);
    if (!request.isCurrent) return;
    // A list that could not be fetched keeps its earlier content. The status depends on the
    // follows alone, so missing suggestions do not count as a failure.
    this.#show({
      status: follows.unavailable ? 'unavailable' : follows.value ? 'ready' : 'failed',
      follows: follows.value ?? this.#view.follows,
      suggestions: suggestions.value ?? this.#view.suggestions,
    });
  }

  search(text: string) {
    const query = text.trim().length < SHORTEST_QUERY ? null : text.trim();
    // Compares the trimmed text, so going from "meri" to "meri " neither restarts the delay nor
    // sends a request.
    if (query === this.#view.query) return;
    clearTimeout(this.#debounce);
    // Taken before the delay and not inside it: an older request that is already under way becomes
    // outdated at the keystroke, not 450 ms later.
    const request = this.#searches.next();
    if (query === null) return this.#show({ query, results: [], isSearching: false });
    // Leaves the old results in place, so the list does not go empty between two queries.
    this.#show({ query, isSearching: true, hasSearchFailed: false });
    this.#debounce = setTimeout(async () => {
      const { value } = await this.discovery.searchFollows(query, request.signal);
      if (request.isCurrent)
        this.#show({ results: value ?? [], isSearching: false, hasSearchFailed: value === null });
    }, DEBOUNCE_MS);
  }

  searchAgain() {
    const { query } = this.#view;
    // `search` ignores a query equal to the current one, so the query is reset first. The repeated
    // search waits for the usual delay too.
    this.#show({ query: null });
    this.search(query ?? '');
  }

  /** Returns null when it failed. */
  async follow({ key, badgeUrl }: FollowTileData, request: FollowSuggestion) {
    const follow = await this.#whilePending(key, this.editor.follow(request, badgeUrl));
    // The new follow goes to the front, and an entry with the same id is removed first, so
    // following twice gives no duplicate. The suggestion disappears because its follow now stands
    // for it.
    if (follow)
      this.#show({
        follows: [follow, ...this.#view.follows.filter(({ id }) => id !== follow.id)],
        suggestions: this.#view.suggestions.filter(({ externalId }) => externalId !== request.externalId),
      });
    return follow;
  }

  /** `changed` is null after an unfollow. */
  applyChange(follow: FollowEntity, changed: FollowEntity | null) {
    // With follows a and b, a null change for a maps it to an empty array and leaves just b.
    // Matching search results must drop their `followed` flag as well, since that flag alone makes
    // a tile count as followed.
    const { follows, results } = this.#view;
    this.#show({
      follows: follows.flatMap((held) => (held.id === follow.id ? (changed ?? []) : held)),
      results: results.map((result) =>
        !changed && findFollowForSuggestion(result, [follow]) ? { ...result, followed: false } : result,
      ),
    });
  }

  /** Ends what is running. The picker can load and search again afterwards. */
  stop() {
    // Resetting the query lets the same text be searched again later, because `search` would
    // otherwise see no change.
    clearTimeout(this.#debounce);
    this.#loads.cancel();
    this.#searches.cancel();
    this.#show({ query: null });
  }

  /**
   * There is one pending key for the whole picker, so callers have to check it before they start
   * another follow.
   */
  async #whilePending<Result>(pendingKey: string, request: Promise<Result>) {
    this.#show({ pendingKey });
    const result = await request;
    this.#show({ pendingKey: null });
    return result;
  }

  /**
   * Replaces the object rather than changing it, so a view that was read earlier stays as it was
   * and a change can be detected by comparing references.
   */
  #show(changes: Partial<PickerView>) {
    this.#view = { ...this.#view, ...changes };
    this.notifyListeners();
  }
}
