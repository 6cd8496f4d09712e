/*
 * Fetches the live and coming sports events of the current owner, holds them for the screens and
 * stores a short form in the preferences for the next start. An owner is the scope together with
 * the playlist, and held events, the running request and stored lines are each compared with it
 * before use. A change of user, profile, language or playlist therefore hides the old state
 * without clearing it.
 */
import { ChangeNotifier } from '#core/change_notifier.ts';
import { HOUR_MS, isYoungerThan } from '#core/days.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { ChannelMatcher, DiscoveryClient, SportsEvent } from '#features/agenda';
import type { Preferences } from '#platform/platform.ts';
import {
  isCurrentLiveLine,
  isLiveSearchStatus,
  type RecentSearchItem,
  recentItemFromEvent,
  recentItemFromJson,
  recentItemToJson,
} from '../services/recent_search_item.ts';

interface LiveSearchLinesParts {
  discovery: Pick<DiscoveryClient, 'fetchLiveEvents'>;
  channelMatcher: Pick<ChannelMatcher, 'withChannelMatches'>;
  preferences: Pick<Preferences, 'getText' | 'set' | 'remove'>;
  /** `scope` names the user, the profile and the language. */
  owner: () => { scope: string; playlistId: string | null };
}

const STORED_KEY = 'tv_search_photo_live_v1';
const STORED_MS = 6 * HOUR_MS;
const MOST_EVENTS = 8;
const MOST_LINES = 4;
const NO_EVENTS: readonly SportsEvent[] = [];

/**
 * The sports events that both search screens show before anything is typed. They
 * never outlive their playlist.
 */
export class LiveSearchLines extends ChangeNotifier {
  /** `events` is null when the only request so far has failed. */
  #known: { owner: string; events: readonly SportsEvent[] | null } | null = null;
  #running: { owner: string; done: Promise<void> } | null = null;

  constructor(private readonly parts: LiveSearchLinesParts) {
    super();
  }

  /** Null until the first request has ended. */
  get events() {
    // After a failed first request this is an empty list, not null, so a screen can tell "ended"
    // from "still waiting". The shared constant keeps its identity between reads.
    return this.#known?.owner === this.#owner ? (this.#known.events ?? NO_EVENTS) : null;
  }

  /** The television's short form. The stored lines stand in until the backend has answered. */
  currentLiveLines(now = Date.now()) {
    // An empty list from the backend is an answer and gives no lines. Only null, for a failure or
    // another owner, falls back to the stored ones.
    const events = this.#known?.owner === this.#owner ? this.#known.events : null;
    const lines = events ? this.#linesOf(events) : this.#readStored(now);
    return lines.filter((line) => isCurrentLiveLine(line, now));
  }

  /** Shares a running request. After a failure the previous events stay. */
  refreshLiveSearchLines() {
    const owner = this.#owner;
    if (this.#running?.owner === owner) return this.#running.done;
    const done: Promise<void> = this.#refresh(owner).finally(() => {
      // A request for another owner may have taken the place meanwhile, and the end of this one
      // must not clear it.
      if (this.#running?.done === done) this.#running = null;
    });
    this.#running = { owner, done };
    return done;
  }

  forgetStoredLines() {
    this.#known = null;
    return this.parts.preferences.remove(STORED_KEY);
  }

  get #owner() {
    // As text, two owners compare by value, though owner() may build a new object on each call.
    return JSON.stringify(this.parts.owner());
  }

  async #refresh(owner: string) {
    const { discovery, preferences } = this.parts;
    const { scope, playlistId } = this.parts.owner();
    const received = playlistId ? (await discovery.fetchLiveEvents(playlistId)).value : null;
    // The owner may have changed during the request. Its events must then neither replace the new
    // owner's nor be stored.
    if (owner !== this.#owner || this.isDisposed) return;
    // Filtering comes before the cut, so events with other statuses take none of the eight places.
    const events = received?.filter(({ status }) => isLiveSearchStatus(status)).slice(0, MOST_EVENTS) ?? null;
    // A failure counts as unchanged, which keeps the events of the same owner. For a new owner the
    // next condition still records null, so that waiting ends.
    const isUnchanged = !events || JSON.stringify(events) === JSON.stringify(this.#known?.events);
    if (this.#known?.owner !== owner || !isUnchanged) {
      this.#known = { owner, events };
      this.notifyListeners();
    }
    if (!events) return;
    const lines = this.#linesOf(events).map(recentItemToJson);
    // Written even when the events are unchanged, which renews savedAt and so the six hours that
    // the lines remain usable.
    const stored = JSON.stringify({ scope, playlistId, savedAt: new Date().toISOString(), lines });
    await preferences.set(STORED_KEY, stored).catch(ignoreExpectedFailure);
  }

  #linesOf(events: readonly SportsEvent[]) {
    // Channels are matched anew on each call, so held events follow what the matcher knows by
    // then.
    const { channelMatcher } = this.parts;
    return events
      .slice(0, MOST_LINES)
      .map((event) => recentItemFromEvent(channelMatcher.withChannelMatches(event)));
  }

  #readStored(now: number): RecentSearchItem[] {
    const stored = parseJson(this.parts.preferences.getText(STORED_KEY));
    const { scope, playlistId } = this.parts.owner();
    if (!isObject(stored) || stored.scope !== scope || stored.playlistId !== playlistId) return [];
    const isRecent = isYoungerThan(STORED_MS, Date.parse(String(stored.savedAt)), now);
    if (!isRecent || !Array.isArray(stored.lines)) return [];
    // A row that cannot be read is dropped alone; the others stay.
    return stored.lines.flatMap((row) => recentItemFromJson(row) ?? []);
  }
}
