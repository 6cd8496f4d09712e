/*
 * Reads the backend's answer to a query into typed values and decides what to show of it. Blank
 * texts become null, and events or channels that cannot be read are dropped one by one. A live
 * part with nothing left becomes null unless the query names a team, and withoutHiddenChannels
 * applies that rule again after it has removed channels.
 */
import type * as Api from '#api/index.ts';
import { objectsOf, rowOf, textOf } from '#core/read_values.ts';
import { parseSportsEvent, type SportsEvent } from '#features/agenda';
import type { ActorSpotlight, SmartSearchResult } from '#features/metadata';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { isWishSentence } from '#text/search_text.ts';

export interface LiveAnswerChannel {
  readonly streamId: number;
  readonly name: string;
  readonly nowTitle: string | null;
  readonly nextTitle: string | null;
}

/** What is live for a query. */
export interface LiveAnswer {
  /** "team" when the query names one, and "empty" before anything is typed. */
  readonly intent: string;
  readonly events: readonly SportsEvent[];
  readonly next: readonly SportsEvent[];
  readonly channels: readonly LiveAnswerChannel[];
}

/** The backend's reading of a query. */
export interface SmartSearchIntent {
  readonly actors: readonly ActorSpotlight[];
  readonly intent: string | null;
  readonly showMoodRoulette: boolean | null;
  /** Null when there is nothing to show. */
  readonly liveEvents: LiveAnswer | null;
}

/**
 * As intent and showMoodRoulette are both null here, shouldOfferMoodRoulette goes by the query's
 * own words and by whether anything was found.
 */
export const NO_ANSWER: SmartSearchIntent = {
  actors: [],
  intent: null,
  showMoodRoulette: null,
  liveEvents: null,
};

/**
 * `||` rather than `??`, so that a text of spaces alone also becomes null.
 */
const trimmedTextOf = (value: unknown) => textOf(value)?.trim() || null;
const eventsOf = (value: unknown) => objectsOf(value).flatMap((row) => parseSportsEvent(row) ?? []);

function titleOf(value: unknown) {
  const programme: Api.Unread<Api.ProgrammeHit['now']> = rowOf(value);
  return trimmedTextOf(programme.title);
}

export const readSmartSearch = (result: SmartSearchResult): SmartSearchIntent => ({
  actors: result.favoriteActors,
  intent: trimmedTextOf(result.intent),
  showMoodRoulette: result.showMoodRoulette,
  liveEvents: result.liveEvents && readLiveAnswer(result.liveEvents),
});

function readLiveAnswer(row: Api.Unread<Api.LiveAnswer>): LiveAnswer | null {
  const meta: Api.Unread<Api.LiveAnswer['meta']> = rowOf(row.meta);
  // Only an explicit false discards the answer; a missing flag counts as supported.
  if (meta.supported === false) return null;
  const intent = trimmedTextOf(row.intent) ?? 'title';
  const events = eventsOf(row.events);
  const next = eventsOf(row.next);
  const channels = objectsOf(row.channels).flatMap((channel: Api.Unread<Api.ProgrammeHit>) => {
    // Takes a number or its text. A missing id becomes the text "undefined", which parses to NaN
    // and drops the channel.
    const streamId = Number.parseInt(String(channel.streamId), 10);
    const name = trimmedTextOf(channel.name);
    if (Number.isNaN(streamId) || !name) return [];
    const shownName = channelDisplayName({ name });
    return {
      streamId,
      name: shownName,
      nowTitle: titleOf(channel.now),
      nextTitle: titleOf(channel.next),
    };
  });
  return unlessEmpty({ intent, events, next, channels });
}

/**
 * A team's answer stays even when all three lists are empty, so its intent still reaches the
 * caller.
 */
const unlessEmpty = (live: LiveAnswer) =>
  live.events.length + live.next.length + live.channels.length > 0 || live.intent === 'team' ? live : null;

/** The backend may know a channel from the guide that another profile has uploaded, and this one hides it. */
export function withoutHiddenChannels(
  answer: SmartSearchIntent,
  isHidden: (streamId: number) => boolean,
): SmartSearchIntent {
  const live = answer.liveEvents;
  const channels = live?.channels.filter(({ streamId }) => !isHidden(streamId));
  // Hiding can empty the answer: with no events and a single channel that is hidden, liveEvents
  // becomes null, unless the intent is "team". The given answer is not changed.
  return live && channels ? { ...answer, liveEvents: unlessEmpty({ ...live, channels }) } : answer;
}

/** Whether the query is treated as a wish. `foundNothing` may only be true once the search has ended. */
export function shouldOfferMoodRoulette(
  query: string,
  { intent, showMoodRoulette }: Pick<SmartSearchIntent, 'intent' | 'showMoodRoulette'>,
  foundNothing: boolean,
) {
  if (query.trim().length < 3) return false;
  if (showMoodRoulette || intent === 'wish') return true;
  if (showMoodRoulette === null && intent === null) return isWishSentence(query) || foundNothing;
  // Reached when the backend has said something, but not that this is a wish. Even
  // showMoodRoulette false ends in an offer if nothing was found, for example with the intent
  // "title", but not for a team or a channel.
  return foundNothing && intent !== 'team' && intent !== 'channel';
}
